import { readAccessToken } from '@quendal/auth/custody/credentials'
import { dbOverHost, type HostClient, plainCall } from '@quendal/data/connection/host-clients'
import type { FunctionArguments, RestRequest, SchemaClient } from '@quendal/data/rest/client'
import { OP_ID_HEADER } from '@quendal/data/rest/headers'
import { withHeadersIfAble } from '@quendal/data/rest/requests'
import { storeErrorOfThrown } from '@quendal/data/results/map-error'
import type { StoreError } from '@quendal/data/types'
import { schemaOf } from '@quendal/data/wire/schema-of'

export const STORE_SCHEMA = 'custom'

export type DoorArguments = FunctionArguments

export interface StoreResponse {
  readonly data: unknown
  readonly error?: StoreError | null
  /** The response's HTTP status; 0 when none came. */
  readonly status?: number
}

/** A host may record failed requests. The three flags name outcomes that it must not take for failures. */
export interface SourceOptions {
  readonly schema?: string
  readonly allowAbsentDoor?: boolean
  readonly allowRefusal?: boolean
  readonly allowMissing?: boolean
  /** A write's own id, which comes back in the notice of its change. */
  readonly opId?: string
}

/** What the records client calls the store's doors through. */
export interface RecordsDataSource {
  /** Whether each `rpc` costs a request, so that page bundles save some. Only data sources have this member. */
  readonly opensInOneCall: boolean
  rpc(door: string, args?: DoorArguments, options?: SourceOptions): PromiseLike<StoreResponse>
  schema(name: string): SchemaClient
  /** The listener is told when a session begins or is renewed. Returns the function that removes it. */
  onSession?(listener: () => void): () => void
  /** Reads the session, by which the page notices that somebody else is signed in now. Never rejects. */
  readSession?(): Promise<unknown>
}

/** A session that cannot be read is taken for unchanged: the request that comes of it will tell. */
export const sessionReaderOf = (client: HostClient) => () => readAccessToken(client).catch(() => null)

/** The request goes the way of all doors, which renews an expired token and takes out NUL characters. */
export function storeRequest(
  client: HostClient,
  door: string,
  args: DoorArguments,
  { schema, opId }: { readonly schema: string; readonly opId?: string },
): RestRequest {
  const request = plainCall(schemaOf(dbOverHost(client), schema), door, args)
  return withHeadersIfAble(door, request, { headers: opId ? { [OP_ID_HEADER]: opId } : {} })
}

/** The response to one request. A thrown error becomes a response with that error. */
export async function responseOf(ask: () => PromiseLike<StoreResponse>): Promise<StoreResponse> {
  try {
    return await ask()
  } catch (thrown) {
    return { data: null, error: storeErrorOfThrown(thrown) }
  }
}

const unbound = (door: string): StoreError => ({
  code: 'data_source_unbound',
  message: `The records client was given something that is not the backend's client: it has no schema operation, so the door ${door} cannot be called in the schema it lives in.`,
  hint: "Pass the backend's client to backendDataSource.",
})

const schemaUnsaid = (door: string): StoreError => ({
  code: 'schema_unsaid',
  message: `The door ${door} was called without saying which schema it lives in. Every door of this store is custom.<door> and every trust door is iam.<door>; an unqualified call reaches PostgREST's default profile (public) and is refused there.`,
  hint: 'This is a bug in the caller, not in your data: /core says the schema on every call.',
})

const isDataSource = (given: HostClient | RecordsDataSource): given is RecordsDataSource =>
  typeof (given as Partial<RecordsDataSource> | null)?.opensInOneCall === 'boolean'

/** Makes a data source over the backend's client. One that is given is returned as it is. */
export function backendDataSource(client: HostClient | RecordsDataSource): RecordsDataSource {
  if (isDataSource(client)) return client
  return {
    opensInOneCall: true,
    readSession: sessionReaderOf(client),
    schema: (name) => dbOverHost(client).client.schema(name),
    async rpc(door, args = {}, { schema, opId } = {}) {
      if (typeof client?.schema !== 'function') return { data: null, error: unbound(door) }
      if (!schema) return { data: null, error: schemaUnsaid(door) }
      const { data, error, status } = await responseOf(() => storeRequest(client, door, args, { schema, opId }))
      return { data, error, status }
    },
  }
}
