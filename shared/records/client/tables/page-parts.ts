// What a table's page reads beside its fields and rows. A page bundle brings most of it in one call.
import type { Stored } from '@quendal/data/stored-values'
import type { RecordFilter } from '@quendal/data/types'
import type { ClientCore } from '../core'
import type { OfTable, SortSpec } from '../inputs'

interface TableView {
  readonly view_id: string
  readonly name: string
  readonly filters: RecordFilter
  readonly sort: readonly SortSpec[]
}

/**
 * The first call fixes the door and the label for errors, and the second takes the core and the
 * table. Data is a type alone: nothing here checks the answer against it.
 */
const readOfTable =
  <Data>(door: string, where: string) =>
  (core: ClientCore, { table_id }: OfTable) =>
    core.ask<Data>(door, { p_table_id: table_id }, where)

export const views = readOfTable<TableView[]>('views', 'views')
export const viewLookRead = readOfTable<Stored>('view_look_read', 'viewLookRead')
export const tableDecorations = readOfTable<Stored[]>('table_decorations', 'tableDecorations')
export const rowActions = readOfTable<Stored[]>('row_actions', 'rowActions')
export const recordChangeActions = readOfTable<Stored[]>('record_change_actions', 'recordChangeActions')

/**
 * A view that is left out is sent as null, so the door gets both arguments in either case.
 */
export const gridLayout = (core: ClientCore, { table_id, view_id }: OfTable & { readonly view_id?: string | null }) =>
  core.ask<Stored>('grid_layout', { p_table_id: table_id, p_view_id: view_id ?? null }, 'gridLayout')

/**
 * All the ids go in a single call, without slicing, so the length of the list is up to the caller.
 */
export const tableRowCounts = (core: ClientCore, { table_ids }: { readonly table_ids: readonly string[] }) =>
  core.ask<(OfTable & { visible_rows: number })[]>('table_row_counts', { p_table_ids: table_ids }, 'tableRowCounts')
