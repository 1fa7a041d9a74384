import { isRecord } from '@quendal/kit/unknown-value'

const isOfRouter = (state: unknown) => isRecord(state) && ('__NA' in state || '_N' in state)

/** Shows an address of this page in place of the one now, without a new entry in the history. */
export function addressWithoutNavigating(address: string, { discardState = false } = {}): void {
  if (typeof window === 'undefined') return
  const { origin, pathname, search, hash } = new URL(address, location.href)
  if (origin !== location.origin) {
    throw new Error(
      `addressWithoutNavigating: ${origin} is another origin; history writes are same-origin only. Navigate instead.`,
    )
  }
  const next = pathname + search + hash
  if (next === location.pathname + location.search + location.hash) return
  const isSamePage = pathname === location.pathname && search === location.search
  // A router that finds its record gone would load the page again when somebody goes back.
  const keepsState = isSamePage && !discardState && isOfRouter(history.state)
  history.replaceState(keepsState ? history.state : null, '', next)
}
