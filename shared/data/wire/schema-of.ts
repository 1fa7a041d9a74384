import type { Db } from '../connection/db'
import { DatabaseError } from '../connection/errors'
import type { WireAnswer } from '../rest/answer'
import type { BackendClient, RestRequest, SchemaClient } from '../rest/client'
import { takesHeaders, withEachRequest, withHeaders } from '../rest/requests'
import { createSessionRetry, isRefusedTokenError, retryingBuilder, type SessionRetry } from './session-retry'
import { withoutNul } from './without-nul'

const renewers = new WeakMap<BackendClient, SessionRetry>()

/** One for each client, so that all requests that a refused token has failed share one renewal. */
function renewerOf(client: BackendClient): SessionRetry {
  const renewer =
    renewers.get(client) ??
    createSessionRetry({
      client: () => client,
      retryOn: isRefusedTokenError,
      requireSession: false,
      log: (...line) => console.warn(...line),
    })
  renewers.set(client, renewer)
  return renewer
}

/**
 * Every request of a door is built here. It gets the connection's headers, loses NUL characters, and is repeated with a
 * new token when its own is refused.
 */
export function schemaOf(db: Db, name: string): SchemaClient {
  const schema = db.client.schema(name)
  function leaving(request: RestRequest): RestRequest {
    const carried = takesHeaders(request) ? withHeaders(request, db.headers) : request
    return db.role === 'service' ? carried : retryingBuilder(carried, renewerOf(db.client))
  }
  return {
    from: (table) => withEachRequest(schema.from(table), leaving, withoutNul),
    rpc: (fn, args, options) => leaving(schema.rpc(fn, withoutNul(args), options)),
  }
}

/** Returns the answer's data, or throws its error. Nothing checks that the data has the declared type. */
export function check<Data = unknown>(door: string, answer: WireAnswer): Data {
  if (answer.error) throw new DatabaseError(door, answer.error, answer.status)
  return answer.data as Data
}
