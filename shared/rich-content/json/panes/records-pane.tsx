/*
 * Shows one list of records at a time as a table that can be filtered, sorted and lengthened. Data
 * goes one way: the chosen table's rows are filtered, then sorted as a whole, then cut to a page
 * whose rows are numbered, and only that page reaches the table component. Sorting is therefore
 * done here, and the component reports which sort was asked for.
 */
import { cn } from '@quendal/design-system/cn'
import { Field } from '@quendal/design-system/fields'
import { type LiteColumn, type LiteSort, LiteTable, sortLiteRows } from '@quendal/design-system/lite-table'
import { SearchGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useMemo, useState } from 'react'
import { JsonSubbar, SubbarButton, SubbarDivider } from '../viewer/bars'
import { JSON_TOKEN_COLORS } from '../viewer/colours'
import type { JsonViewContext } from '../viewer/context'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { pluralCount } from '../viewer/plural-count'
import type { JsonTable } from '../viewer/tables'
import { COLUMNS_DRAWN, cellText, LeftOutColumns, RecordCellValue, sortableCell } from './cells'
import { cutText } from './cut-text'
import { useFoundRows } from './found-rows'
import { FLUSH_TABLE_CLASS, PaneScroll } from './pane-frames'

type RecordRow = JsonTable['rows'][number]

/**
 * Wraps the record instead of adding the position to it, so a member called position can't clash
 * with it.
 */
interface PlacedRow {
  readonly row: RecordRow
  /** From 1, among the rows that were found, as they are sorted. */
  readonly position: number
}

const TABLES_TO_CHOOSE = 6
const RECORDS_PAGE = 200
const NEXT_RECORDS_PAGE = 1000
/**
 * One array for all renders: a new one each time would make the memos that depend on it run again
 * whenever there is no table.
 */
const NONE: readonly never[] = []

/** The lists of records in the value, each as a table. */
export function JsonRecordsPane({ ctx }: { ctx: JsonViewContext }) {
  const { tables } = ctx
  const [chosen, setChosen] = useState(0)
  const [sort, setSort] = useState<LiteSort | null>(null)
  const [filter, setFilter] = useState('')
  // Goes back to 200 when a table is chosen, but not when the filter or the sort changes.
  const [most, setMost] = useState(RECORDS_PAGE)
  // The choice may point past the end once the value has fewer tables; the last one then stands
  // in, and with no tables this is undefined.
  const table = tables[chosen] ?? tables.at(-1)

  const rows = useFoundRows(table?.rows ?? NONE, table?.columns ?? NONE, filter)

  const columns = useMemo(() => columnsOf(table), [table])
  // The whole list is sorted before it is cut, by the table's own rule, so that the page is the list's beginning.
  const sorted = useMemo(
    () =>
      sortLiteRows(
        rows.map((row) => ({ row, position: 0 })),
        columns,
        sort,
      ),
    [rows, columns, sort],
  )
  // Positions are given after sorting and cutting, so they always run from 1 without gaps; the 0
  // above only fills the type.
  const page = useMemo(
    () => sorted.slice(0, most).map(({ row }, index) => ({ row, position: index + 1 })),
    [sorted, most],
  )
  const isUnified = useUnifiedBlocks()
  // With 340 rows found, 200 are drawn and 140 are left; one press of the button raises the limit
  // to 1200 and shows them all.
  const left = sorted.length - page.length

  // The sort names a column of the table being left, so it is dropped; the filter stays and
  // applies to the new table.
  function choose(index: number): void {
    setChosen(index)
    setSort(null)
    setMost(RECORDS_PAGE)
  }

  // The bar shows this alone as long as the rows are the table's own array, and otherwise puts the
  // count found before it, as in '10 of 340 rows × 3 columns'.
  const size = table && `${pluralCount(table.rows.length, 'row')} × ${pluralCount(table.columns.length, 'column')}`
  return (
    <>
      <JsonSubbar end={size && (rows === table.rows ? size : `${formatCount(sorted.length)} of ${size}`)}>
        {tables.length > 1 ? (
          tables.slice(0, TABLES_TO_CHOOSE).map(({ path, rows: { length } }, index) => (
            <SubbarButton
              key={path}
              active={tables[index] === table}
              title={`${path === '$' ? 'The whole value' : cutText(path)} — ${pluralCount(length, 'row')}`}
              onClick={() => choose(index)}
            >
              <span className="max-w-40 truncate">{path === '$' ? 'root' : cutText(path)}</span>
            </SubbarButton>
          ))
        ) : (
          <span className="max-w-40 truncate px-1">{!table || table.path === '$' ? 'rows' : cutText(table.path)}</span>
        )}
        <SubbarDivider />
        <Field
          size="strip"
          icon={<SearchGlyph />}
          placeholder="Filter rows"
          aria-label="Filter rows"
          value={filter}
          onChange={({ currentTarget }) => setFilter(currentTarget.value)}
        />
      </JsonSubbar>
      <PaneScroll ctx={ctx}>
        {table ? (
          <>
            <LiteTable
              data={page}
              columns={columns}
              getRowId={({ position }) => String(position)}
              sort={sort}
              onSortChange={setSort}
              density={isUnified ? undefined : 'condensed'}
              font="mono"
              cells="truncate"
              copyRows="hover"
              mobile="scroll"
              ariaLabel="Rows of the JSON value"
              className={FLUSH_TABLE_CLASS}
            />
            <LeftOutColumns columns={table.columns} />
            {left > 0 && (
              <SubbarButton className="m-1" onClick={() => setMost(most + NEXT_RECORDS_PAGE)}>
                {`Show more (${formatCount(left)} left)`}
              </SubbarButton>
            )}
          </>
        ) : (
          <p className={cn('px-3 py-2 text-muted-foreground', JSON_MONO_CLASS)}>Not a list of records</p>
        )}
      </PaneScroll>
    </>
  )
}

/** Ids of their own, since a member may be called like the column of positions. */
const columnsOf = (table: JsonTable | undefined): LiteColumn<PlacedRow>[] => [
  { id: 'position', header: '#', accessorFn: ({ position }) => position, sortable: false },
  ...(table?.columns ?? []).slice(0, COLUMNS_DRAWN).map(
    (column): LiteColumn<PlacedRow> => ({
      id: `member ${column}`,
      header: <span style={{ color: JSON_TOKEN_COLORS.key }}>{cutText(column)}</span>,
      label: column,
      // The text, the value to sort by and the drawn cell are separate, so how a cell is drawn
      // doesn't affect the order.
      accessorFn: ({ row }) => cellText(ownValue(row, column)),
      sortValue: ({ row }) => sortableCell(ownValue(row, column)),
      cell: ({ row }) => <RecordCellValue value={ownValue(row, column)} />,
    }),
  ),
]
