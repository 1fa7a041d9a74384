/*
 * Picks the control for one value by the kind of its column: a switch, a select, or a typed input
 * for the other kinds. The first two hand on a change at once.
 */
import { Select } from '@quendal/design-system/control-select'
import { Switch } from '@quendal/design-system/control-switch'
import type { ControlColumn } from '../../editors/definition'
import { shownText } from '../../editors/definition'
import { CellInput } from './cell-input'

interface ColumnCellProps {
  column: ControlColumn
  value: unknown
  onCommit(value: unknown): void
  autoFocus?: boolean
}

/** The control for one value of a row. */
export function ColumnCell({ column, value, onCommit, autoFocus }: ColumnCellProps) {
  if (column.kind === 'toggle') {
    // Only a real `true` shows as on; the text "true" or a missing value shows as off.
    return <Switch checked={value === true} onCheckedChange={onCommit} aria-label={column.label} />
  }
  if (column.kind === 'choice') {
    return (
      <Select value={shownText(value)} options={column.options} onValueChange={onCommit} aria-label={column.label} />
    )
  }
  return <CellInput fill field={column} value={value} onCommit={onCommit} autoFocus={autoFocus} />
}
