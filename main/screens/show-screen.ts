import { pathToFileURL } from 'node:url'
import { SCREEN_NAMES, type ScreenName } from '@quendal/bridges/contract'
import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import { upToQuery } from '../places'
import type { ShellFiles } from '../shell-files'
import { whicheverWay } from '../steps'

/** The page of an app's window, where our screens take its app's place. */
export interface ScreenPlace {
  readonly window: DesktopWindow
  readonly page: Page
  showing: 'app' | ScreenName
  drawAgain?: () => void
  /** Counts what the page was told to show, so that a load that was overtaken while it waited can tell. */
  turn: number
  /** Set while the page waits for the network. */
  stopWatchingOnline: (() => void) | null
}

/** Ends whatever the page was waiting to show. Returns a test of whether this turn is still the latest. */
export function beginTurn(place: ScreenPlace, showing: ScreenPlace['showing']): () => boolean {
  const turn = ++place.turn
  place.showing = showing
  place.stopWatchingOnline?.()
  return () => place.turn === turn && !place.window.isDestroyed()
}

export function showScreen(
  files: ShellFiles,
  place: ScreenPlace,
  name: ScreenName,
  query: Readonly<Record<string, string>> = {},
): void {
  beginTurn(place, name)
  place.drawAgain = () => void whicheverWay(place.page.loadFile(files.page(name), { ...query, ...files.look }))
  place.drawAgain()
}

/** Not just any local page: a built page is one too, and is downloaded. */
export function isScreen(files: ShellFiles, page: Page): boolean {
  const address = upToQuery(page.address())
  return SCREEN_NAMES.some((name) => address === pathToFileURL(files.page(name)).href)
}
