// Turns what a framed page wants opened into an address of the platform or of the company's site.
import { isSafeAddress } from '@quendal/code-runtime/stored-page/safe-address'
import { fieldLabel, isUuid } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { entityRefFromHref, RECORD_ROUTES } from '@quendal/records/entity-refs'
import { PAGE_KEYS_BY_PATH } from '../../../site-model/page-keys'
import { cleanSitePath } from '../../../site-model/site-path'
import {
  noSuchTableId,
  parseRecordsPath,
  readRecordsLinkOptions,
  recordsAddressProblem,
  recordsLinkHref,
} from './records-link'

export interface PlaceLink {
  /** A path, perhaps with a query. */
  readonly href: string
  readonly label: string
  readonly surfaceName: string
  /** Of a link to a table. Whether the person may open it is not known yet. */
  readonly tableId?: string
  /** A page of the company's site, not of the platform. */
  readonly companySite?: true
}

export type PlaceAnswer = PlaceLink | { readonly error: string }

const TABLE = 'table'
const PLATFORM = 'http://own.invalid'

const recordPlace = (token: string, href: string): PlaceLink => ({
  href,
  label: fieldLabel(token),
  surfaceName: `records/${token}`,
})

const sitePlace = (href: string, path: string, pageKey: string): PlaceLink => ({
  href,
  label: fieldLabel(pageKey),
  surfaceName: `company-site${path}`,
  companySite: true,
})

function linkOfAddress(address: string): PlaceAnswer {
  const url = URL.parse(address, PLATFORM)
  if (!isSafeAddress(address) || url?.origin !== PLATFORM) {
    return { error: 'This link has no clear address, so it was not opened.' }
  }
  const href = url.pathname + url.search
  const record = entityRefFromHref(href, () => false)
  if (record && record.token !== TABLE) return recordPlace(record.token, record.href)
  const table = parseRecordsPath(url.pathname)
  if (table) {
    const error = recordsAddressProblem(table, url.searchParams)
    return error ? { error } : { ...recordPlace(TABLE, href), tableId: table.tableId }
  }
  const path = cleanSitePath(href)
  const pageKey = ownValue(PAGE_KEYS_BY_PATH, path)
  if (path !== null && pageKey) return sitePlace(href, path, pageKey)
  return { error: `"${address}" is not a page of the app or of a company site, so it was not opened.` }
}

/** The link to a table's rows, whoever names the table. */
export function tableLink(
  tableId: unknown,
  options: Readonly<Record<string, unknown>>,
  skipped?: readonly string[],
): PlaceAnswer {
  if (typeof tableId !== 'string' || !tableId) return { error: `A link to ${fieldLabel(TABLE)} needs tableId.` }
  if (!isUuid(tableId)) return { error: noSuchTableId(tableId) }
  const link = readRecordsLinkOptions(tableId, options, skipped)
  if ('error' in link) return link
  return { ...recordPlace(TABLE, recordsLinkHref(link)), ...(link.label && { label: link.label }), tableId }
}

function linkOfName(name: string, options: Readonly<Record<string, unknown>>): PlaceAnswer {
  if (name === TABLE) return tableLink(options.tableId, options, ['tableId'])
  const template = RECORD_ROUTES.get(name)
  if (!template) {
    const [path] = Object.entries(PAGE_KEYS_BY_PATH).find(([, pageKey]) => pageKey === name) ?? []
    return path
      ? sitePlace(path, path, name)
      : { error: `"${name}" is not a place in the app with an address, so it was not opened.` }
  }
  const { id } = options
  if ((typeof id !== 'string' || !id) && typeof id !== 'number') {
    return { error: `A link to ${fieldLabel(name)} needs id.` }
  }
  // As a function, since an id could hold a "$".
  return recordPlace(
    name,
    template.replace('{id}', () => encodeURIComponent(id)),
  )
}

/** A place is an address within the platform, the type of a record with its id, or a page of a company's site. */
export function resolvePlaceLink(place: unknown, options?: unknown): PlaceAnswer {
  if (typeof place !== 'string' || !place.trim()) return { error: 'This link names no place in the app.' }
  const named = place.trim()
  return named.startsWith('/') ? linkOfAddress(named) : linkOfName(named, isPlainRecord(options) ? options : {})
}
