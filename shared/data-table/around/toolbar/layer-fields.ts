import type { ToolbarLayerField } from '@quendal/data-table/model/settings/toolbar-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnCurrency, columnId, columnLabel, hasAccessor } from '@quendal/data-table/rules/columns/read-column'
import type { LayerField } from '@quendal/data-table/rules/filters/edit-layers'
import { inferFilterKind } from '@quendal/data-table/rules/filters/filter-kind'

function fieldOf<Row>(column: TableColumn<Row>, rows: readonly Row[]): LayerField {
  const { filterOptions } = column
  const field = { id: columnId(column), label: columnLabel(column), unit: columnCurrency(column) }
  // Only the column's own options are all there are. Other values are asked for by their text.
  if (filterOptions?.length) return { ...field, kind: 'select', options: filterOptions }
  return { ...field, kind: inferFilterKind(column, rows) === 'number' ? 'number' : 'text' }
}

/** What the advanced filters can ask: the host's fields, else every column that has values. */
export function layerFields<Row>(
  columns: readonly TableColumn<Row>[],
  rows: readonly Row[],
  given?: readonly ToolbarLayerField[],
): readonly LayerField[] {
  const own = columns
    .filter((column) => hasAccessor(column) && column.filter !== false)
    .map((column) => fieldOf(column, rows))
  return (
    given?.map(({ kind, ...field }) => {
      const known = own.find(({ id }) => id === field.id)
      return { ...known, ...field, kind: kind ?? known?.kind ?? 'text' }
    }) ?? own
  )
}
