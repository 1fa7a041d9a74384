/*
 * Draws the button that opens the select, and works out its classes and its accessible name.
 * `SelectTrigger` splits its props in two: the look goes to `selectTriggerVariants`, the rest to
 * Radix, to the field facts and to `selectTriggerName`. The variants, the chevron and the naming
 * rule are exported on their own too, so a change to them reaches beyond this trigger.
 */
import type { Word, WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import {
  MAX_WIDTH_EXTENTS,
  MIN_WIDTH_EXTENTS,
  type MinWidthExtent,
  WIDTH_EXTENTS,
  type WidthExtent,
} from '@quendal/design-system/extents'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { FIELD_STATE_CLASS, FIELD_SURFACE_CLASS } from '@quendal/design-system/fields/surface'
import { slotChildren } from '@quendal/design-system/slot-children'
import { agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import { ChevronDownIcon15 } from '@quendal/icons/icons-15'
import { ownValue } from '@quendal/kit/own-value'
import { Select as Primitive } from 'radix-ui'
import { Children, type ComponentProps, isValidElement, type ReactNode } from 'react'

/**
 * `auto` sets a minimum height where the others fix one, so its trigger can grow with its content.
 */
const SIZES = { sm: 'h-7 px-2 text-xs', default: 'h-9', lg: 'h-10', auto: 'min-h-9 py-1.5' }

/**
 * Both the type of `maxWidth` and its lookup use what is left here. The two extents taken out are
 * thus refused by the compiler, and add no class if they come in at run time.
 */
const { '3xs': _tooNarrow, full: _noLimit, ...MAX_WIDTHS } = MAX_WIDTH_EXTENTS

export interface SelectTriggerLook {
  size?: WordOf<typeof SIZES> | null
  mono?: boolean | null
  width?: 'full' | WidthExtent | null
  minWidth?: MinWidthExtent | null
  maxWidth?: WordOf<typeof MAX_WIDTHS> | null
  className?: string
}

/**
 * Null, omitted and unknown words are treated alike: `{ size: 'sm', width: null }` takes 'h-7 px-2
 * text-xs' and 'w-full', and adds nothing for the two limits. On coarse pointers an `after` box
 * 2.75rem high is centred over the trigger to widen its touch area; it is placed against the
 * `relative` in the first class list.
 */
export function selectTriggerVariants({
  size,
  mono,
  width,
  minWidth,
  maxWidth,
  className,
}: SelectTriggerLook = {}): string {
  return cn(
    'orvek-glyph-trim relative flex max-w-full items-center justify-between gap-2 whitespace-nowrap rounded-lg px-3 text-start text-sm shadow-input transition-colors duration-100 [&>span]:min-w-0 [&>span]:truncate',
    FIELD_SURFACE_CLASS,
    FIELD_STATE_CLASS,
    'enabled:hover:bg-accent enabled:hover:not-focus-visible:border-foreground/25 data-[state=open]:border-primary data-placeholder:text-muted-foreground',
    'pointer-coarse:after:absolute pointer-coarse:after:inset-x-0 pointer-coarse:after:top-1/2 pointer-coarse:after:h-11 pointer-coarse:after:-translate-y-1/2',
    ownValue(SIZES, size) ?? SIZES.default,
    mono && 'font-mono',
    ownValue(WIDTH_EXTENTS, width) ?? 'w-full',
    ownValue(MIN_WIDTH_EXTENTS, minWidth),
    ownValue(MAX_WIDTHS, maxWidth),
    className,
  )
}

/**
 * `sm` alone gets the smaller glyph; `SelectTrigger` passes `default` for `lg` and `auto`.
 */
export function SelectChevron({ size, className }: { size?: Word<'default' | 'sm'>; className?: string }) {
  const classes = cn('shrink-0 text-muted-foreground', size === 'sm' ? 'size-3.5' : 'size-4', className)
  return <ChevronDownIcon15 aria-hidden="true" data-select-chevron="" className={classes} />
}

/**
 * Searches the elements as written, an outer one before what it holds. For a span around
 * `<SelectValue placeholder="Pick one" />`, the span has no placeholder, so the search goes down
 * and finds "Pick one". What a component would render by itself is not looked into.
 */
function placeholderAmong(children: ReactNode): string | undefined {
  return Children.toArray(children)
    .filter((child) => isValidElement<{ placeholder?: ReactNode; children?: ReactNode }>(child))
    .map(({ props }) => agentHintText(props.placeholder) ?? placeholderAmong(props.children))
    .find(Boolean)
}

/** Never the chosen value, which would hide the label; and none where a label may name the trigger. */
export function selectTriggerName(
  props: Pick<ComponentProps<'button'>, 'aria-label' | 'aria-labelledby' | 'id' | 'title'>,
  children: ReactNode,
): string | undefined {
  // The order matters: an explicit label wins, then an `id` or `aria-labelledby` leaves the naming
  // to others, then come the title and the placeholder. Empty strings count as absent.
  if (props['aria-label']) return props['aria-label']
  return props['aria-labelledby'] || props.id ? undefined : props.title || placeholderAmong(children)
}

export function SelectTrigger(
  own: ComponentProps<typeof Primitive.Trigger> & SelectTriggerLook & { hideArrow?: boolean },
) {
  const { hideArrow, size, mono, width, minWidth, maxWidth, className, children, ...props } = own
  // Spread after the props, so a fact replaces a prop of the same key; the name and the classes
  // come later still.
  const facts = useFieldFacts(props)
  const arrow = !hideArrow && (
    <Primitive.Icon className="flex shrink-0">
      <SelectChevron size={size === 'sm' ? 'sm' : 'default'} />
    </Primitive.Icon>
  )
  return (
    <Primitive.Trigger
      {...props}
      {...facts}
      aria-label={selectTriggerName(props, children)}
      className={selectTriggerVariants({ size, mono, width, minWidth, maxWidth, className })}
    >
      {slotChildren(props.asChild, children, { after: arrow })}
    </Primitive.Trigger>
  )
}
