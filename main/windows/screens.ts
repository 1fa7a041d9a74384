import { pathToFileURL } from 'node:url'
import { SCREEN_NAMES, type ScreenName } from '@quendal/bridges/contract'
import type { Page } from '@quendal/window-layer/port'
import { upToQuery } from '../places'
import type { ShellFiles } from '../shell-files'
import { whicheverWay } from '../whichever-way'
import type { QuickWindow } from './app-window'

/** Ends whatever the page was waiting to show. Answers a test of whether this turn is still the latest. */
export function beginTurn(entry: QuickWindow, showing: QuickWindow['showing']): () => boolean {
  const turn = ++entry.turn
  entry.showing = showing
  entry.stopWatchingOnline?.()
  return () => entry.turn === turn && !entry.window.isDestroyed()
}

/** Shows one of our own pages in the app's place. */
export function showScreen(
  files: ShellFiles,
  entry: QuickWindow,
  name: ScreenName,
  query: Readonly<Record<string, string>> = {},
): void {
  beginTurn(entry, name)
  void whicheverWay(entry.page.loadFile(files.page(name), query))
}

/** Not just any local page: a built page is one too, and is downloaded. */
export function isScreen(files: ShellFiles, page: Page): boolean {
  const address = upToQuery(page.address())
  return SCREEN_NAMES.some((name) => address === pathToFileURL(files.page(name)).href)
}

export function problemKindFor(status: number | null): 'missing' | 'denied' | 'failed' {
  if (status === 404) return 'missing'
  return status === 401 || status === 403 ? 'denied' : 'failed'
}
