import type { RequestMatch, SeenRequest } from './contract'

export function matches({ host, path, method }: RequestMatch, request: SeenRequest): boolean {
  return (
    (host === undefined || host === request.host) &&
    (method === undefined ? request.method !== 'OPTIONS' : method.toUpperCase() === request.method) &&
    (path === undefined || `${request.path}/`.startsWith(path.endsWith('/') ? path : `${path}/`))
  )
}
