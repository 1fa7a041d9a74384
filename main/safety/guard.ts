import type { Page, PagePreferences } from '@quendal/window-layer/port'
import { isInside, parseAddress } from '../places'
import { READ_TIMEOUT_MS } from '../requests'
import { USING_INPUT } from '../using-input'
import { type OnRefused, type Outside, openOutside } from './open-outside'
import { refusedFrameNotice } from './refused-frame'
import { changesSession, type FrameRules, frameAllowed, inAppPath, isInsideLocalRoot } from './rules'

export interface GuardOptions extends FrameRules {
  /** The `file:` address, ending in "/", of the folder that the page is drawn from now: a newer bundle moves it. */
  readonly localRoot?: () => string
  /** Hears a link of the app's own that leads out of the local root. */
  readonly onInApp?: (path: string) => void
  /** Asked first about every navigation of the top frame; true takes it over. `byFrame`: a frame may have wanted it. */
  readonly intercept?: (address: string, byFrame: boolean) => boolean
  readonly onRefused?: OnRefused
  /** Hears an address outside that was not opened, as nobody had pressed, and that left the page with nothing to show. */
  readonly onLeftEmpty?: (address: string) => void
}

/**
 * The profile is all that is left to choose: the window layer sandboxes every page, keeps the bridge in a world
 * apart, and refuses every permission and embedded view, with no switch to turn any of it off.
 */
export function remotePagePreferences(partition?: string | null): PagePreferences {
  return { respondsWithinMs: READ_TIMEOUT_MS, ...(partition && { profile: partition }) }
}

/** Browsers take their time to come. Who presses the same link again meanwhile wants one page, not two. */
const SAME_AGAIN_MS = 2000

/** Keeps the page of a window or a view inside its places. Call it before the first load; it ends with the page. */
export function guardWindow(outside: Outside, { page }: { readonly page: Page }, options: GuardOptions): void {
  const { places, localRoot, onInApp, intercept, onRefused, onLeftEmpty } = options
  let lastInside: string | null = null
  let lastLoaded: string | null = null
  let putBackSinceUse = false
  let opened = { address: '', at: 0 }

  const mayShow = (address: string) =>
    isInside(address, places()) || (localRoot !== undefined && isInsideLocalRoot(address, localRoot()))

  // The page was drawn from a folder that is no longer the newest. A load from the new one is under way, and putting
  // the page back would stop it.
  const isBeingTurned = () => localRoot !== undefined && lastLoaded !== null && !mayShow(lastLoaded)

  function open(address: string): void {
    const at = performance.now()
    if (address === opened.address && at - opened.at < SAME_AGAIN_MS) return
    opened = { address, at }
    openOutside(outside, address, onRefused)
  }

  /** The page leads itself out of its places. Its own links within the app need no press, as in any page. */
  async function handOn(address: string): Promise<void> {
    const path = localRoot ? inAppPath(address, localRoot()) : null
    if (path !== null && onInApp) onInApp(path)
    else if (await page.takePress()) open(address)
    else if (page.address() === '') onLeftEmpty?.(address)
  }

  /** Any frame can ask for a window, also one that may not lead the page anywhere. */
  async function openWindow(address: string, atPress: boolean): Promise<void> {
    const path = localRoot ? inAppPath(address, localRoot()) : null
    const staysInApp = isInside(address, places()) || (path !== null && onInApp !== undefined)
    // It takes the place of the page, with all that was typed there. So a press elsewhere in the page is not enough.
    if ((staysInApp && (!atPress || changesSession(address))) || !(await page.takePress())) return
    if (!staysInApp) open(address)
    else if (path !== null) onInApp?.(path)
    else page.follow(address, { byFrame: true })
  }

  function load(address: string): void {
    page.load(address).catch(() => {
      // The page's own events tell of a load that failed.
    })
  }

  function putBack(from: string): void {
    // A page that rewrites its address at every load would open browser tabs without end.
    const looping = putBackSinceUse
    putBackSinceUse = true
    if (!looping && !intercept?.(from, false)) void handOn(from)
    if (looping || lastInside === null) page.stop()
    else load(lastInside)
  }

  page.on('new-window', (address, atPress) => void openWindow(address, atPress))

  page.on('will-navigate', (navigation) => {
    const { address, byFrame, from } = navigation
    if (byFrame && changesSession(address, from)) return navigation.cancel()
    const taken = intercept?.(address, byFrame) === true
    if (!taken && mayShow(address)) return
    navigation.cancel()
    if (!taken) void handOn(address)
  })

  page.on('frame-will-navigate', (navigation) => {
    const { address, redirect, showing } = navigation
    // The engine does not say when a frame leads the whole page, so that may be asked about as the frame's own way.
    const isOwn = parseAddress(showing)?.origin === parseAddress(address)?.origin
    if (frameAllowed(address, options) && (redirect || isOwn || !changesSession(address))) return
    if (showing === '' || showing.startsWith('about:')) navigation.cancelAndShow(refusedFrameNotice(address))
    else navigation.cancel()
    onRefused?.('frame', address)
  })

  page.on('navigated', (address) => {
    lastLoaded = address
    if (mayShow(address)) lastInside = address
  })

  page.on('address-changed', (address) => {
    if (isBeingTurned()) return
    if (mayShow(address)) lastInside = address
    else putBack(address)
  })

  page.on('input', (kind) => {
    if (USING_INPUT.has(kind)) putBackSinceUse = false
  })
}
