// The record store behind the sections of records: a pretended one, or that of a running `./start`.
import { DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { actorStamp, type RecordsDataSource, recordsDataSourceFor } from '@quendal/records'
import type { RecordsProviderConfig } from '@quendal/records-ui/reads'
import { pretendStore } from '@quendal/records-ui/testing/pretend-store'
import { adasClient } from './demo-client'

export interface RecordsStore {
  readonly config: RecordsProviderConfig
  readonly dataSource: RecordsDataSource
  readonly orders: { readonly id: string }
  readonly customers: { readonly id: string }
  /** Loses one batch of an import: the one that comes after so many others. With -1, none is lost. */
  loseBatch(ahead: number): void
}

let running: RecordsStore | undefined

/** Puts the platform of a running `./start` behind the sections, as Ada sees it. */
export async function connectRunningPlatform(): Promise<void> {
  const source = recordsDataSourceFor(await adasClient('/running-platform'))
  let left = -1
  const dataSource: RecordsDataSource = {
    ...source,
    async rpc(door, ...rest) {
      if (door === 'io_import_rows' && left-- === 0) return { data: null, error: { code: '', message: 'Load failed' } }
      return source.rpc(door, ...rest)
    },
  }
  running = {
    config: { dataSource, organizationId: DEMO_TABLES.orders.organizationId, actor: actorStamp(DEMO_PEOPLE.ada.id) },
    dataSource,
    orders: DEMO_TABLES.orders,
    customers: DEMO_TABLES.customers,
    loseBatch(ahead) {
      left = ahead
    },
  }
}

export const isPlatformRunning = (): boolean => running !== undefined

export const recordsStore = (): RecordsStore => running ?? pretendStore()
