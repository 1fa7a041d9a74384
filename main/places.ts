/** One place of an app: where its window may go. */
export interface Place {
  /** An https origin, compared exactly. */
  readonly origin: string
  /** "" is the whole origin, "/" the home page alone; any other covers itself and what lies beneath it. */
  readonly prefix: string
}

export function parseAddress(text: string, base?: string): URL | null {
  return URL.parse(text, base)
}

export function isHttpsAddress(text: string): boolean {
  return parseAddress(text)?.protocol === 'https:'
}

/** The address without its query and fragment, where a sign-in code may stand. */
export function upToQuery(address: string): string {
  return address.replace(/[?#].*/s, '')
}

function toPlace(address: string): Place | null {
  const url = parseAddress(address)
  return url?.protocol === 'https:' ? { origin: url.origin, prefix: url.pathname } : null
}

/** A place as the platform sends it. Each value is judged before they are joined: "@host" would move the address. */
export function placeFrom(origin: unknown, prefix: unknown): Place | null {
  if (typeof origin !== 'string' || typeof prefix !== 'string') return null
  if (parseAddress(origin)?.origin !== origin) return null
  if (prefix !== '' && !prefix.startsWith('/')) return null
  const place = toPlace(origin + prefix)
  return place?.origin === origin ? place : null
}

export function isInside(address: string, places: readonly Place[]): boolean {
  const url = parseAddress(address)
  if (!url || url.username || url.password) return false
  return places.some(({ origin, prefix }) => origin === url.origin && covers(prefix, url.pathname))
}

function covers(prefix: string, path: string): boolean {
  if (prefix === '/') return path === '/'
  return path === prefix || path.startsWith(prefix.endsWith('/') ? prefix : `${prefix}/`)
}
