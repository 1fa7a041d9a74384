/*
 * Draws rows as a table with a filter field and heads that sort. Rows pass through three steps:
 * the filter picks the matching ones, the order sorts a copy of them, and only the first part of
 * the result is drawn until more is asked for. Filter, order and row limit are separate states, so
 * changing one leaves the others as they are. Each cell is then drawn by the kind of its value,
 * and a nested one opens a JSON viewer in place.
 */
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { InputWithPrefix } from '@quendal/design-system/fields'
import {
  ArrowDownGlyph,
  ArrowUpDownGlyph,
  ArrowUpGlyph,
  ChevronDownGlyph,
  ChevronRightGlyph,
  SearchGlyph,
} from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { useMemo, useState } from 'react'
import { isExactNumber } from '../../source/json-text/format'
import { OrvekJson } from '../viewer'
import { JSON_TOKEN_COLORS } from '../viewer/colours'
import { COLUMNS_DRAWN, cellText, isNested, LeftOutColumns } from './cells'
import { type CellOrder, compareCells, nextCellOrder } from './compare-cells'
import { cutText } from './cut-text'
import { useFoundRows } from './found-rows'

type Row = Readonly<Record<string, unknown>>

interface JsonTableViewProps {
  rows: readonly Row[]
  columns: readonly string[]
  caption?: string | false
  className?: string
}

const ROWS_AT_FIRST = 200
const MORE_ROWS = 1000

