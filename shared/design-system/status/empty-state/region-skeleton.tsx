import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { ownValue } from '@quendal/kit/own-value'

interface PieceProps {
  index: number
  twoLine: boolean
}

function FormField() {
  return (
    <div className="flex flex-col gap-1.5">
      <Skeleton shape="caption" width="2xl" />
      <Skeleton shape="control" />
    </div>
  )
}

function CardOutline() {
  return (
    <div className="flex items-center gap-3 rounded-group border p-3">
      <Skeleton className="size-8 shrink-0 rounded-full" />
      <div className="flex min-w-0 flex-1 flex-col gap-2">
        <Skeleton shape="line" className="w-2/3" />
        <Skeleton className="h-2.5 w-1/2" />
      </div>
    </div>
  )
}

function ListRow({ index, twoLine }: PieceProps) {
  return (
    <div className="flex min-h-9 items-center gap-3 py-2">
      <Skeleton className="size-4 shrink-0 rounded-full" />
      <div className="flex min-w-0 flex-1 flex-col gap-1.5">
        {/* Uneven like real names, and the same at every draw. */}
        <Skeleton shape="line" style={{ width: `${30 + ((17 * index) % 35)}%` }} />
        {twoLine && <Skeleton className="h-2.5 w-1/4" />}
      </div>
      <Skeleton width="lg" className="hidden h-4.5 sm:block" />
      <Skeleton className="size-5 shrink-0 rounded-full" />
    </div>
  )
}

const SHAPES = {
  rows: { Piece: ListRow, usualCount: 8, layout: 'divide-y' },
  cards: { Piece: CardOutline, usualCount: 3, layout: 'grid gap-3 sm:grid-cols-3' },
  form: { Piece: FormField, usualCount: 4, layout: 'flex flex-col gap-4' },
}

export interface RegionSkeletonProps {
  caption?: string
  shape?: WordOf<typeof SHAPES>
  count?: number
  twoLine?: boolean
  className?: string
  'aria-label'?: string
}

/** Holds the place of a list, a grid of cards or a form while it is read. */
export function RegionSkeleton({
  caption,
  shape,
  count,
  twoLine = false,
  className,
  'aria-label': name,
}: RegionSkeletonProps) {
  const { Piece, usualCount, layout } = ownValue(SHAPES, shape) ?? SHAPES.rows
  const indexes = Array.from({ length: count ?? usualCount }, (_, index) => index)
  const skeleton = (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for a form's fields; this only needs to carry a name.
    <div
      role="group"
      aria-busy="true"
      aria-label={name || caption || 'Loading'}
      className={cn(layout, !caption && className)}
    >
      {indexes.map((index) => (
        <Piece key={index} index={index} twoLine={twoLine} />
      ))}
    </div>
  )
  if (!caption) return skeleton
  return (
    <div className={cn('flex flex-col gap-2', className)}>
      <p role="status" data-orvek-skeleton-caption="" className="wrap-anywhere text-callout text-muted-foreground">
        {caption}
      </p>
      {skeleton}
    </div>
  )
}
