/*
 * Turns one cell value into what is drawn. TableCellDisplay tries its cases in a fixed order and
 * returns at the first that fits: loading, switch, the host's cell, the column's format, choices,
 * references, dates, objects, booleans and last plain text. Moving a case changes what a value
 * that fits several of them looks like. The host's cell and reference functions run in components
 * of their own, so that a HostBoundary can catch what they throw.
 */
import type { ColumnReference, TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnMarker } from '@quendal/data-table/rules/columns/markers'
import { columnId, columnLabel, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { cellEditOptions, cellEditType } from '@quendal/data-table/rules/paste/typed-cell'
import { cn } from '@quendal/design-system/cn'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { RecordId } from '@quendal/design-system/record-id'
import { RelativeTime } from '@quendal/design-system/relative-time'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { OnOffMark } from '@quendal/design-system/settings/on-off-mark'
import { MinusGlyph } from '@quendal/icons/glyphs'
import { humanizeLabel, isTrimmedUuid } from '@quendal/kit/format'
import { formatDateTime } from '@quendal/kit/format-time'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { NO_VALUE } from '@quendal/kit/no-value'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { shortened } from '@quendal/kit/whole-characters'
import { withNumbersInOrder } from '@quendal/kit/written-number/whole-numbers'
import { isKindJsonText } from '@quendal/rich-content/kind-json/kind-signals'
import { type ReactNode, Suspense } from 'react'
import { columnAlign } from './column-align'
import { FormattedCellText } from './formatted-cell-text'
import { JsonValueCell } from './json-value-cell'
import { MarkerCell } from './marker-cell'
import { SwitchCell } from './switch-cell'

const KindTextTitle = lazyWithRecovery(async () => ({ default: (await import('./kind-text-title')).KindTextTitle }))

interface CellDisplayProps<Row> {
  /** With the changes that aren't saved yet. */
  row: Row
  column: TableColumn<Row>
  /** Among the rows of the page. */
  index: number
  value: unknown
  /** It has room for a line or two. */
  isSmall?: boolean
}

/** More than a line or two can hold. The engine takes minutes to lay out a million letters of several directions. */
const LONGEST_IN_SMALL = 10_000

/**
 * The keys are the alignments that columnAlign returns, and the auto margins push the placeholder
 * to the side where the value will stand.
 */
const LOADING_PLACE = { left: '', center: 'mx-auto', right: 'ms-auto' }

/** The kind of record that a column such as "client_id" names. */
const tokenOfName = (name: string) => name.replace(/(?:_id|Id|_uuid)$/, '').toLowerCase()

/**
 * This has to be a component, not a plain call: forbidden, token and href may be host functions
 * that throw, and the HostBoundary around it catches only what is thrown while its children are
 * drawn.
 */
function ReferenceCell<Row>({ row, column, value }: CellDisplayProps<Row> & { value: string }) {
  // A column without fk still comes here when its value looks like an id, and then has just the
  // value and a label.
  const { label, forbidden, token, href, onOpen }: ColumnReference<Row> = column.fk ?? {}
  // The token "auto" is worked out from the column's id: "client_id" and "clientId" both give
  // "client".
  const own = typeof token === 'function' ? token(row) : token
  return (
    <RecordId
      value={value}
      label={label ?? (typeof column.header === 'string' ? column.header : columnId(column))}
      forbidden={typeof forbidden === 'function' ? forbidden(value, row) : forbidden}
      token={own === 'auto' ? tokenOfName(columnId(column) || (column.accessorKey ?? '')) : own}
      href={href?.(value, row) ?? undefined}
      onOpen={onOpen && ((id) => onOpen(id, row))}
    />
  )
}

/** Choices by the words that people know them by; nothing for any other value. */
function chosenLabels<Row>(column: TableColumn<Row>, row: Row, value: unknown): string | undefined {
  const choices = cellEditOptions(column, row)
  const isTags = cellEditType(column, row) === 'tags' && Array.isArray(value)
  // undefined tells the caller to try the next case, as for a number or a column without choices.
  // Tags are exempt and are joined even when there are no choices.
  if (!isTags && (choices.length === 0 || typeof value !== 'string')) return undefined
  const labels = new Map(choices.map((choice) => [choice.value, choice.label]))
  const labelOf = (member: unknown) => labels.get(cellText(member))
  // If the choice "a" has the label "Alpha", the tags ["a", "x"] give "Alpha, x", as an unknown
  // member keeps its own text. A single unknown string gives undefined instead.
  return isTags ? value.map((member) => labelOf(member) ?? cellText(member)).join(', ') : labelOf(value)
}

function PlainText({ text, isSmall }: { text: string; isSmall: boolean | undefined }) {
  // The title keeps the whole text even where the drawn text is shortened.
  return (
    <span data-orvek-cell-text="" dir="auto" title={text} className="wrap-anywhere">
      {isKindJsonText(text) ? (
        <Suspense fallback="…">
          <KindTextTitle text={text} />
        </Suspense>
      ) : (
        withNumbersInOrder(isSmall ? shortened(text, LONGEST_IN_SMALL) : text)
      )}
    </span>
  )
}

/** Drawn by itself, so that a host's cell that throws spoils nothing else. */
function OwnCell<Row>({ row, column, index, isSmall }: CellDisplayProps<Row>) {
  const drawn = column.cell?.(row, index)
  // Only a non-empty string is drawn as PlainText. Elements, numbers, null and "" go to React as
  // they are.
  return typeof drawn === 'string' && drawn ? <PlainText text={drawn} isSmall={isSmall} /> : drawn
}

export function TableCellDisplay<Row>(props: CellDisplayProps<Row>): ReactNode {
  const { row, column, value, isSmall } = props
  // A loading function that throws counts as not loading, and the cell goes on to its value.
  if (nullIfThrown(() => column.loading?.(row))) {
    const place = LOADING_PLACE[columnAlign(column)]
    return <Skeleton data-orvek-table-cell-loading="" className={cn('h-3.5 w-full max-w-24', place)} />
  }
  if (column.switch) return <SwitchCell row={row} definition={column.switch} name={columnLabel(column)} />
  if (column.cell) {
    return (
      <HostBoundary what={`cell of the column "${columnId(column)}"`} part={row} fallback={NO_VALUE}>
        <OwnCell {...props} />
      </HostBoundary>
    )
  }
  const formatted = formatCellValue(column, value)
  if (formatted) {
    // An age needs a value that fits the format. Empty and unfit ones go to FormattedCellText,
    // which has its own looks for both.
    const isAge = formatted.ok && !formatted.empty && column.format?.id === 'relative_time'
    if (!isAge) return <FormattedCellText result={formatted} />
    return <RelativeTime value={value as string} options={{ style: 'intl' }} className="block truncate" />
  }
  const chosen = chosenLabels(column, row, value)
  if (chosen !== undefined) return <PlainText text={chosen} isSmall={isSmall} />
  const kind = column.cellKind ?? 'auto'
  // Under "uuid" and "fk" any string is a reference, under "auto" only one that isTrimmedUuid
  // accepts.
  if (typeof value === 'string' && (kind === 'uuid' || kind === 'fk' || (kind === 'auto' && isTrimmedUuid(value)))) {
    return (
      <HostBoundary what={`reference of the column "${columnId(column)}"`} part={row} fallback={value}>
        <ReferenceCell {...props} value={value} />
      </HostBoundary>
    )
  }
  // Dates must be caught before the next test, since typeof gives "object" for them too.
  if (value instanceof Date) return <PlainText text={formatDateTime(value)} isSmall={isSmall} />
  if (typeof value === 'object' && value !== null) return <JsonValueCell value={value} />
  if (typeof value === 'boolean') {
    const marker = columnMarker(column)
    if (marker) return <MarkerCell marker={marker} value={value} />
    const label = column.label ?? humanizeLabel(columnLabel(column))
    return <OnOffMark on={value} label={label} icon={value ? undefined : MinusGlyph} />
  }
  const text = cellText(value)
  // An empty text is returned as "", for which React draws nothing.
  return text && <PlainText text={text} isSmall={isSmall} />
}