/** Rows of plain objects as a table that can be filtered and sorted. */
export function JsonTableView({ rows, columns, caption, className }: JsonTableViewProps) {
  const [order, setOrder] = useState<CellOrder>()
  const [filter, setFilter] = useState('')
  const [most, setMost] = useState(ROWS_AT_FIRST)
  const found = useFoundRows(rows, columns, filter)
  // Sorting is repeated only when the found rows or the order change, not when more rows are asked
  // for.
  const shown = useMemo(() => {
    if (!order) return found
    const { column, isRising } = order
    // toSorted leaves its array alone, which matters because that may be the caller's own rows. It
    // is also stable: rows with equal cells keep the order they had, rising and falling alike.
    return found.toSorted((one, other) => compareCells(ownValue(one, column), ownValue(other, column), isRising))
  }, [found, order])
  // What is open in a row stays with it wherever it is sorted to. Rows are read from JSON, so none stands there twice.
  const places = useMemo(() => new Map(rows.map((row, place) => [row, place])), [rows])
  // Only the drawing is limited. The filter gets all the columns, so a row can match by a cell
  // beyond the 200th that isn't to be seen.
  const drawn = columns.slice(0, COLUMNS_DRAWN)
  // Of 1,500 rows, 200 are drawn at first and 1,300 are left. A press raises the limit to 1,200,
  // which leaves 300; the next raises it to 2,200, this falls to -700 and the button goes.
  const left = shown.length - most
  return (
    <div className={className}>
      <div className="flex flex-wrap items-center justify-between gap-2 px-3 py-1.5">
        <span className="text-footnote text-muted-foreground">{caption}</span>
        <InputWithPrefix
          density="compact"
          prefixInset="edge"
          prefix={<SearchGlyph />}
          wrapperClassName="w-48"
          placeholder="Filter rows…"
          aria-label="Filter rows"
          value={filter}
          onChange={({ currentTarget }) => setFilter(currentTarget.value)}
        />
      </div>
      <ChatClamp maxHeight={600}>
        {/* The scroll bar lies over the lower edge, where it would hide the last row. */}
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it. */}
        <div tabIndex={0} className="focus-ring max-h-[80dvh] overflow-auto pb-3">
          <table className="w-full border-separate border-spacing-0 text-callout">
            <thead>
              <tr>
                <th scope="col" className={cn(HEAD_CLASS, 'start-0 z-2 w-10 px-2 py-1')}>
                  #
                </th>
                {drawn.map((column) => (
                  <HeadCell
                    key={column}
                    column={column}
                    order={order?.column === column ? order : undefined}
                    onPress={() => setOrder(nextCellOrder(order, column))}
                  />
                ))}
              </tr>
            </thead>
            <tbody>
              {shown.length === 0 && (
                <tr>
                  <td colSpan={drawn.length + 1} className="px-2 py-4 text-center text-muted-foreground">
                    {filter ? 'No rows match the filter.' : 'Empty table.'}
                  </td>
                </tr>
              )}
              {shown.slice(0, most).map((row, index) => (
                <tr key={places.get(row)} className="hover:bg-accent/50">
                  <td className="sticky start-0 border-border border-b bg-background px-2 py-1 text-muted-foreground tabular-nums">
                    {index + 1}
                  </td>
                  {drawn.map((column) => (
                    <td key={column} className="max-w-md border-border border-b px-2 py-1 align-top">
                      <JsonTableCell value={ownValue(row, column)} />
                    </td>
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
          <LeftOutColumns columns={columns} />
          {left > 0 && (
            <Button variant="quiet" onClick={() => setMost(most + MORE_ROWS)}>
              {`Show more (${formatCount(left)} left)`}
            </Button>
          )}
        </div>
      </ChatClamp>
    </div>
  )
}

/**
 * Shared by the corner and the column heads. The z-1 keeps the heads above the row numbers, which
 * stick to the start, and the corner adds z-2 to lie above the heads that slide past it sideways.
 */
const HEAD_CLASS = 'sticky top-0 z-1 border-border border-b bg-card text-start font-medium'

interface HeadCellProps {
  column: string
  order: CellOrder | undefined
  onPress(): void
}

/**
 * Gets an order only when the table is sorted by this column. Otherwise it has no aria-sort, and
 * its mark stays hidden until the head is hovered or holds the focus.
 */
function HeadCell({ column, order, onPress }: HeadCellProps) {
  const Mark = !order ? ArrowUpDownGlyph : order.isRising ? ArrowUpGlyph : ArrowDownGlyph
  return (
    <th
      scope="col"
      aria-sort={order && (order.isRising ? 'ascending' : 'descending')}
      className={cn(HEAD_CLASS, 'group/head')}
    >
      <button
        type="button"
        className="focus-ring flex w-full items-center gap-1 whitespace-nowrap px-2 py-1"
        onClick={onPress}
      >
        {cutText(column)}
        <Mark
          className={cn(
            'size-3 shrink-0',
            order ? 'text-primary-ink' : 'opacity-0 [th:focus-within_&]:opacity-50 group-hover/head:opacity-50',
          )}
        />
      </button>
    </th>
  )
}

/**
 * Exact numbers may be objects too, but isNested leaves them out, so they go to ScalarCell.
 */
const JsonTableCell = ({ value }: { value: unknown }) =>
  isNested(value) ? <NestedCell value={value} /> : <ScalarCell value={value} />

function ScalarCell({ value }: { value: unknown }) {
  // The dash for a row without a value in this column sets it apart from a null that the row
  // really holds.
  if (value === undefined) return <span className="text-muted-foreground">—</span>
  if (value === null) return <em className="text-muted-foreground">null</em>
  if (typeof value === 'boolean') {
    return (
      <span className="font-mono" style={{ color: JSON_TOKEN_COLORS.key }}>
        {String(value)}
      </span>
    )
  }
  const text = cutText(cellText(value))
  // Texts may be long and without spaces, so they break anywhere. Plain and exact numbers both
  // pass on to the digit style below.
  if (typeof value !== 'number' && !isExactNumber(value)) return <span className="wrap-anywhere">{text}</span>
  return (
    <span className="font-mono tabular-nums" style={{ color: JSON_TOKEN_COLORS.literal }}>
      {text}
    </span>
  )
}

const NESTED_HEIGHT_PX = 192

/**
 * The open state lives in the cell, so it is gone once the filter takes the row out of the table.
 */
function NestedCell({ value }: { value: object }) {
  const [isOpen, setOpen] = useState(false)
  // An array of three gives Array(3), an object with two keys Object(2). The viewer under the
  // label is mounted only when opened, so a closed cell costs little more than this count.
  const label = Array.isArray(value) ? `Array(${value.length})` : `Object(${Object.keys(value).length})`
  return (
    <>
      <Button
        variant="quiet"
        placement="inline"
        aria-expanded={isOpen}
        iconEnd={isOpen ? <ChevronDownGlyph /> : <ChevronRightGlyph />}
        onClick={() => setOpen(!isOpen)}
      >
        <span className="font-mono">{label}</span>
      </Button>
      {isOpen && <OrvekJson value={value} maxHeight={NESTED_HEIGHT_PX} />}
    </>
  )
}
