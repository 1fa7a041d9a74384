import type { TextHistory } from '@quendal/data-table/model/address/use-table-url-state'
import type { HistoryMode } from '@quendal/data-table/rules/address/page-address'
import type { TableSort } from '@quendal/data-table/rules/address/query-state'

/** Keeps the table's view in the page's address, under `table.<id>.*`. */
export interface AddressSettings {
  readonly id: string
  readonly defaultSort?: TableSort | null
  readonly history?: HistoryMode
  readonly textHistory?: TextHistory
  /** True when absent. */
  readonly selectedRow?: boolean
  /** True when absent. */
  readonly windowRow?: boolean
  /** False when absent. */
  readonly selection?: boolean
}
