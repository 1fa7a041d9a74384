// Connections over whatever a component is given: a host's client of some kind, or a data source.
import { globalSlot } from '@quendal/kit/global-slot'
import type { BackendClient, FunctionArguments, RestRequest, SchemaClient } from '../rest/client'
import { createDb, type Db } from './db'
import { DoorRefusedError } from './errors'
import { hostOrganizationAtSaveFor, hostOrganizationFor } from './host-binding'
import { safeAuth } from './read-auth'

export type HostClient = Partial<BackendClient & SchemaClient>

const hasSchema = (client: HostClient): client is BackendClient => typeof client.schema === 'function'

/** A client that knows no schemas reads `public` tables, and calls functions wherever its default schema is. */
function schemaShapedClient(client: HostClient, label = 'The host client'): BackendClient {
  if (hasSchema(client)) return client
  const bare: Partial<SchemaClient> = client
  const auth = safeAuth(client)
  return {
    ...(auth && { auth }),
    schema: (schema) => ({
      from(table) {
        const door = `from ${schema}.${table}`
        if (schema !== 'public') {
          throw new DoorRefusedError(door, `${label} has no schema(), so it reads public tables only`)
        }
        if (typeof bare.from !== 'function') throw new DoorRefusedError(door, `${label} has no from()`)
        return bare.from(table)
      },
      rpc(name, args, options) {
        if (typeof bare.rpc !== 'function') throw new DoorRefusedError(`rpc ${schema}.${name}`, `${label} has no rpc()`)
        return options ? bare.rpc(name, args, options) : bare.rpc(name, args)
      },
    }),
  }
}

/** The one connection of a client, in the page's active organization when it is the page's client. */
export function dbOverHost(client: HostClient): Db {
  const made = globalSlot('quendal.data.doors-over-host', () => new WeakMap<HostClient, Db>())
  const db =
    made.get(client) ??
    createDb({
      client: schemaShapedClient(client),
      // The host bound the client itself, not its adapter.
      organization: () => hostOrganizationFor(client),
      whenOrganization: () => hostOrganizationAtSaveFor(client),
    })
  made.set(client, db)
  return db
}

export interface FunctionSource {
  rpc(
    name: string,
    args: FunctionArguments,
    options: { readonly schema: string },
  ): PromiseLike<{ readonly data: unknown; readonly error?: unknown }>
}

function functionsOnlyClient(source: FunctionSource, label = 'This data source'): BackendClient {
  return {
    schema: (schema) => ({
      from() {
        const reason = `${label} reads through functions only; ${schema} tables are not opened here`
        throw new DoorRefusedError(`from ${schema}`, reason)
      },
      // It may be a bare promise. The `call` door checks what a request can do before it relies on more.
      rpc: (name, args = {}) => source.rpc(name, args, { schema }) as RestRequest,
    }),
  }
}

const overSource = new WeakMap<FunctionSource, Db>()

export function dbOverSource(source: FunctionSource): Db {
  const db = overSource.get(source) ?? createDb({ client: functionsOnlyClient(source) })
  overSource.set(source, db)
  return db
}

/** A function call with exactly these arguments and none of the doors' rules, for the records data sources. */
export const plainCall = (schema: SchemaClient, ...call: Parameters<SchemaClient['rpc']>): RestRequest =>
  schema.rpc(...call)
