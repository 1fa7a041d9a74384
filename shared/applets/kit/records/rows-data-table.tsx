import { useAutomaticAddressId } from '@quendal/data-table/around/address/use-address-id'
import { useTableUrlState } from '@quendal/data-table/around/address/use-table-url-state'
import { OrvekDataTable } from '@quendal/data-table/table/core/data-table'
import type { AppendedQueryMode } from '@quendal/data-table/table/core/settings/query-settings'
import type { OrvekDataTableProps } from '@quendal/data-table/table/core/settings/table-settings'

export interface RowsDataTableProps<Row> extends Omit<OrvekDataTableProps<Row>, 'query' | 'tableId' | 'pagination'> {
  readonly source: string
  readonly pagination: AppendedQueryMode<Row>['pagination']
}

/** The data table over rows that come page after page. What people ask of it outlasts a reload, in the page's address. */
export function RowsDataTable<Row>({ source, pagination, ...settings }: RowsDataTableProps<Row>) {
  const addressId = useAutomaticAddressId(source)
  const { state, onStateChange } = useTableUrlState({ tableId: addressId })
  return (
    <OrvekDataTable
      {...settings}
      tableId={source}
      query={{ mode: 'controlled-append', state, onStateChange, pagination }}
    />
  )
}
