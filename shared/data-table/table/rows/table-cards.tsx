/*
 * Lays out the rows of the table as a column of cards, each drawn by the `mobileCards` setting.
 * That function gets the row and the means to draw single cells, select the row and open it. Group
 * heads are passed over.
 */
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { CellContent } from '@quendal/data-table/table/cells/cell-content'
import { useTable } from '@quendal/data-table/table/core/table-model'

/** The rows as cards. */
export function TableCards() {
  const { settings, rows, columns, density, handlers, selection } = useTable<unknown>()
  return (
    <div data-orvek-table-cards="" className="flex min-w-0 flex-col gap-2">
      {rows.entries.map((entry) => {
        if (entry.kind === 'group') return null
        const { id, row, index } = entry
        const isSelected = selection.ids.has(selection.idOf(row))
        return (
          <div key={id} data-row-id={id} className="contents">
            {settings.mobileCards?.(row, index, {
              density,
              // An id that no column has gives undefined, so the card shows nothing in that spot.
              renderCell(cellId) {
                const column = columns.all.find((other) => columnId(other) === cellId)
                return column && <CellContent row={row} column={column} index={index} />
              },
              selected: isSelected,
              selectable: selection.isSelectable(row),
              // The handler only flips the state. A card that reports true for a row already
              // selected would otherwise clear it, so equal values are dropped.
              onSelectedChange: (next) => next !== isSelected && handlers.current.toggleRowSelected(id, false),
              open: () => handlers.current.openRow(row),
            })}
          </div>
        )
      })}
    </div>
  )
}
