import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isOwnHost } from '@quendal/kit/outbound'
import { settings } from '@quendal/settings'

/** A page of a company's site, or of the web site where sites are made. */
export interface OwnSiteLink {
  readonly kind: 'company-page' | 'hub' | 'hub-row' | 'review'
  readonly href: string
  readonly label: string
  readonly siteHost?: string
  readonly siteSlug?: string
}

/** Under the domain of the companies' sites, but no company's. */
const RESERVED_SLUGS = new Set(['www', 'app', 'api', 'admin', 'manage'])
const SERVICE_HOSTS = new Set(
  [settings.web, settings.chat, settings.database, settings.releaseSite, settings.files, settings.publicFiles].map(
    (origin) => new URL(origin).hostname,
  ),
)
const HOST_LABEL = /^[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?$/
const ABSOLUTE = /^(?:[a-z][a-z\d+.-]*:|\/\/)/i

const CAPITALS = new Map([
  ...['kpi', 'faq', 'crm', 'hr', 'ai', 'seo', 'api'].map((word) => [word, word.toUpperCase()] as const),
  ['kpis', 'KPIs'],
  ['faqs', 'FAQs'],
])
const SMALL_WORDS = new Set(['and', 'or', 'of', 'the', 'a', 'an', 'to', 'in', 'for', 'on'])

const ROW_KINDS = new Map([
  ['anon_form', 'Form'],
  ['form', 'Form'],
  ['applet', 'Applet'],
  ['dashboard', 'Dashboard'],
  ['custom_table', 'Table'],
  ['table', 'Table'],
  ['note', 'Note'],
])

function titleCaseSlug(slug: string): string {
  const text = nullIfThrown(() => decodeURIComponent(slug)) ?? slug
  return text
    .toLowerCase()
    .split(/[-_\s]+/)
    .filter(Boolean)
    .map((word, index) => {
      if (index > 0 && SMALL_WORDS.has(word)) return word
      return CAPITALS.get(word) ?? word.charAt(0).toUpperCase() + word.slice(1)
    })
    .join(' ')
}

function pathLabel(path: string): string {
  const segments = path.split('/').filter(Boolean)
  const isSystemPage = segments[0] === ':site' || segments[0] === ':system'
  return (isSystemPage ? segments.slice(-1) : segments).map(titleCaseSlug).join(' ') || 'Home'
}

function hubRowLabel(row: string): string {
  if (row.startsWith('path:')) return pathLabel(row.slice('path:'.length))
  const kind = row.split(':').find((part) => ROW_KINDS.has(part)) ?? ''
  return ROW_KINDS.get(kind) ?? 'Page'
}

function companyPage(href: string, { hostname, pathname }: URL): OwnSiteLink | undefined {
  const siteHost = hostname.toLowerCase().replace(/\.$/, '')
  const sites = `.${settings.apexDomain}`
  if (!siteHost.endsWith(sites) || SERVICE_HOSTS.has(siteHost)) return undefined
  const siteSlug = siteHost.slice(0, -sites.length)
  if (!HOST_LABEL.test(siteSlug) || RESERVED_SLUGS.has(siteSlug)) return undefined
  const page = pathname.split('/').findLast(Boolean)
  return { kind: 'company-page', href, label: page ? titleCaseSlug(page) : 'Home', siteHost, siteSlug }
}

/** The page of our own that an address opens; nothing for any other address. */
export function ownSiteLink(href: string): OwnSiteLink | undefined {
  const url = href === '' ? null : URL.parse(href, settings.web)
  if (!url || !/^https?:$/.test(url.protocol)) return undefined
  const page = companyPage(href, url)
  if (page) return page
  if (ABSOLUTE.test(href) && !isOwnHost(url.hostname)) return undefined

  const path = url.pathname.replace(/\/+$/, '')
  if (path === '/hub/start') {
    const isReview = url.searchParams.get('step') === 'review'
    return isReview ? { kind: 'review', href, label: 'Review and publish' } : undefined
  }
  if (path !== '/hub') return undefined
  const row = url.searchParams.get('row')
  return row ? { kind: 'hub-row', href, label: hubRowLabel(row) } : { kind: 'hub', href, label: 'Hub' }
}
