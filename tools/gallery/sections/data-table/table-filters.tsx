/*
 * Builds a filterable, sortable table of orders from the separate parts of the data table. Search,
 * sort, column filters, layers and page size live in one state object that is tied to the address;
 * the parts read from it and report changes back to it. The matching rows are worked out from that
 * state, and a saved view is a copy of it without the page. Only the facet counts are kept apart,
 * in local state, and are filled when a column's filter opens.
 */
import { AdvancedFilters } from '@quendal/data-table/around/toolbar/advanced-filters'
import { TableViewTabs } from '@quendal/data-table/around/toolbar/table-view-tabs'
import { useTableUrlState } from '@quendal/data-table/model/address/use-table-url-state'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnLabel, filterValueOf, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { countFacets, type FacetSummary } from '@quendal/data-table/rules/filters/facets'
import { columnFilterSetup } from '@quendal/data-table/rules/filters/filter-kind'
import { queryRowsLocally } from '@quendal/data-table/rules/filters/local-query'
import { VIEW_KIND, type ViewDocument } from '@quendal/data-table/rules/views/view-document'
import { ColumnHeader } from '@quendal/data-table/table/header/column-header'
import { TableLookLayer } from '@quendal/data-table/table/look/table-look'
import { ControlRow } from '@quendal/design-system/control-button'
import { SearchField } from '@quendal/design-system/fields/field'
import { formatCount } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { useMemo, useState } from 'react'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'
import { useStoredViews } from './stored-views'

export const title = 'Tables: filters and views'

const IDS = ORDER_COLUMNS.map((column) => columnId(column))
/**
 * Worked out once, from all orders rather than the matching ones, so the choices in a filter don't
 * shrink while other filters are active.
 */
const SETUPS = new Map(ORDER_COLUMNS.map((column) => [columnId(column), columnFilterSetup(column, ORDERS)]))
/**
 * The advanced filters get their fields from the same setups as the headers, so both offer the
 * same kinds and options. A column without a kind counts as text.
 */
const LAYER_FIELDS = ORDER_COLUMNS.map((column) => {
  const { kind = 'text', options } = SETUPS.get(columnId(column)) ?? {}
  return { id: columnId(column), label: columnLabel(column), kind, options }
})

/**
 * Shows the value that filtering reads, in its formatted form where there is one. Null without a
 * formatted text becomes an empty string instead of the word “null”.
 */
const textOf = (order: Order, column: TableColumn<Order>) => {
  const value = filterValueOf(order, column)
  return formatCellValue(column, value)?.text ?? String(value ?? '')
}

/**
 * The table id serves twice: for the state in the address and as part of the storage key for saved
 * views.
 */
