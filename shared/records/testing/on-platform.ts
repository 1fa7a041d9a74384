import { personDb, restRequests } from '@quendal/data/testing/on-platform'
import type { RecordValues } from '@quendal/data/types'
import { DEMO_ORGANIZATIONS } from '@quendal/local-platform/demo'
import type { Platform } from '@quendal/local-platform/start'
import { createRecordsClient, type RecordsClient } from '../client'
import type { RecordsClientConfig } from '../client/config'
import type { FieldSpec } from '../client/tables/declare'
import { recordsDataSourceFor } from '../page-source'
import { dataOf } from './results'

/** A demo person's client in Northwind, made as a page makes it. Its refusals are returned but not printed. */
export async function recordsOnPlatform(
  platform: Platform,
  person: { email: string },
  config: Partial<RecordsClientConfig> = {},
): Promise<RecordsClient> {
  const dataSource = recordsDataSourceFor((await personDb(platform, person)).client)
  return createRecordsClient({ dataSource, organizationId: DEMO_ORGANIZATIONS.northwind.id, onError() {}, ...config })
}

/** A table of a test's own, with a field `name` before the given ones. */
export async function madeTable(
  records: RecordsClient,
  { spec = {}, fields = [], rows = [] }: { spec?: RecordValues; fields?: FieldSpec[]; rows?: RecordValues[] } = {},
) {
  const table = {
    spec: { name: `Table ${crypto.randomUUID()}`, ...spec },
    fields: [{ key: 'name', label: 'Name' }, ...fields],
  }
  const { table_id } = await dataOf(records.tableCreate(table))
  const ids = await dataOf(records.recordWriteMany({ table_id, rows }))
  const declared = await dataOf(records.fields({ table_id }))
  return {
    table_id,
    ids,
    id: (index: number) => ids[index] ?? '',
    fieldId: (key: string) => declared.find((field) => field.key === key)?.id ?? '',
  }
}

/** The doors that the work called, in order. */
export async function doorsCalledBy(platform: Platform, work: () => Promise<unknown>): Promise<string[]> {
  await platform.control.clearRequests()
  await work()
  return (await restRequests(platform)).map(({ path }) => path.replace('/rest/v1/rpc/', ''))
}

export const namesIn = ({ rows }: { readonly rows: readonly { readonly document: RecordValues }[] }) =>
  rows.map(({ document }) => document.name)

/** The nine reads with which a table's page begins. */
export const firstReadsOf = (records: RecordsClient, table_id: string) =>
  Promise.all(
    [
      records.fields,
      records.views,
      records.viewLookRead,
      records.tableDecorations,
      records.rowActions,
      records.reverseColumns,
      records.recordChangeActions,
      records.gridLayout,
      records.imports,
    ].map((read) => dataOf<unknown>(read({ table_id }))),
  )
