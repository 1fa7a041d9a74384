import type { DataPort, DataPortError, DataPortRow, ListOptions, RowsEvent } from '@quendal/data/entity'
import { type RowSource, unwrapResult } from '@quendal/data/query'
import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import type { QueryClient } from '@tanstack/react-query'

export interface PortEvents {
  /** Returns the function that ends it. */
  on(name: string, listener: (event: RowsEvent) => void): () => void
}

/** The port through which a part of the page reads and writes. */
export interface PortContext {
  readonly port: DataPort
  /** Begins the key of everything that is kept of the port. */
  readonly portKey: readonly unknown[]
  /** Emits `rows:<alias>` when rows of that source change. */
  readonly events?: PortEvents
}

export const aliasKey = ({ portKey }: Pick<PortContext, 'portKey'>, alias: string) => [...portKey, 'alias', alias]

export const rowsEventOf = (alias: string) => `rows:${alias}`

const NOT_LIVE = '[@quendal/records/data-port] No event stream was given to DataPortProvider, so this view is not live.'

function warnNotLive(): void {
  const told = globalSlot('quendal.records.data-port-not-live', () => ({ yet: false }))
  if (!told.yet) console.warn(NOT_LIVE)
  told.yet = true
}

const MAY_PASS = ['unreachable', 'timed_out', 'stale_read']

const refusals = {
  unknownVersion: (): DataPortError => ({
    code: 'stale_read',
    message: 'This row has not been read yet, so it cannot be changed.',
    hint: 'Read the row, then change it. Nothing was saved.',
  }),
  fromThrown: (error: unknown): DataPortError => ({
    code: 'unreachable',
    message: `The data could not be reached: ${messageOf(error)}`,
  }),
  // Null stands for a thrown error, which means that the store was never reached.
  retryable: (refusal: DataPortError | null) => refusal === null || MAY_PASS.includes(refusal.code),
}

const idOf = ({ _id }: DataPortRow) => _id

/** The rows of one source of a port, as the page's query cache keeps them. */
export function portRowSource(
  cache: QueryClient,
  context: PortContext,
  alias: string,
): RowSource<DataPortRow, ListOptions, DataPortError> {
  const { port, portKey, events } = context
  const sources = {
    queryKey: [...portKey, 'sources'],
    queryFn: async () => unwrapResult(await port.sources()),
    staleTime: Number.POSITIVE_INFINITY,
  }
  return {
    key: aliasKey(context, alias),
    refusals,
    requiresVersion: true,
    id: idOf,
    version: ({ _version }) => _version,
    list: (params, cursor) => port.list(alias, params, cursor ?? undefined),
    get: (id) => port.get(alias, id),
    create: (values) => port.create(alias, values),
    update: (id, patch, baseVersion) => port.update(alias, id, patch, baseVersion),
    archive: (id) => port.archive(alias, id),
    restore: (id) => port.restore(alias, id),
    subscribe(listener) {
      if (events) return events.on(rowsEventOf(alias), listener)
      warnNotLive()
      return () => {}
    },
    async trustsLiveRows() {
      try {
        const known = await cache.fetchQuery(sources)
        return known.find((source) => source.alias === alias)?.kind === 'table'
      } catch {
        // Lists are read again instead.
        return false
      }
    },
    isArchiveList: ({ archived }) => archived === true,
    isPlainList: ({ archived, where, sort, search }) =>
      archived !== true && !where?.length && !sort?.length && !search?.trim(),
    draft: (values, id) => ({ ...values, _id: id, _version: 0, _organization_id: '', _pending: true }),
    drawPatch: (row, patch) => ({ ...row, ...patch }),
  }
}
