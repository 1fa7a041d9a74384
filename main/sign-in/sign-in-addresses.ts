import { parseAddress } from '../places'

export const SIGN_IN_PATHS = ['/sign-in', '/auth/login', '/login', '/continue-to-space'] as const

/** True in a company's page that shows its sign-in panel inside itself. */
export const SIGN_IN_PANEL_SCRIPT = "document.querySelector('[data-org-space-sign-in]') !== null"

export const PLATFORM_SIGN_OUT = '/api/org-space/carry/sign-out'
export const COMPANY_SIGN_OUT = '/api/org-space/carry/out'

/** The code of a link `<scheme>://signed-in?code=…`; null for any other text. */
export function signedInCode(link: string, scheme: string): string | null {
  const url = parseAddress(link)
  if (url?.protocol !== `${scheme.toLowerCase()}:` || url.host !== 'signed-in') return null
  const code = url.searchParams.get('code')
  return code !== null && /^[\w-]{8,200}$/.test(code) ? code : null
}

/**
 * Whether this is a sign-in page. The application opens it in the browser, since a provider's button fails inside a
 * window.
 */
export function isSignInScreen(address: string, web: string, companyHost?: string | null): boolean {
  const url = parseAddress(address)
  if (!url || !(url.origin === web || isOnHost(url, companyHost))) return false
  return SIGN_IN_PATHS.some((path) => url.pathname === path || url.pathname.startsWith(`${path}/`))
}

/** Whether a sign-out begins at this address. The same path on any other site means nothing. */
export function startsSignOut(address: string, web: string, companyHost?: string | null): boolean {
  const url = parseAddress(address)
  if (url?.protocol !== 'https:') return false
  if (url.pathname === PLATFORM_SIGN_OUT) return url.origin === parseAddress(web)?.origin
  return url.pathname === COMPANY_SIGN_OUT && isOnHost(url, companyHost)
}

/** Whether this is a further step of a sign-out. It counts on any host, so ask only once a sign-out has begun. */
export function isSignOutHop(address: string): boolean {
  const path = parseAddress(address)?.pathname
  return path === PLATFORM_SIGN_OUT || path === COMPANY_SIGN_OUT
}

/** A `file:` address has the empty host, which must not pass for a company that is not known. */
const isOnHost = (url: URL, host?: string | null) => Boolean(host) && url.host === host
