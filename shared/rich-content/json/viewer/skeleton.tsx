import { cn } from '@quendal/design-system/cn'
import { DEFAULT_MAX_HEIGHT, type OrvekJsonProps } from './props'

/** Of the code view, in pixels at the usual text size. */
const ROW_PX = 20.15
const PAD_PX = 16

export const VIEWER_BOX_CLASS =
  'flex w-full min-w-0 flex-col overflow-clip rounded-group border border-border bg-card text-card-foreground'

/** Holds the viewer's place, as high as it will be. */
export function JsonSkeleton(props: OrvekJsonProps) {
  const { value, text, label, maxHeight = DEFAULT_MAX_HEIGHT, fill = false, defaultCollapsed, className } = props
  const mostRows = Math.ceil(maxHeight / ROW_PX) + 1
  const rows = text === undefined ? estimateValueRows(value, mostRows) : countTextRows(text, mostRows)
  const height = Math.min(maxHeight, Math.round(rows * ROW_PX) + PAD_PX)
  return (
    <div data-orvek-json="" data-loading="" aria-busy className={cn(VIEWER_BOX_CLASS, fill && 'h-full', className)}>
      <div className={cn('flex h-7 items-center px-2 text-footnote', !defaultCollapsed && 'border-border border-b')}>
        {label && <span className="max-w-56 truncate">{label}</span>}
      </div>
      {!defaultCollapsed && (
        <>
          <div className="h-6 border-border border-b" />
          <div className={cn('bg-background', fill && 'min-h-0 flex-1')} style={fill ? undefined : { height }} />
        </>
      )}
    </div>
  )
}

/** Counted no further than the most rows that can be seen. */
function countTextRows(text: string, most: number): number {
  let rows = 1
  for (let at = text.indexOf('\n'); at >= 0 && rows < most; at = text.indexOf('\n', at + 1)) rows++
  return rows
}

export function estimateValueRows(value: unknown, most: number): number {
  // Without the limit a value that holds itself would have no end.
  if (most <= 1 || typeof value !== 'object' || value === null) return 1
  let rows = 1
  for (const member of membersOf(value)) {
    rows += (rows === 1 ? 1 : 0) + estimateValueRows(member, most - rows)
    if (rows >= most) return most
  }
  return rows
}

/** One after the other, since there may be a million. */
function* membersOf(container: object): Generator<unknown> {
  if (Array.isArray(container)) yield* container
  else for (const key in container) yield (container as Record<string, unknown>)[key]
}
