/*
 * Holds what a table row and a card have in common: the attributes of the row element, its
 * checkbox, and its end with actions and copy. Each takes the full props of the row and reads the
 * shared settings from `parts`, so both layouts behave alike.
 */
import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { valueIn } from '@quendal/design-system/rows/column-value'
import { rowOpeningProps } from '@quendal/design-system/rows/row-opening'
import { INERT_ROW_CONTROLS } from '@quendal/design-system/table-contexts'
import { liteCellText } from './cell-text'
import { LiteRowCopy, LiteRowCopyButton } from './copies'
import { holdsControls, type LiteRowProps } from './parts'

/** The attributes of a row, whether it is drawn as one or as a card. */
export function rowProps<Row>({ row, href, isSelected, isChecked, className, parts }: LiteRowProps<Row>) {
  // `opens` without `open` means that rows open by their links. `open` must then stay undefined: a
  // wrapper around nothing would be called in place of the link.
  const { open, opens } = parts
  return {
    'data-lite-row': '',
    'data-selected': flag(isSelected),
    'data-row-checked': flag(isChecked),
    className,
    // One of them, which `keepOneTabStop` chooses.
    tabIndex: holdsControls(parts) ? 0 : undefined,
    ...(opens && rowOpeningProps({ href, open: open && (() => open(row)) })),
  }
}

export function RowCheckbox<Row>({ row, id, isChecked, isSelectable, parts }: LiteRowProps<Row>) {
  const { toggle, drawn } = parts
  // A row that can't be selected gets no box, though the table still draws the cell around it.
  if (!toggle || !isSelectable) return null
  // The box is named by the text of the first drawn column, or by the row's id where that text is
  // empty or no column is drawn.
  const [first] = drawn
  return (
    <Checkbox
      size="sm"
      aria-label={`Select ${(first && liteCellText(valueIn(first.column, row))) || id}`}
      checked={isChecked}
      onCheckedChange={() => toggle(id)}
    />
  )
}

/** The row's own actions, then its copy. */
export function RowEnd<Row>({ row, id: rowId, parts }: LiteRowProps<Row>) {
  // All columns go to the copy, hidden ones included.
  const copied = { row, rowId, columns: parts.columns }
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
            <LiteRowCopyButton {...copied} />
          )}
        </span>
      )}
    </span>
  )
}
