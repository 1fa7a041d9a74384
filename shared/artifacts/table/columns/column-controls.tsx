import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { ArrowDownGlyph, ArrowUpDownGlyph, ArrowUpGlyph, FunnelGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import type { TableView } from '../rows/use-table-view'
import { isFilterActive } from '../rows/visible-rows'

interface ColumnControlProps {
  view: TableView
  column: number
  label: string
}

/** Hidden until the pointer or the keyboard is at the column's header, but always shown while the control is in use. */
const lookOf = (isActive: boolean) =>
  cn(
    !isActive &&
      'opacity-0 focus-visible:opacity-100 [th:focus-within_&]:opacity-100 group-hover/head:opacity-100 aria-expanded:opacity-100 pointer-coarse:opacity-60',
  )

const SORT_LOOKS = {
  asc: { Arrow: ArrowUpGlyph, words: ', ascending', title: 'Sorted A→Z · click for Z→A' },
  desc: { Arrow: ArrowDownGlyph, words: ', descending', title: 'Sorted Z→A · click to clear' },
} as const

export function ColumnSortButton({ view: { sort, cycleSort }, column, label }: ColumnControlProps) {
  const look = sort?.column === column ? SORT_LOOKS[sort.direction] : undefined
  const Arrow = look?.Arrow ?? ArrowUpDownGlyph
  return (
    <Button
      variant="quiet"
      size="xs"
      icon={<Arrow />}
      tone={look ? 'primary' : 'neutral'}
      aria-label={`Sort by ${label}${look?.words ?? ''}`}
      title={look?.title ?? `Sort by ${label}`}
      data-table-sort={column}
      className={lookOf(look !== undefined)}
      takesEveryPress
      onClick={(event) => {
        event.stopPropagation()
        cycleSort(column)
      }}
    />
  )
}

const FilterPanel = clientLazy(() => import('./filter-panel'))

export function ColumnFilterMenu(props: ColumnControlProps) {
  const { view, column, label } = props
  const isActive = isFilterActive(view.filters.get(column))
  return (
    <DeferredPopover>
      <DeferredPopoverTrigger asChild>
        <Button
          variant="quiet"
          size="xs"
          icon={<FunnelGlyph />}
          tone={isActive ? 'primary' : 'neutral'}
          aria-label={`Filter ${label}${isActive ? ', filtered' : ''}`}
          title={isActive ? `Filtered · ${label}` : `Filter ${label}`}
          data-table-filter={column}
          className={lookOf(isActive)}
        />
      </DeferredPopoverTrigger>
      <DeferredPopoverContent align="start" width="sm" padding="sm" aria-label={`Filter ${label}`}>
        <FilterPanel {...props} />
      </DeferredPopoverContent>
    </DeferredPopover>
  )
}
