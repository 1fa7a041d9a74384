import { cn } from '@quendal/design-system/cn'

/** "Open (1,200)". */
const WITH_COUNT = /^(.*) \(([\d,]+)\)$/s

export const withoutCount = (label: string): string => WITH_COUNT.exec(label)?.[1] ?? label

/** A value as a chip of the column's own class, with the count that its label may end in beside it. */
export function FacetChip({ label, className }: { label: string; className: string }) {
  const count = WITH_COUNT.exec(label)?.[2]
  return (
    <>
      <span data-orvek-facet-chip="" className={cn('min-w-0 truncate rounded-sm px-1.5', className)}>
        {withoutCount(label)}
      </span>
      {count && <span className="shrink-0 text-muted-foreground tabular-nums">{count}</span>}
    </>
  )
}
