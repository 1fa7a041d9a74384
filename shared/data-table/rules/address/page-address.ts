// The one writer of all that tables keep in the page's address.
import { globalSlot } from '@quendal/kit/global-slot'

/** On the window, after each write. Back and Forward send the browser's own "popstate". */
export const ADDRESS_CHANGE_EVENT = 'orvek:address-change'

export type HistoryMode = 'push' | 'replace'

/** How the page itself goes to an address, where it keeps a record of its own history. */
type AddressNavigator = Readonly<Record<HistoryMode, (address: string) => unknown>>

/** By full key. An empty text or none removes the key. */
export type AddressUpdates = Readonly<Record<string, string | null | undefined>>

interface AddressWriteOptions {
  readonly pathname?: string
  /** Puts the updated keys last, in the order in which they are given. Otherwise each stays where it stands. */
  readonly inOrder?: boolean
}

/** An address that the page already shows, while the browser's still lags behind. */
interface AddressAhead {
  readonly address: string
  /** What the browser's address was. When that has changed, somebody went elsewhere, and this no longer counts. */
  readonly from: string
  /** How it is still to be written; nothing where the page's own navigator is on the way. */
  readonly owed: HistoryMode | undefined
}

interface PageAddress {
  navigator: AddressNavigator | undefined
  ahead: AddressAhead | undefined
  /** The change that may cost one history entry, while it runs. */
  step: { hasPushed: boolean } | undefined
  /** When the last addresses were written. */
  writes: number[]
  retry: ReturnType<typeof setTimeout> | undefined
}

const page = () =>
  globalSlot<PageAddress>('quendal.data-table.page-address', () => ({
    navigator: undefined,
    ahead: undefined,
    step: undefined,
    writes: [],
    retry: undefined,
  }))

/**
 * WebKit refuses every further write after 100 of them within ten seconds, those of the page's own links included. A
 * held key writes 30 a second, so tables leave some for others.
 */
const SPAN_MS = 10_000
const MOST_WRITES = 80
const RETRY_MS = 500

const inBrowser = () => location.pathname + location.search + location.hash

/** Path, query and fragment of the page, with what is still to be written. */
export function pageAddress(): string {
  if (typeof location === 'undefined') return ''
  const state = page()
  const shown = inBrowser()
  if (state.ahead?.from !== shown) state.ahead = undefined
  return state.ahead?.address ?? shown
}

function splitAddress(address: string) {
  const [beforeHash = '', hash] = splitAt(address, '#')
  const [path = '', query = ''] = splitAt(beforeHash, '?')
  return { path, query, hash: hash === undefined ? '' : `#${hash}` }
}

function splitAt(text: string, mark: string): [string, string?] {
  const at = text.indexOf(mark)
  return at === -1 ? [text] : [text.slice(0, at), text.slice(at + 1)]
}

/** The page's parameters as one text, which changes when they do. */
export const pageQuery = (): string => splitAddress(pageAddress()).query

export const pageParams = (): URLSearchParams => new URLSearchParams(pageQuery())

/** A path may begin with two slashes, which alone would name a host. */
export const wholeAddress = (address: string): string => `${location.protocol}//${location.host}${address}`

/** False when it has to wait. */
function tryToWrite(address: string, mode: HistoryMode): boolean {
  const { navigator, writes } = page()
  const now = performance.now()
  while (writes[0] !== undefined && now - writes[0] >= SPAN_MS) writes.shift()
  if (writes.length >= MOST_WRITES) return false
  try {
    if (navigator) navigator[mode](address)
    else if (mode === 'push') history.pushState(null, '', wholeAddress(address))
    else history.replaceState(null, '', wholeAddress(address))
    writes.push(now)
    return true
  } catch {
    // Others have written too much. It is tried again until it is allowed.
    return false
  }
}

function goTo(address: string, mode: HistoryMode): void {
  const state = page()
  const from = inBrowser()
  const isWritten = tryToWrite(address, mode)
  const lagsBehind = inBrowser() === from && from !== address
  state.ahead = lagsBehind ? { address, from, owed: isWritten ? undefined : mode } : undefined
  clearTimeout(state.retry)
  if (isWritten) return
  state.retry = setTimeout(() => {
    const due = pageAddress()
    if (state.ahead?.owed) goTo(due, state.ahead.owed)
  }, RETRY_MS)
}

function changedQuery(query: string, updates: AddressUpdates, inOrder: boolean): string {
  const params = new URLSearchParams(query)
  const before = JSON.stringify([...params])
  const wanted = Object.entries(updates).flatMap(([key, value]) => (value ? [[key, value] as const] : []))
  const standing = [...params.keys()].filter((key) => Object.hasOwn(updates, key))
  const isReordered = inOrder && JSON.stringify(standing) !== JSON.stringify(wanted.map(([key]) => key))
  for (const key of Object.keys(updates)) if (isReordered || !updates[key]) params.delete(key)
  for (const [key, value] of wanted) params.set(key, value)
  // The same parameters may have been written in another way.
  return JSON.stringify([...params]) === before ? query : params.toString()
}

/** Changes the page's parameters. An address that stays the same costs no history entry and tells nobody. */
export function writeAddressParams(
  updates: AddressUpdates,
  mode: HistoryMode,
  { pathname, inOrder = false }: AddressWriteOptions = {},
): void {
  const shown = pageAddress()
  const { path, query, hash } = splitAddress(shown)
  const changed = changedQuery(query, updates, inOrder)
  const address = (pathname ?? path) + (changed && `?${changed}`) + hash
  if (address === shown) return
  const { step, ahead } = page()
  const isPush = mode === 'push' && !step?.hasPushed
  if (step && isPush) step.hasPushed = true
  // An entry that is still to be added is added with this address.
  goTo(address, isPush || ahead?.owed === 'push' ? 'push' : 'replace')
  window.dispatchEvent(new Event(ADDRESS_CHANGE_EVENT))
}

/** Runs a change that writes several times, so that one Back takes all of it back. */
export function inOneHistoryStep<Result>(change: () => Result): Result {
  const state = page()
  const outer = state.step
  state.step ??= { hasPushed: false }
  try {
    return change()
  } finally {
    state.step = outer
  }
}

/**
 * Whether `inOneHistoryStep` runs a change. Such a change adds a history entry of its own, even if it only changes
 * typed text.
 */
export const isInHistoryStep = (): boolean => page().step !== undefined

/** Has all further writes go through the page's own history. The answered function takes that back. */
export function registerAddressNavigator(navigator: AddressNavigator): () => void {
  const state = page()
  state.navigator = navigator
  return () => {
    if (state.navigator === navigator) state.navigator = undefined
  }
}

/** Calls back whenever the parameters may have changed. */
export function listenPageAddress(listener: () => void): () => void {
  window.addEventListener(ADDRESS_CHANGE_EVENT, listener)
  window.addEventListener('popstate', listener)
  return () => {
    window.removeEventListener(ADDRESS_CHANGE_EVENT, listener)
    window.removeEventListener('popstate', listener)
  }
}
