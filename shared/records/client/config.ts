import type { HostClient } from '@quendal/data/connection/host-clients'
import type { OpLedger } from '@quendal/data/entity/op-ledger'
import type { Actor } from '../actor'
import type { RecordsDataSource, RecordsErrorReporter } from '../doors'

export interface RecordsRealtime {
  /** Answers the function that stops it. */
  subscribeRecords(
    table: { readonly organization_id: string; readonly table_id: string },
    listeners: {
      /** Null when any row may have changed. */
      records(ids: readonly string[] | null): void
      shape(): void
    },
  ): () => void
}

export interface RecordsClientConfig {
  /** The backend's client, or a data source over it. */
  readonly dataSource: HostClient | RecordsDataSource
  /** Without one, whatever needs it is refused before it is sent. */
  readonly organizationId: string | null
  /** Further organizations, over which reads fan out. */
  readonly organizationIds?: readonly string[]
  readonly actor?: Actor
  readonly schema?: string
  readonly onError?: RecordsErrorReporter
  readonly opLedger?: Pick<OpLedger, 'mint'>
  /** Doors that the store answers although the generated list lacks them. */
  readonly knownDoors?: readonly string[]
  /** This and `resolver` are only carried, for whoever is handed the client. */
  readonly realtime?: RecordsRealtime
  readonly resolver?: unknown
}

/** The config as a client holds it. */
export interface RecordsConfig extends RecordsClientConfig {
  readonly dataSource: RecordsDataSource
}
