import { isInside, type Place, parseAddress, upToQuery } from '../places'
import { CARRY_HOP } from '../published-apps'
import { isSignOutHop } from '../sign-in'

/** A frame gets these from its own page, never from a server. */
const PAGE_MADE = ['about:', 'data:', 'blob:']
const SAFE_EXTERNAL = ['https:', 'http:', 'mailto:']

/** Each is asked at every check, so that the rules follow the app's latest answer. */
export interface FrameRules {
  /** Where the page may go. */
  readonly places: () => readonly Place[]
  /** What frames may load on any origin; nothing when the app's answer has no such list. */
  readonly frames?: () => readonly Place[] | null | undefined
  /** Further origins that share the app's session. */
  readonly ownOrigins?: () => readonly string[]
}

/**
 * Whether a session begins or ends at this address. No press in a frame of another site means that: the person would be signed
 * out, or go on writing in somebody else's name. `from` is the address that has led on to this one.
 */
export function changesSession(address: string, from = ''): boolean {
  // Servers read "%63arry" as "carry".
  const plain = address.replace(/%[2-7][\da-f]/gi, decodeURIComponent)
  if (!parseAddress(plain)?.pathname.startsWith(`${CARRY_HOP}/`)) return false
  // There a company's site only asks whether the person is signed in still, as it does of whoever returns from a payment.
  return parseAddress(from)?.pathname !== CARRY_HOP || isSignOutHop(plain)
}

export function isSafeExternal(address: string): boolean {
  return SAFE_EXTERNAL.includes(parseAddress(address)?.protocol ?? '')
}

export function isInsideLocalRoot(address: string, localRoot: string): boolean {
  return address.startsWith(localRoot) && !upToQuery(address.slice(localRoot.length)).includes('..')
}

/** A page drawn from local files writes its links as `/portal/x`, which resolve to the root of the disk. */
export function inAppPath(address: string, localRoot: string): string | null {
  const url = parseAddress(address)
  if (url?.protocol !== 'file:' || url.host !== '' || address.startsWith(localRoot)) return null
  if (upToQuery(address).split('/').includes('..')) return null
  return url.pathname + url.search + url.hash
}

export function frameAllowed(address: string, rules: FrameRules): boolean {
  const url = parseAddress(address)
  if (!url) return false
  if (PAGE_MADE.includes(url.protocol)) return true
  const places = rules.places()
  const frames = rules.frames?.()
  if (isInside(address, [...places, ...(frames ?? [])])) return true
  // On the app's own origins the same session would reach pages that the app leaves out.
  const ownOrigins = [...places.map(({ origin }) => origin), ...(rules.ownOrigins?.() ?? [])]
  return !frames && !ownOrigins.includes(url.origin)
}
