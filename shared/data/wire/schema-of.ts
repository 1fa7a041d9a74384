import type { Db } from '../connection/db'
import { DatabaseError } from '../connection/errors'
import type { WireAnswer } from '../rest/answer'
import type { BackendClient, RestRequest, SchemaClient } from '../rest/client'
import { carriesHeaders, carrying, withEachRequest } from '../rest/requests'
import { createSessionRetry, isExpiredTokenError, retryingBuilder, type SessionRetry } from './session-retry'
import { withoutNul } from './without-nul'

const renewers = new WeakMap<BackendClient, SessionRetry>()

/** One for each client, whatever connections stand on it: all its refusals of one expiry share one renewal. */
function renewerOf(client: BackendClient): SessionRetry {
  const renewer =
    renewers.get(client) ??
    createSessionRetry({
      client: () => client,
      retryOn: isExpiredTokenError,
      requireSession: false,
      log: (...line) => console.warn(...line),
    })
  renewers.set(client, renewer)
  return renewer
}

/** The one way from a door to the wire. What leaves here has the connection's headers, no NUL, and renews its token. */
export function schemaOf(db: Db, name: string): SchemaClient {
  const schema = db.client.schema(name)
  function leaving(request: RestRequest): RestRequest {
    const carried = carriesHeaders(request) ? carrying(request, db.headers) : request
    return db.role === 'service' ? carried : retryingBuilder(carried, renewerOf(db.client))
  }
  return {
    from: (table) => withEachRequest(schema.from(table), leaving, withoutNul),
    rpc: (fn, args, options) => leaving(schema.rpc(fn, withoutNul(args), options)),
  }
}

/** The answer's data, or its error thrown. The declaration vouches for the type; the wire does not check it. */
export function check<Data = unknown>(door: string, answer: WireAnswer): Data {
  if (answer.error) throw new DatabaseError(door, answer.error, answer.status)
  return answer.data as Data
}
