/*
 * Draws a row of buttons from a list of items and marks the one whose value equals the given
 * value. The row holds no choice of its own: a click hands the item's value to onValueChange, and
 * the mark moves once the caller passes a new value back. The role decides which ARIA attributes
 * the buttons carry, aria-selected for a tablist and aria-pressed for a group. The marks behind a
 * label are a component of their own, so that plain tabs can draw the same ones.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { isIconOnly } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { useScrollEdgeAttributes } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import type { ComponentProps, ReactNode } from 'react'
import type { SegmentItem } from './segment-item'

export interface SegmentsProps extends Pick<ComponentProps<'div'>, 'className' | 'style' | 'aria-label'> {
  value: string
  onValueChange?(value: string): void
  data: readonly SegmentItem[]
  fill?: boolean
  /** "menu" turns a row that doesn't fit into a select. */
  overflow?: Word<'scroll' | 'menu'>
}

/** What stands behind the label. */
export function SegmentMarks({ item: { count, status }, asDot }: { item: SegmentItem; asDot?: boolean }): ReactNode {
  // A count of 0 is drawn, as only null and undefined leave it out.
  return (
    <>
      {count != null && <span className="orvek-control-count">{count}</span>}
      {status && (
        <span
          className="orvek-control-segment-status"
          data-tone={status.tone}
          data-orvek-segment-status=""
          data-display={asDot ? 'dot' : undefined}
        >
          {asDot ? <span className="orvek-sr-only sr-only">{status.label}</span> : status.label}
        </span>
      )}
    </>
  )
}

interface SegmentedGroupProps extends SegmentsProps {
  role: 'group' | 'tablist'
  hero?: boolean
  size?: string
  asDots?: boolean
}

/** A row of buttons of which one is chosen. Each is a tab stop of its own. */
export function SegmentedGroup(props: SegmentedGroupProps) {
  const { role, value, onValueChange, data, fill, overflow, hero, size, asDots, className, ...rest } = props
  const edges = useScrollEdgeAttributes(overflow)
  const isTabs = role === 'tablist'
  return (
    <div
      ref={edges.ref}
      role={role}
      data-orvek-control={isTabs ? 'tabs' : 'segmented'}
      data-fill={flag(fill)}
      data-hero={flag(hero)}
      data-size={size}
      data-overflow={overflow}
      {...edges.attributes}
      className={cn('orvek-control orvek-control-segmented', className)}
      {...rest}
    >
      {data.map((item) => {
        const { label, icon, count, status, title, ariaLabel, disabled, dataAttrs } = item
        const isChosen = item.value === value
        // dataAttrs is spread before data-state and data-icon-only, so an item can't overwrite
        // those two. With asDots the title takes over the words of the status: "Late" and the
        // title "Sent letters" give "Late · Sent letters", and without a title it is "Late" alone.
        return (
          <button
            key={item.value}
            type="button"
            {...(isTabs ? { role: 'tab', 'aria-selected': isChosen } : { 'aria-pressed': isChosen })}
            aria-label={ariaLabel}
            title={asDots && status ? [status.label, title].filter(Boolean).join(' · ') : title}
            disabled={disabled}
            {...dataAttrs}
            data-state={isChosen ? 'on' : 'off'}
            data-icon-only={flag(count == null && !status && isIconOnly(label))}
            className="orvek-control-segment"
            onClick={() => onValueChange?.(item.value)}
          >
            {icon}
            {label}
            <SegmentMarks item={item} asDot={asDots} />
          </button>
        )
      })}
    </div>
  )
}
