import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useScrollEdgeAttributes } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import type { ComponentProps, ReactNode } from 'react'

export interface SegmentItem {
  readonly value: string
  readonly label: ReactNode
  readonly count?: number | string | null
  readonly disabled?: boolean
}

export interface TabsProps extends Pick<ComponentProps<'div'>, 'className' | 'style' | 'aria-label'> {
  variant?: 'underline'
  overflow?: Word<'scroll'>
  value: string
  onValueChange?(value: string): void
  data: readonly SegmentItem[]
}

/** The tab row of the control family; the caller draws the content. Each tab is a tab stop of its own. */
export function Tabs({
  variant: _underline,
  overflow = 'scroll',
  value,
  onValueChange,
  data,
  className,
  ...props
}: TabsProps) {
  const edges = useScrollEdgeAttributes(overflow)
  return (
    <div
      ref={edges.ref}
      role="tablist"
      data-orvek-control="tabs"
      data-overflow={overflow}
      {...edges.attributes}
      className={cn('orvek-control-tabs', className)}
      {...props}
    >
      {data.map((item) => (
        <button
          key={item.value}
          type="button"
          role="tab"
          aria-selected={item.value === value}
          disabled={item.disabled}
          className="orvek-control-tab"
          onClick={() => onValueChange?.(item.value)}
        >
          {item.label}
          {item.count != null && <span className="orvek-control-count">{item.count}</span>}
        </button>
      ))}
    </div>
  )
}
