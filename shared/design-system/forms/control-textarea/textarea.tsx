import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { controlValue } from '@quendal/design-system/control-value'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { boundsStyle, type GrowingHeight, useAutoGrow } from '@quendal/design-system/textarea/auto-grow'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type ComponentProps, type CSSProperties, useRef } from 'react'

export interface TextareaProps extends Omit<ComponentProps<'textarea'>, 'value'>, GrowingHeight {
  value?: ComponentProps<'textarea'>['value'] | null
  /** "overlay" lies over coloured text: its own is invisible, its caret and selection are not. */
  variant?: Word<'field' | 'bare' | 'overlay'>
  /** Shows the text of an overlay after all. */
  inkShown?: boolean
  mono?: boolean
  invalid?: boolean
  tall?: Word<'medium' | 'large'>
  fill?: boolean
  hero?: boolean | 'chat'
  /** The field goes on in a bar below it. */
  joinedBottom?: boolean
  /** Pixels that stay free of text at the line's end, and at the bottom, for what is drawn over it. */
  reservedInlineEnd?: number
  reservedBlockEnd?: number
}

const roomFor = (pixels: number | undefined) => (pixels === undefined ? undefined : `${Math.max(0, pixels)}px`)

/** The multi-line text field of the control family. */
export function Textarea({
  value,
  variant = 'field',
  inkShown,
  autoGrow,
  minHeight,
  maxHeight,
  mono,
  invalid,
  tall,
  fill,
  hero,
  joinedBottom,
  reservedInlineEnd,
  reservedBlockEnd,
  className,
  style,
  ref,
  ...props
}: TextareaProps) {
  const element = useRef<HTMLTextAreaElement>(null)
  const facts = useFieldFacts({ 'aria-invalid': invalid || undefined, ...props })
  useAutoGrow(element, { value, autoGrow, minHeight, maxHeight })
  const room = {
    '--orvek-textarea-reserved-inline-end': roomFor(reservedInlineEnd),
    '--orvek-textarea-reserved-block-end': roomFor(reservedBlockEnd),
  }
  return (
    <textarea
      ref={useMergedRefs(element, ref)}
      data-orvek-control="textarea"
      data-variant={variant === 'field' ? undefined : variant}
      data-ink={inkShown ? 'shown' : undefined}
      data-auto-grow={flag(autoGrow)}
      data-mono={flag(mono)}
      data-tall={tall}
      data-fill={flag(fill)}
      data-hero={flag(hero)}
      data-hero-look={hero === 'chat' ? 'chat' : undefined}
      data-joined-bottom={flag(joinedBottom)}
      aria-invalid={invalid || undefined}
      className={cn('orvek-control orvek-control-field orvek-control-textarea', className)}
      style={{ ...boundsStyle({ minHeight, maxHeight }), ...style, ...(room as CSSProperties) }}
      value={controlValue(value)}
      {...props}
      {...facts}
    />
  )
}
// A built page has no names of functions, and callers tell their children apart by this one.
Textarea.displayName = 'Textarea'
