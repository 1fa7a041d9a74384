/*
 * Takes rows through three steps: sort them, cut them to the number shown, and draw them as table
 * rows or as cards on narrow screens. Both forms get the same props, and share one `parts` object
 * that holds the columns, the kind of copy and the callbacks. The rows are memoized, so `parts`
 * has to keep its identity between draws for that to help. The sort lives here unless the caller
 * passes one.
 */
import { cn } from '@quendal/design-system/cn'
import { hasCopyControls } from '@quendal/design-system/copy-buttons'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { ShowMoreRow } from '@quendal/design-system/loaders'
import { ReadGate, ReadStatusNotice } from '@quendal/design-system/read-state'
import { keepOneTabStop } from '@quendal/design-system/rows/row-stops'
import { ListEmptyState, MAC_TABLE_ATTR, TABLE_PART_ATTRS } from '@quendal/design-system/table'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { useHidesSomething } from '@quendal/design-system/use-hides-something'
import { useIsMobile } from '@quendal/kit/media-query'
import { type ReactNode, useMemo, useRef, useState } from 'react'
import { LiteCardRow } from './card-row'
import { knownColumns } from './columns'
import { LiteListCopy } from './copies'
import { LiteTableHead } from './head'
import type { LiteParts, LiteTableProps } from './parts'
import { type LiteSort, sortLiteRows } from './sort-rows'
import { LiteTableRow } from './table-row'

const NOTHING_YET = { title: 'Nothing here yet' }

/** A short list of rows that are all at hand: it sorts, and its rows open, are copied and are selected. */
export function LiteTable<Row>(props: LiteTableProps<Row>) {
  const { data, columns, getRowId, read, ariaLabel, showMore = 0, copyRows = true, mobile = 'cards' } = props
  const { selection, selectedKey } = props
  const host = useOrvekDataTableHost()
  const isCards = useIsMobile() && mobile === 'cards'
  // `defaultSort` counts at the first draw only; a later change to it has no effect.
  const [ownSort, setOwnSort] = useState(props.defaultSort ?? null)
  // Null is a sort held by the caller that says "unsorted". Only undefined hands the sort to the
  // table's own state.
  const sort = props.sort === undefined ? ownSort : props.sort
  const sorted = useMemo(() => sortLiteRows(data, columns, sort), [data, columns, sort])

  // Fractions round down but never to nothing: 10.9 gives 10 and 0.5 gives 1. With 0 or less there
  // is no limit.
  const step = showMore > 0 ? Math.max(1, Math.floor(showMore)) : Number.POSITIVE_INFINITY
  const [added, setAdded] = useState(0)
  // With a step of 25, one press on "show more" gives 25 + 25 = 50. What was added stays when the
  // data or the sort changes.
  const most = step + added
  const rows = useMemo(() => (sorted.length > most ? sorted.slice(0, most) : sorted), [sorted, most])

  const parts = useParts(props, hasCopyControls(host))
  // The place matters only to cells that the caller draws. Without such cells every row gets 0,
  // and a move alone doesn't change its props.
  const drawsCells = parts.drawn.some(({ column }) => column.cell)
  const drawnRows = (Drawn: typeof LiteTableRow) =>
    rows.map((row, index) => {
      const id = getRowId(row)
      // Stripes go by place, so a row that moves from 3 to 5 keeps its props, while one that moves
      // from 3 to 4 is drawn anew.
      return (
        <Drawn
          key={id}
          id={id}
          row={row}
          index={drawsCells ? index : 0}
          isStriped={index % 2 === 1}
          href={props.getRowHref?.(row)}
          isSelected={selectedKey === undefined ? undefined : selectedKey === id}
          isChecked={selection?.has(id) ?? false}
          isSelectable={selection?.isSelectable?.(row) ?? true}
          className={props.rowClassName?.(row, index)}
          parts={parts}
        />
      )
    })

  const root = { 'data-lite-table': '', [MAC_TABLE_ATTR]: '' }
  // At least one row is shown when there are any, so this means the data is empty. The return has
  // to stay below all hooks, or their number would differ between draws.
  if (rows.length === 0) {
    return (
      <div {...root} className={props.className}>
        <ReadGate read={read} isEmpty empty={<ListEmptyState emptyState={props.emptyState ?? NOTHING_YET} />} />
      </div>
    )
  }

  // A sort held by the caller changes only when the caller answers `onSortChange` with a new
  // `sort`. The callback is told in both cases.
  const changeSort = (next: LiteSort | null) => {
    if (props.sort === undefined) setOwnSort(next)
    props.onSortChange?.(next)
  }
  // Gets the rows on show, not those still behind "show more".
  const listCopy = parts.copy === 'host' && (
    <LiteListCopy rows={rows} columns={columns} location={parts.location} drawn={parts.drawn} />
  )
  return (
    <div
      {...root}
      data-density={props.density ?? host.defaultDensity ?? 'normal'}
      data-lite-font={props.font === 'mono' ? 'mono' : undefined}
      data-lite-row-padding={props.rowPadding === 'airy' ? 'airy' : undefined}
      data-lite-cells={props.cells === 'truncate' ? 'truncate' : undefined}
      data-lite-copy-reveal={copyRows === 'hover' ? 'hover' : undefined}
      data-lite-layout={isCards ? 'cards' : undefined}
      className={cn('flex min-w-0 flex-col gap-2 text-callout', props.className)}
    >
      {read && <ReadStatusNotice read={read} />}
      {isCards ? (
        <>
          {listCopy && (
            <div data-lite-list-copy="" className="flex justify-end">
              {listCopy}
            </div>
          )}
          <ul
            ref={keepOneTabStop}
            // biome-ignore lint/a11y/noRedundantRoles: without its marks WebKit takes it for no list.
            role="list"
            aria-label={ariaLabel}
            data-mac-cards=""
            className="flex min-w-0 flex-col gap-2"
          >
            {drawnRows(LiteCardRow)}
          </ul>
        </>
      ) : (
        <ScrollBox maxHeight={props.maxHeight}>
          <table aria-label={ariaLabel} className="w-full border-separate border-spacing-0">
            <LiteTableHead parts={parts} sort={sort} onSort={changeSort} listCopy={listCopy} />
            <tbody ref={keepOneTabStop}>{drawnRows(LiteTableRow)}</tbody>
          </table>
        </ScrollBox>
      )}
      {rows.length < sorted.length && (
        <ShowMoreRow shown={rows.length} total={sorted.length} onShowMore={() => setAdded(added + step)} />
      )}
    </div>
  )
}

