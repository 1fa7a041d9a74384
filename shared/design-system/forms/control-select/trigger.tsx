/*
 * Wraps the Radix select trigger so that its look is steered by data attributes on one element:
 * looks and widths become `data-*` values, while the maximum width becomes a class. Caller props
 * are spread over those attributes, and the accessible name is then worked out from the props and
 * the children. The arrow is handed to `slotChildren` to go after the children, also when
 * `asChild` is set.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { MAX_WIDTH_EXTENTS, type MaxWidthExtent } from '@quendal/design-system/extents'
import { SelectChevron, selectTriggerName } from '@quendal/design-system/select/trigger'
import { slotChildren } from '@quendal/design-system/slot-children'
import { ownValue } from '@quendal/kit/own-value'
import { Select as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

interface SelectTriggerProps extends ComponentProps<typeof Primitive.Trigger> {
  hideArrow?: boolean
  /**
   * Only "bare" is written out; "field" and no variant both leave the attribute off.
   */
  variant?: Word<'field' | 'bare'>
  width?: Word<'xs' | 'sm' | 'md' | 'lg' | 'xl' | 'full'>
  minWidth?: Word<'xs' | 'sm' | 'md' | 'lg' | 'xl'>
  maxWidth?: MaxWidthExtent
  /** As high as its content. */
  tall?: boolean
  mono?: boolean
  /** Lets the value wrap. */
  wrap?: boolean
}

/** The closed face of a select that is put together from the parts of `@quendal/design-system/select`. */
export function SelectTrigger({
  hideArrow,
  variant,
  width,
  minWidth,
  maxWidth,
  tall,
  mono,
  wrap,
  className,
  children,
  ...props
}: SelectTriggerProps) {
  const arrow = !hideArrow && (
    <Primitive.Icon className="flex shrink-0">
      <SelectChevron />
    </Primitive.Icon>
  )
  // The order matters: `aria-label` stands after the spread, so the computed name replaces the one
  // in `props`.
  return (
    <Primitive.Trigger
      data-orvek-control="select"
      data-compound=""
      data-variant={variant === 'bare' ? 'bare' : undefined}
      data-width={width}
      data-min-width={minWidth}
      data-tall={flag(tall)}
      data-mono={flag(mono)}
      data-wrap={flag(wrap)}
      className={cn('orvek-control orvek-control-select', ownValue(MAX_WIDTH_EXTENTS, maxWidth), className)}
      {...props}
      aria-label={selectTriggerName(props, children)}
    >
      {slotChildren(props.asChild, children, { after: arrow })}
    </Primitive.Trigger>
  )
}
