import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { ChevronUpIcon15 } from '@quendal/icons/icons-15'

interface ClampToggleProps {
  kind: 'over' | 'below' | 'chevron'
  open: boolean
  label: string
  bottomInset: number
  onToggle: () => void
}

const CENTRED = 'absolute left-1/2 -translate-x-1/2'
const SHOWN_ON_HOVER =
  'duration-150 [@media(hover:hover)]:opacity-0 group-hover/clamp:opacity-100 [.chat-clamp:focus-within_&]:opacity-100'

const named = (name: string) => ({ 'aria-label': name, title: name })

function lookOf({ kind, open, label, bottomInset }: ClampToggleProps): ButtonProps {
  if (kind === 'chevron') {
    return open
      ? {
          ...named('Collapse'),
          size: 'sm',
          icon: <ChevronUpIcon15 />,
          className: cn(CENTRED, '-top-3 w-8', SHOWN_ON_HOVER),
        }
      : {
          ...named('Expand message'),
          variant: 'quiet',
          icon: <ChevronDownGlyph />,
          className: CENTRED,
          style: { bottom: bottomInset },
        }
  }
  const text = { size: 'sm', children: label }
  return open
    ? {
        ...text,
        variant: 'quiet',
        ink: 'muted',
        icon: <ChevronUpIcon15 className="size-3" />,
        className: 'mt-1 text-caption',
      }
    : {
        ...text,
        capsule: true,
        className: cn(
          CENTRED,
          kind === 'below' ? 'bottom-0.5' : 'bottom-1.5',
          'bg-card/85 px-2.5 text-caption backdrop-blur-sm',
        ),
      }
}

/** One button in every form, so that it keeps the keyboard when its own press changes it. */
export function ClampToggle(props: ClampToggleProps) {
  return (
    <Button
      data-chat-clamp-toggle=""
      aria-expanded={props.open}
      roving={false}
      onClick={(event) => {
        event.stopPropagation()
        props.onToggle()
      }}
      {...lookOf(props)}
    />
  )
}