/** What a press does may change at every draw, without any row being drawn anew for it. */
function useParts<Row>(props: LiteTableProps<Row>, hasHostCopy: boolean): LiteParts<Row> {
  const { columns, cells, ariaLabel } = props
  const latest = useLatestRef(props)
  // Only whether each callback is there enters the memo below. A caller's new arrow function at
  // each draw leaves these booleans, and so `parts`, as they were.
  const [opensByCall, opensByLink, hasSelection] = [props.onRowOpen, props.getRowHref, props.selection].map(Boolean)
  // "hover" counts as copying here; it changes only when the copy is seen.
  const copy = props.copyRows === false ? 'none' : hasHostCopy ? 'host' : 'button'
  // A `columns` array built anew at each draw defeats this memo, and with it the memo of each row.
  // `open` and `toggle` read the latest props when called, so they don't go stale.
  return useMemo(() => {
    // Hidden columns leave the drawn ones and the actions, but stay in `columns`, which the copies
    // receive.
    const shown = knownColumns(columns).filter(({ column }) => !column.hidden)
    return {
      columns,
      cells,
      copy,
      drawn: shown.filter(({ column }) => !column.customActions),
      actions: shown.filter(({ column }) => column.customActions),
      open: opensByCall ? (row) => latest.current.onRowOpen?.(row) : undefined,
      opens: Boolean(opensByCall || opensByLink),
      toggle: hasSelection ? (id) => latest.current.selection?.toggle(id) : undefined,
      location: ariaLabel || 'Table',
    }
  }, [columns, cells, copy, opensByCall, opensByLink, hasSelection, ariaLabel, latest])
}

/**
 * Limits the height of the table and scrolls what is beyond it. It becomes a Tab stop only while
 * `useHidesSomething` reports hidden content.
 */
function ScrollBox({ maxHeight, children }: { maxHeight?: number | string; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  const hidesSomething = useHidesSomething(box)
  return (
    <div
      ref={box}
      data-slot={TABLE_PART_ATTRS.table}
      // A table without controls could not be scrolled by keys.
      tabIndex={hidesSomething ? 0 : undefined}
      style={{ maxHeight }}
      className="focus-ring min-w-0 overflow-auto rounded-lg border"
    >
      {children}
    </div>
  )
}
