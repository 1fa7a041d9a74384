/*
 * Reads the organization a link asks for, from an address, a query or a bare value, and sorts it
 * into an id, a slug or unreadable text.
 */
import { isRfcUuid } from '@quendal/kit/format'

/** What a link asks for. */
export type OrganizationParam =
  | { readonly kind: 'absent' }
  | { readonly kind: 'named'; readonly organizationId: string }
  | { readonly kind: 'addressed'; readonly slug: string }
  | { readonly kind: 'malformed'; readonly raw: string }

/** An address or its query as text, a parsed query, or nothing. */
export type OrganizationLink = string | Pick<URLSearchParams, 'get'> | null | undefined

const ORGANIZATION_KEY = 'org'
const SLUG = /^[a-z0-9][a-z0-9-]{0,99}$/i

export function parseOrganizationParam(value: string): OrganizationParam {
  const raw = value.trim()
  // Tested first because a UUID also fits the slug pattern.
  if (isRfcUuid(raw)) return { kind: 'named', organizationId: raw }
  return SLUG.test(raw) ? { kind: 'addressed', slug: raw.toLowerCase() } : { kind: 'malformed', raw }
}

function queryOf(text: string): URLSearchParams {
  // Without a "?" the index is -1 and the whole text is the query. Cutting at "?" before "#" keeps
  // a query inside a hash route.
  const [query] = text.slice(text.indexOf('?') + 1).split('#')
  return new URLSearchParams(query)
}

export function organizationParamOf(link: OrganizationLink): OrganizationParam {
  const value = (typeof link === 'string' ? queryOf(link) : link)?.get(ORGANIZATION_KEY)
  return typeof value === 'string' ? parseOrganizationParam(value) : { kind: 'absent' }
}
