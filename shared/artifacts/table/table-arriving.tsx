import { cn } from '@quendal/design-system/cn'

const DELAYS_MS = [0, 200, 400]

/** Holds the place of a table whose first row is still arriving. */
export const TableArrivingPlaceholder = ({ className }: { className?: string }) => (
  <div
    role="status"
    aria-busy="true"
    data-table-arriving=""
    className={cn('my-3 flex items-center gap-1 text-footnote text-muted-foreground', className)}
  >
    {DELAYS_MS.map((delay) => (
      <span
        key={delay}
        className="size-1 animate-pulse rounded-full bg-current motion-reduce:animate-none"
        style={{ animationDelay: `${delay}ms` }}
      />
    ))}
    <span className="ms-1">Table arriving</span>
  </div>
)
