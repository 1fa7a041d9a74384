import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { PlusGlyph, XGlyph } from '@quendal/icons/glyphs'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { Slot } from 'radix-ui'
import { type ComponentProps, type KeyboardEvent, type ReactNode, useRef } from 'react'

export const CHIP_TONES = [
  'neutral',
  'primary',
  'success',
  'warning',
  'destructive',
  'info',
  'sky',
  'blue',
  'indigo',
  'violet',
  'fuchsia',
  'rose',
  'orange',
  'amber',
  'lime',
  'emerald',
  'teal',
  'cyan',
  'slate',
] as const

export type ChipTone = Word<(typeof CHIP_TONES)[number]>

export interface ChipProps extends ComponentProps<'span'> {
  label: string
  variant?: Word<'item' | 'add' | 'text'>
  tone?: ChipTone
  icon?: ReactNode
  iconEnd?: ReactNode
  /** The one child, a button or a link, becomes the chip. */
  asChild?: boolean
  /** When given, an item chip is a toggle. */
  pressed?: boolean
  pressedFill?: 'solid'
  onRemove?(): void
  removeLabel?: string
}

function pressByKey(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter' && event.key !== ' ') return
  event.preventDefault()
  event.currentTarget.click()
}

/** A small labelled token: an item, an add button or a coloured text mark. */
export function Chip({
  label,
  variant = 'item',
  tone,
  icon,
  iconEnd,
  asChild = false,
  pressed,
  pressedFill,
  onRemove,
  removeLabel = `Remove ${label}`,
  title = label,
  className,
  children,
  ref,
  ...props
}: ChipProps) {
  const chip = useRef<HTMLSpanElement>(null)
  const bothRefs = useMergedRefs(chip, ref)
  // Whoever removes chips by key goes on with the next one.
  useNextFocus(chip, '[data-removable]')
  const Root = asChild ? Slot.Root : 'span'
  const child = asChild && <Slot.Slottable>{children}</Slot.Slottable>
  const shared = { ref: bothRefs, 'data-orvek-control': 'chip', 'data-variant': variant, title }

  if (variant === 'text') {
    return (
      <Root {...shared} data-tone={tone ?? 'neutral'} className={cn('orvek-control-chip-text', className)} {...props}>
        {icon || (tone && tone !== 'neutral' && <span className="orvek-control-chip-text-dot" aria-hidden />)}
        {child}
        <span className="truncate">{label}</span>
      </Root>
    )
  }

  const adds = variant === 'add'
  const toggles = !adds && pressed !== undefined
  const removable = onRemove !== undefined && !asChild
  // A span that can be pressed must say so and take the keyboard, unless it holds a button of its own.
  const actsAsButton = !asChild && !removable && props.onClick !== undefined
  return (
    <Root
      {...shared}
      data-tone={adds ? undefined : (tone ?? (toggles ? 'primary' : 'neutral'))}
      {...(toggles && { 'data-pressed': String(pressed), 'aria-pressed': pressed, 'data-pressed-fill': pressedFill })}
      data-glyph={adds && icon ? 'both' : adds || icon ? 'start' : undefined}
      data-glyph-end={flag(iconEnd || removable)}
      data-removable={flag(removable)}
      className={cn('orvek-control-chip orvek-glyph-trim', className)}
      {...(actsAsButton && { role: 'button', tabIndex: 0, onKeyDown: pressByKey })}
      {...props}
    >
      {adds && <PlusGlyph />}
      {icon}
      {child}
      <span className="orvek-control-chip-label">{label}</span>
      {iconEnd}
      {removable && (
        <button
          type="button"
          className="orvek-control-chip-remove"
          aria-label={removeLabel}
          title={removeLabel}
          onClick={(event) => {
            event.stopPropagation()
            onRemove()
          }}
        >
          <XGlyph />
        </button>
      )}
    </Root>
  )
}