function Orders({ tableId }: { tableId: string }) {
  const { state, onStateChange } = useTableUrlState({ tableId, defaultPageSize: 12 })
  // Counts by column id. A column is absent until its filter has been opened, and stays absent if
  // it has too many values.
  const [facets, setFacets] = useState<Readonly<Record<string, FacetSummary>>>({})
  // Holds all matches, not one page. The count in the toolbar is therefore the full number, while
  // the body draws only the first pageSize of them, 12 by default.
  const found = useMemo(
    () => queryRowsLocally(ORDERS, ORDER_COLUMNS, { ...state, layers: state.layeredFilters, anyOf: null }),
    [state],
  )
  // The page is left out, so a saved view describes which rows to show and not how far someone had
  // turned. Applying a view sets the page to 1 for the same reason.
  const { page: _, ...query } = state
  // The column part is constant: all columns in their defined order with none hidden, as nothing
  // here moves or hides them.
  const snapshot: ViewDocument = { __kind: VIEW_KIND, version: 1, query, columns: { order: IDS, hidden: [] } }
  // Replaces only the given parts and carries the rest over. A nested value must come complete,
  // which is why the column filters are spread again before one of them is set.
  const change = (parts: Partial<typeof state>) => onStateChange({ ...state, ...parts })
  return (
    <div className="flex w-full min-w-0 flex-col gap-2">
      <TableViewTabs
        urlId={tableId}
        store={useStoredViews(tableId)}
        snapshot={snapshot}
        onApply={(view) => onStateChange({ ...state, ...view.query, page: 1 })}
      />
      <ControlRow className="flex-wrap">
        <SearchField
          className="w-56"
          aria-label="Search orders"
          placeholder="Search…"
          value={state.search}
          onChange={({ currentTarget }) => change({ search: currentTarget.value })}
        />
        <AdvancedFilters
          fields={LAYER_FIELDS}
          rules={state.layeredFilters}
          onChange={(layeredFilters) => change({ layeredFilters })}
        />
        <output className="text-footnote text-muted-foreground">{formatCount(found.length)} orders</output>
      </ControlRow>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reached by keys. */}
      <section aria-label="Orders" tabIndex={0} className="focus-ring min-w-0 overflow-x-auto rounded-lg border">
        <table className="w-full border-separate border-spacing-0 text-callout">
          <thead>
            <tr>
              {ORDER_COLUMNS.map((column) => {
                const id = columnId(column)
                const isSorted = state.sort?.id === id
                // The direction of the first click. Total starts descending; the others have no
                // default of their own and start ascending.
                const first = column.defaultSortDirection ?? 'asc'
                // There is one sort at a time, so sorting by a column drops the previous one.
                const sortBy = (direction: 'asc' | 'desc') => change({ sort: { id, direction } })
                // A click on the header of a sorted column flips its direction; on another column
                // it takes the first direction. Total thus goes descending, ascending, descending,
                // and Client ascending, descending, ascending. Clicks don't end the sort;
                // onClearSort does, by setting it to null.
                return (
                  <th key={id} scope="col" className="h-9 border-b px-1.5">
                    <ColumnHeader
                      label={column.header}
                      labelText={columnLabel(column)}
                      plainLabel
                      align={column.align}
                      sortable={column.sortable !== false}
                      sortRefusal={column.sortRefusal}
                      isSorted={isSorted}
                      sortDirection={isSorted ? state.sort?.direction : first}
                      onSortAsc={() => sortBy('asc')}
                      onSortDesc={() => sortBy('desc')}
                      onClearSort={() => change({ sort: null })}
                      onHeaderSortClick={() =>
                        sortBy(isSorted ? (state.sort?.direction === 'asc' ? 'desc' : 'asc') : first)
                      }
                      filterKind={SETUPS.get(id)?.kind}
                      selectOptions={SETUPS.get(id)?.options}
                      filterValue={ownValue(state.columnFilters, id)}
                      onFilterChange={(filter) => change({ columnFilters: { ...state.columnFilters, [id]: filter } })}
                      allowNegation
                      facets={facets[id]}
                      onFilterOpen={() => {
                        // Counted on opening rather than on each render, since it goes through all
                        // 2,000 orders. The active filters have no influence on these numbers.
                        const counted = countFacets(id, ORDERS, (order) => filterValueOf(order, column))
                        // Keeps counts only for columns with at most 14 distinct values. Client,
                        // with nine names, passes; the order id, which differs in every row,
                        // doesn't.
                        if (counted.distinctCount < 15) setFacets({ ...facets, [id]: counted })
                      }}
                      rowNoun="order"
                    />
                  </th>
                )
              })}
            </tr>
          </thead>
          <tbody>
            {found.slice(0, state.pageSize).map((order) => (
              <tr key={order.id}>
                {ORDER_COLUMNS.map((column) => (
                  <td
                    key={columnId(column)}
                    className={column.align === 'right' ? 'px-3 py-1 text-end tabular-nums' : 'px-3 py-1'}
                  >
                    {textOf(order, column)}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </section>
    </div>
  )
}

/**
 * The page test opens the Status, Total, Placed and Order menus in this section, and the advanced
 * filters too, so those controls have to stay within reach here.
 */
export default function TableFilters() {
  return (
    <TableLookLayer density="normal">
      <Example
        title="Orders"
        note="All of it stands in the address: reload, go back, or copy the address into a second window."
      >
        <Orders tableId="orders" />
      </Example>
    </TableLookLayer>
  )
}
