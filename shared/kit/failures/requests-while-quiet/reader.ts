import { UUID_IN_TEXT } from '../../formats/format/ids'
import { headerValue } from './request'

const TABLE_OR_FUNCTION = /^\/rest\/v1\/(rpc\/)?([^/]+)/
/** A first segment of letters alone is a kind of access, such as "public" or "sign", when another follows. */
const BUCKET = /^\/storage\/v1\/object\/(?:[a-z]+\/)?([^/]+)/
const AUTH_SERVICE = '/auth/v1/'
const ANY_ID = new RegExp(UUID_IN_TEXT, 'gi')

/** The name of the reader that a request belongs to. Only the path counts, never the query. */
export function quietReaderOf(target: string, init?: unknown): string {
  const path = URL.parse(target)?.pathname
  if (path === undefined) return 'unknown'
  const [, isFunction, name] = TABLE_OR_FUNCTION.exec(path) ?? []
  if (name) {
    const schema = headerValue(null, init, 'accept-profile') || headerValue(null, init, 'content-profile') || 'public'
    return `${isFunction ? 'rpc' : 'db'}:${schema}.${name}`
  }
  const bucket = BUCKET.exec(path)?.[1]
  if (bucket) return `storage:${bucket}`
  if (path.startsWith(AUTH_SERVICE)) return `auth:${path.slice(AUTH_SERVICE.length)}`
  return `server:${path.replace(ANY_ID, '<id>')}`
}
