/** Any page may ask the database host, as on the hosted platform: the token decides there, never a cookie. */
export function openToPages(request: Request, response: Response): Response {
  const headers = {
    'access-control-allow-origin': request.headers.get('origin') ?? '*',
    'access-control-allow-credentials': 'true',
    'access-control-allow-methods': 'GET, HEAD, POST, PATCH, PUT, DELETE',
    'access-control-allow-headers': request.headers.get('access-control-request-headers') ?? '',
    'access-control-expose-headers': 'Content-Range, Retry-After, X-Orvek-Drain, X-Supabase-Api-Version',
    'access-control-max-age': '3600',
    vary: 'Origin',
  }
  for (const [name, value] of Object.entries(headers)) response.headers.set(name, value)
  return response
}
