import type { HostClient } from '@quendal/data/connection/host-clients'
import type { OpLedger } from '@quendal/data/entity/op-ledger'
import type { Actor } from '../actor'
import type { RecordsDataSource, RecordsErrorReporter } from '../doors'

export interface RecordsRealtime {
  /** Returns the function that ends the subscription. */
  subscribeRecords(
    table: { readonly organization_id: string; readonly table_id: string },
    listeners: {
      /** Null when any row may have changed. */
      records(ids: readonly string[] | null): void
      shape(): void
      /** The notices of some time may have been lost. `records` is told as well. */
      missed?(): void
    },
  ): () => void
}

export interface RecordsClientConfig {
  /** The backend's client, or a data source over it. */
  readonly dataSource: HostClient | RecordsDataSource
  /** Without one, a call that needs an organization is refused before it is sent. */
  readonly organizationId: string | null
  /** Further organizations in which reads look as well. */
  readonly organizationIds?: readonly string[]
  readonly actor?: Actor
  readonly schema?: string
  readonly onError?: RecordsErrorReporter
  readonly opLedger?: Pick<OpLedger, 'mint'>
  /** Doors that the store has although the generated list lacks them. */
  readonly knownDoors?: readonly string[]
  /** The client itself uses neither this nor `resolver`. Those who are given the client read them here. */
  readonly realtime?: RecordsRealtime
  readonly resolver?: unknown
}

/** The config of a client that has been made: its data source is always one of ours. */
export interface RecordsConfig extends RecordsClientConfig {
  readonly dataSource: RecordsDataSource
}
