import { settings } from '@quendal/settings'
import { addressPart } from './texts'

/** The platform's web site. */
export const SITE_ORIGIN = settings.web
/** The label of the way back to the platform's own home. */
export const HOME_LABEL = 'Quendal home'
/** The key by which an address of the platform's web site names an organization. */
export const ORG_FILTER_KEY = 'org_filter'

export const ACCOUNT_PATH = '/account'
export const DESK_PATH = '/desk'
export const STATUS_PATH = '/status'
/** Where a site signs people in unless it says otherwise. */
export const LOGIN_PATH = '/auth/login'

const ONE_SLASH = /^\/(?!\/)/
const UNSAFE_CHARACTER = /[\\\p{Cc}]/u
/** Browsers read an escaped dot in such a segment as a dot. */
const PARENT_SEGMENT = /\/(?:\.|%2e){2}(?:\/|$)/i

/**
 * The path of a page of the site, without query, fragment and last slash; null for anything that could lead elsewhere.
 */
export function cleanSitePath(value: unknown): string | null {
  if (typeof value !== 'string') return null
  const [path = ''] = value.split(/[?#]/, 1)
  if (!ONE_SLASH.test(path) || UNSAFE_CHARACTER.test(path) || PARENT_SEGMENT.test(path)) return null
  let end = path.length
  while (end > 1 && path[end - 1] === '/') end--
  return path.slice(0, end)
}

/** The address of a page of the site. The base stands before all its paths, and may be empty. */
export const siteAddress = (base: string, path: string): string => base + path

/** The sign-in address that leads back to the page that was asked for. */
export function signInAddressFor(askedPath: string): string {
  if (askedPath === '/' || askedPath.startsWith('/auth/')) return LOGIN_PATH
  return `${LOGIN_PATH}?to=${addressPart(askedPath.slice(1))}`
}
