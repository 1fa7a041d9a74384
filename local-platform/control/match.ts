/*
 * Tells whether a request fits a match: every field given must agree, and an empty match takes all
 * but `OPTIONS`.
 */
import type { RequestMatch, SeenRequest } from './contract'

/**
 * Both paths are compared with a closing slash, which keeps to whole segments: `/rest/v1/proj/`
 * doesn't begin `/rest/v1/projects/`, but `/rest/` does.
 */
export function matches({ host, path, query, method }: RequestMatch, request: SeenRequest): boolean {
  return (
    (host === undefined || host === request.host) &&
    (method === undefined ? request.method !== 'OPTIONS' : method.toUpperCase() === request.method) &&
    (query === undefined || request.query.includes(query)) &&
    (path === undefined || `${request.path}/`.startsWith(path.endsWith('/') ? path : `${path}/`))
  )
}
