export interface ParsedUrl {
  /** Null when the text is no web address. */
  readonly href: string | null
  /** The host without "www.", with its port. */
  readonly domain: string
  readonly display: string
}

const HAS_SCHEME = /^https?:\/\//i
const BARE_ADDRESS = /^[\w-]+(?:\.[\w-]+)+(?:[/?#]|$)/

/** A pattern that ends in `$` would begin anew at each of a million slashes. */
function withoutTrailingSlashes(path: string): string {
  let end = path.length
  while (path[end - 1] === '/') end--
  return path.slice(0, end)
}

export const hasWebScheme = (text: string): boolean => HAS_SCHEME.test(text)

/** What there is to show of a web address, also of one without its "https://". */
export function parseUrl(text: string): ParsedUrl {
  const trimmed = text.trim()
  const isBare = !hasWebScheme(trimmed) && BARE_ADDRESS.test(trimmed)
  const url = isBare || hasWebScheme(trimmed) ? URL.parse(isBare ? `https://${trimmed}` : trimmed) : null
  if (!url) return { href: null, domain: trimmed, display: trimmed }
  const domain = url.host.replace(/^www\./i, '').toLowerCase()
  return { href: url.href, domain, display: domain + withoutTrailingSlashes(url.pathname) }
}

const query = (text: string): string => encodeURIComponent(text.toWellFormed())

export const mapsHref = (text: string): string => `https://www.google.com/maps/search/?api=1&query=${query(text)}`

export const webSearchHref = (text: string): string => `https://www.google.com/search?q=${query(text)}`

/** The lines of a postal address in one. */
export function addressText(lines: string | readonly (string | null | undefined)[]): string {
  return addressLines(lines).join(', ')
}

export function addressLines(lines: string | readonly (string | null | undefined)[]): string[] {
  const given = typeof lines === 'string' ? lines.split(/[\r\n]+/) : lines
  return given.map((line) => line?.trim() ?? '').filter(Boolean)
}
