import { isUuid } from '@quendal/kit/format/ids'

export { isUuid as isUuidShape }

export const YEAR_SECONDS = 31_536_000

/** The person is named too, so that nobody's choice is taken for that of the next person in the same profile. */
interface ActiveOrgSelection {
  readonly userId: string
  readonly organizationId: string
}

interface ParsedCookie {
  readonly name: string
  readonly value: string
}

interface CookieOptions {
  readonly name: string
  /** Absent for a cookie of one host only. */
  readonly domain?: string
}

type Maybe<T> = T | null | undefined

export function encodeActiveOrgSelection({ userId, organizationId }: ActiveOrgSelection): string {
  if (!isUuid(userId) || !isUuid(organizationId)) {
    throw new Error('encodeActiveOrgSelection: userId and organizationId must both be UUIDs.')
  }
  return `${userId}:${organizationId}`.toLowerCase()
}

function decodeActiveOrgSelection(value: Maybe<string>): ActiveOrgSelection | null {
  const [userId, organizationId, ...more] = value?.toLowerCase().split(':') ?? []
  return isUuid(userId) && isUuid(organizationId) && more.length === 0 ? { userId, organizationId } : null
}

/** Keeps duplicates and their order: a host-only and an apex-wide copy of one name can both be there. */
export function parseCookieHeader(header: Maybe<string>): readonly ParsedCookie[] {
  return (header ?? '').split(';').flatMap((piece) => {
    const [before = '', ...after] = piece.split('=')
    const name = before.trim()
    return name === '' ? [] : [{ name, value: unescaped(after.join('=').trim()) }]
  })
}

function unescaped(value: string): string {
  try {
    return decodeURIComponent(value)
  } catch {
    // A lone percent sign is an ordinary character in a cookie.
    return value
  }
}

/** The person's organization. A malformed copy, or somebody else's, never hides their own. */
function selectionFor(cookies: readonly ParsedCookie[], name: string, userId: Maybe<string>): string | null {
  const selections = cookies
    .filter((cookie) => cookie.name === name)
    .map(({ value }) => decodeActiveOrgSelection(value))
  return selections.find((selection) => selection && selection.userId === userId?.toLowerCase())?.organizationId ?? null
}

function apexCookieDomain(host: Maybe<string>, apexDomains: readonly string[]): string | undefined {
  const name = (host ?? '').replace(/:.*/s, '').toLowerCase()
  return apexDomains.map((apex) => `.${apex.toLowerCase()}`).find((domain) => `.${name}`.endsWith(domain))
}

export function attributes({ domain }: CookieOptions, maxAgeSeconds: number, secure: boolean): string {
  const all = ['Path=/', `Max-Age=${maxAgeSeconds}`, 'SameSite=Lax', domain && `Domain=${domain}`, secure && 'Secure']
  return all.filter(Boolean).join('; ')
}

/** As much of a page as is used here. The desktop process imports this file too, and has no DOM. */
interface PageDocument {
  cookie: string
  readonly location: { readonly hostname: string; readonly protocol: string }
}

function pageDocument(): PageDocument | undefined {
  const { document } = globalThis as { document?: PageDocument }
  return typeof document?.cookie === 'string' ? document : undefined
}

export const hasDocument = () => pageDocument() !== undefined

interface ActiveOrgCookieConfig {
  readonly cookieName?: string
  readonly maxAgeSeconds?: number
  /** Under each of these, all hosts share one cookie. */
  readonly apexDomains: readonly string[]
}

/** The cookie through which web site, chat and desktop share the organization that a person works in. */
export function createActiveOrgCookie(config: ActiveOrgCookieConfig) {
  const { cookieName: name = 'orvek-active-org', maxAgeSeconds = YEAR_SECONDS, apexDomains } = config

  function optionsForHost(host: Maybe<string>): CookieOptions {
    const domain = apexCookieDomain(host, apexDomains)
    return domain === undefined ? { name } : { name, domain }
  }

  /** Without a selection, the text that expires the cookie. */
  function serialize(host: Maybe<string>, selection: Maybe<ActiveOrgSelection>, secure = false): string {
    const value = selection ? encodeActiveOrgSelection(selection) : ''
    return `${name}=${value}; ${attributes(optionsForHost(host), selection ? maxAgeSeconds : 0, secure)}`
  }

  function readFromCookieHeader(header: Maybe<string>, userId: Maybe<string>): string | null {
    return selectionFor(parseCookieHeader(header), name, userId)
  }

  function write(selection: Maybe<ActiveOrgSelection>): void {
    const page = pageDocument()
    if (!page) return
    const { hostname, protocol } = page.location
    const secure = protocol === 'https:'
    const cookie = serialize(hostname, selection, secure)
    // A host-only copy would stand beside the apex-wide one, and could hide it.
    if (optionsForHost(hostname).domain) page.cookie = `${name}=; ${attributes({ name }, 0, secure)}`
    page.cookie = cookie
  }

  return {
    cookieName: name,
    optionsForHost,
    serialize,
    readFromCookieHeader,
    read: (userId: Maybe<string>) => readFromCookieHeader(pageDocument()?.cookie, userId),
    write,
    clear: () => write(null),
  }
}
