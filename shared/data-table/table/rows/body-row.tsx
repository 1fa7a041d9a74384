import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { CellContent } from '@quendal/data-table/table/cells/cell-content'
import { useStored } from '@quendal/data-table/table/core/live/stores'
import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { memo } from 'react'
import { useRowBasis } from './row-basis'

export interface BodyRowProps<Row> {
  id: string
  row: Row
  index: number
  /** Of the group around; 0 outside groups. */
  level: number
}

function Plain<Row>({ id, row, index }: BodyRowProps<Row>) {
  const { columns, hasSelection, selectedIds, openRows, handlers, selection } = useRowBasis<Row>()
  const isChecked = useStored(selectedIds, (ids) => ids.has(selection.current.idOf(row)))
  const isActive = useStored(openRows, ({ activeId }) => activeId === id)
  return (
    <tr
      data-row-id={id}
      data-state={isActive ? 'selected' : undefined}
      data-orvek-row-checked={flag(isChecked)}
      onClick={(event) => handlers.current.onRowClick(row, event)}
      onAuxClick={(event) => handlers.current.onRowAuxClick(row, event)}
    >
      {hasSelection && (
        <td data-orvek-cell-no-open="">
          <Checkbox
            checked={isChecked}
            aria-label="Select this row"
            onCheckedChange={() => handlers.current.toggleRowSelected(id, false)}
          />
        </td>
      )}
      {columns.map((column) => (
        <td key={columnId(column)} data-orvek-table-column-id={columnId(column)} className="h-7">
          <CellContent row={row} column={column} index={index} />
        </td>
      ))}
    </tr>
  )
}

/** One record as a row of the table. It is drawn anew only for what concerns it. */
export const BodyRow = memo(Plain) as typeof Plain
