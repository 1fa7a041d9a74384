import type { HostLabel } from './hosts'

/** Whether a token decides at this address, and never a cookie. The chat's own page goes by its cookie. */
export const takesTokens = ({ url }: Request, host: HostLabel) =>
  host === 'database' || (host === 'chat' && new URL(url).pathname !== '/')

/** Any page may ask here, as on the hosted platform. */
export function openToPages(request: Request, response: Response): Response {
  const headers = {
    'access-control-allow-origin': request.headers.get('origin') ?? '*',
    'access-control-allow-credentials': 'true',
    'access-control-allow-methods': 'GET, HEAD, POST, PATCH, PUT, DELETE',
    'access-control-allow-headers': request.headers.get('access-control-request-headers') ?? '',
    'access-control-expose-headers':
      'Content-Range, Retry-After, X-Conversation-ID, X-Orvek-Drain, X-Request-ID, X-Supabase-Api-Version',
    'access-control-max-age': '3600',
    vary: 'Origin',
  }
  for (const [name, value] of Object.entries(headers)) response.headers.set(name, value)
  return response
}
