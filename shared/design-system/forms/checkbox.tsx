/*
 * Draws a Radix checkbox in one of five sizes. Radix puts the state on the elements as
 * `data-state`, and the styles read it from there: the box is filled unless unchecked, and of the
 * two glyphs, which are both rendered, the one that doesn't fit the state is hidden. No state is
 * kept here.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { CheckIcon15, MinusIcon15 } from '@quendal/icons/icons-15'
import { ownValue } from '@quendal/kit/own-value'
import { Checkbox as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

/**
 * Box and glyph sizes belong together, so a new size needs both. `touch` is larger on narrow
 * screens and takes the measures of `md` from the `lg` breakpoint on.
 */
const SIZES = {
  xs: { box: 'size-3 rounded-xs', glyph: 'size-2' },
  sm: { box: 'size-3.5 rounded-xs', glyph: 'size-3' },
  md: { box: 'size-4 rounded-sm', glyph: 'size-3.5' },
  lg: { box: 'size-5 rounded-sm', glyph: 'size-4' },
  touch: { box: 'size-6 rounded-sm lg:size-4', glyph: 'size-4 lg:size-3.5' },
}

export interface CheckboxProps extends ComponentProps<typeof Primitive.Root> {
  size?: WordOf<typeof SIZES>
  /** For a box drawn over a picture. */
  onMedia?: boolean
}

export function Checkbox({ size, onMedia, className, ...props }: CheckboxProps) {
  // A size without an entry of its own falls back to `md`.
  const { box, glyph } = ownValue(SIZES, size) ?? SIZES.md
  // Spread after the props below, so where both name an attribute the field's facts win.
  const facts = useFieldFacts(props)
  return (
    <Primitive.Root
      data-slot="checkbox"
      data-tap-floor=""
      className={cn(
        'peer inline-grid shrink-0 cursor-pointer place-content-center border border-primary align-middle shadow-xs',
        'outline-ring outline-offset-2 focus-visible:outline-1',
        'enabled:not-data-[state=unchecked]:bg-primary enabled:text-primary-foreground',
        'disabled:cursor-not-allowed disabled:border-border disabled:bg-muted disabled:text-disabled-foreground',
        box,
        onMedia && 'bg-background/90 backdrop-blur-sm',
        className,
      )}
      {...props}
      {...facts}
    >
      {/* The state picks the glyph, so that a box that keeps its own state shows the right one too. */}
      <Primitive.Indicator
        data-slot="checkbox-indicator"
        className="grid place-items-center stroke-[0.6] stroke-current"
      >
        <CheckIcon15 className={cn(glyph, '[[data-state=indeterminate]>&]:hidden')} />
        <MinusIcon15 className={cn(glyph, '[[data-state=checked]>&]:hidden')} />
      </Primitive.Indicator>
    </Primitive.Root>
  )
}
Checkbox.displayName = Primitive.Root.displayName
