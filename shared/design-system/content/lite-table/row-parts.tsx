import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { INERT_ROW_CONTROLS } from '@quendal/design-system/table-contexts'
import { liteCellText } from './cell-text'
import { valueIn } from './columns'
import { LiteRowCopy, LiteRowCopyButton } from './copies'
import type { LiteParts } from './parts'
import { rowOpeningProps } from './row-opening'

export interface LiteRowProps<Row> {
  row: Row
  index: number
  parts: LiteParts<Row>
  /** The one row that Tab reaches, with its controls. The arrows reach the others. */
  isTabStop: boolean
  onEnter(id: string): void
}

/** The attributes of a row, whether it is drawn as one or as a card. */
export function rowProps<Row>({ row, index, parts, isTabStop, onEnter }: LiteRowProps<Row>) {
  const { getRowId, selectedKey, selection, rowClassName } = parts.props
  const id = getRowId(row)
  return {
    'data-lite-row': '',
    'data-selected': flag(selectedKey === id),
    'data-row-checked': flag(selection?.has(id)),
    className: rowClassName?.(row, index),
    ...(parts.opens && {
      ...rowOpeningProps(row, parts.props),
      tabIndex: isTabStop ? 0 : -1,
      onFocus: () => onEnter(id),
    }),
  }
}

const controlTabIndex = <Row,>({ parts, isTabStop }: LiteRowProps<Row>) => (parts.opens && !isTabStop ? -1 : undefined)

export function RowCheckbox<Row>(own: LiteRowProps<Row>) {
  const { getRowId, selection } = own.parts.props
  if (!selection || selection.isSelectable?.(own.row) === false) return null
  const id = getRowId(own.row)
  const [first] = own.parts.drawn
  return (
    <Checkbox
      size="sm"
      aria-label={`Select ${(first && liteCellText(valueIn(first.column, own.row))) || id}`}
      tabIndex={controlTabIndex(own)}
      checked={selection.has(id)}
      onCheckedChange={() => selection.toggle(id)}
    />
  )
}

/** The row's own actions, then its copy. */
export function RowEnd<Row>(own: LiteRowProps<Row>) {
  const { row, parts } = own
  const { columns, getRowId } = parts.props
  const copied = { row, rowId: getRowId(row), columns }
  return (
    <span className="flex items-center justify-end gap-0.5">
      {parts.actions.map(({ id, column }) => (
        <span key={id} data-lite-row-actions="" className="contents">
          {column.customActions?.(row, INERT_ROW_CONTROLS)}
        </span>
      ))}
      {parts.copy !== 'none' && (
        <span data-lite-row-copy="" className="inline-flex">
          {parts.copy === 'host' ? (
            <LiteRowCopy {...copied} location={parts.location} />
          ) : (
            <LiteRowCopyButton {...copied} tabIndex={controlTabIndex(own)} />
          )}
        </span>
      )}
    </span>
  )
}
