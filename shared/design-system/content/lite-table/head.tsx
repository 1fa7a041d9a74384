import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { InfoHint } from '@quendal/design-system/hints'
import { TABLE_PART_ATTRS } from '@quendal/design-system/table'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'
import { isSortable, type KnownColumn, type SortDirection } from './columns'
import { hasEndCell, type LiteParts } from './parts'
import { type LiteSort, nextLiteSort } from './sort-rows'

interface HeadProps<Row> {
  parts: LiteParts<Row>
  sort: LiteSort | null
  onSort(sort: LiteSort | null): void
  /** Copies all that is shown. */
  listCopy: ReactNode
}

interface HeadCellProps<Row> extends Pick<HeadProps<Row>, 'sort' | 'onSort'> {
  known: KnownColumn<Row>
}

const SORTED = { asc: 'ascending', desc: 'descending' } as const

const Chevron = ({ direction }: { direction: SortDirection }) => (
  <ChevronDownGlyph data-mac-sort-chevron={direction} className={cn('size-3', direction === 'asc' && 'rotate-180')} />
)

function HeadCell<Row>({ known: { column, id, label }, sort, onSort }: HeadCellProps<Row>) {
  const { header = label, helpText, align, width, minWidth, mobileHidden, headerClassName } = column
  const direction = sort?.id === id ? sort.direction : undefined
  return (
    <th
      scope="col"
      aria-sort={direction && SORTED[direction]}
      data-sorted={flag(direction !== undefined)}
      data-align={align}
      style={{ width, minWidth }}
      className={cn(mobileHidden && 'max-md:hidden', headerClassName)}
    >
      <span className="inline-flex items-center gap-1">
        {isSortable(column) ? (
          <Button
            variant="quiet"
            placement="column-head"
            data-lite-sort={id}
            data-mac-sort=""
            aria-label={column.sortAriaLabel?.(direction) ?? `Sort by ${label}`}
            iconEnd={direction && <Chevron direction={direction} />}
            onClick={() => onSort(nextLiteSort(sort, id, column.defaultSortDirection))}
          >
            {header}
          </Button>
        ) : (
          header
        )}
        {helpText && <InfoHint text={helpText} label={`About ${label}`} />}
      </span>
    </th>
  )
}

export function LiteTableHead<Row>({ parts, sort, onSort, listCopy }: HeadProps<Row>) {
  return (
    <thead>
      <tr data-slot={TABLE_PART_ATTRS.headerRow}>
        {parts.toggle && (
          <th scope="col" data-lite-select-head="" className="w-0">
            <span className="sr-only">Select rows</span>
          </th>
        )}
        {parts.drawn.map((known) => (
          <HeadCell key={known.id} known={known} sort={sort} onSort={onSort} />
        ))}
        {hasEndCell(parts) && (
          <th scope="col" data-lite-list-copy="">
            <span className="sr-only">Row actions</span>
            {listCopy}
          </th>
        )}
      </tr>
    </thead>
  )
}
