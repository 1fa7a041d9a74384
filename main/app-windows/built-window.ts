import { pathToFileURL } from 'node:url'
import { builtPointerFor } from '../built'
import { sendEvent } from '../channels'
import type { WindowChats } from '../chat'
import { onChatShortcut } from '../chat'
import type { AppPointer } from '../pointer'
import type { Opened } from '../published-apps'
import { guardWindow } from '../safety'
import { type WaitingPlace, watchOnline } from '../screens'
import { reviveWhenStopped } from '../windows'
import type { BuiltWindow } from './app-window'
import { makeFrame } from './frame'
import type { AppWindowsHost } from './host'
import type { OpenWindows } from './open-windows'

export interface MadeBuilt {
  readonly appWindow: BuiltWindow
  /** Lets the built form draw the page, and ends when it has loaded. */
  start(published: Opened | null): Promise<void>
  /** Says that there is no connection, until the platform responds. */
  waitForNetwork(onBack: () => void): void
}

/** A window whose page is drawn from files on this computer. */
export function makeBuiltWindow(
  host: AppWindowsHost,
  windows: OpenWindows & { readonly chats: WindowChats },
  key: string,
  pointer: AppPointer,
): MadeBuilt {
  const { layer, addresses, builtForm, record } = host
  const { chats } = windows
  const paths = builtForm.defaultBuiltPaths()
  const frame = makeFrame(host, windows, key, 'built', builtForm.builtWindowPreferences(paths))
  const { window, view, strip, top, makeRoomForChat } = frame
  const { page } = view

  guardWindow(layer.app, view, {
    places: () => [],
    localRoot: () => `${pathToFileURL(builtForm.pageFolderOf(page)).href}/`,
    onInApp: (path) => sendEvent(page, 'built:navigate', path),
  })
  if (strip) {
    onChatShortcut(
      strip.page,
      () => chats.toggleChat(key),
      () => chats.chatOn(key),
    )
  }
  page.on('process-ended', ({ reason, exitCode }) => {
    if (reason === 'clean-exit') return
    record({ what: 'page-gone', message: `the built page stopped: ${reason}`, code: `${exitCode}`, profile: key })
  })
  reviveWhenStopped(layer.clock, window, page, () => builtForm.turnPage(page))
  const waiting: WaitingPlace = { page, stopWatchingOnline: null }
  window.once('closed', () => waiting.stopWatchingOnline?.())

  return {
    appWindow: { form: 'built', key, pointer, window, page, strip },
    async start(published) {
      const layers = { page, top, onChatLayout: makeRoomForChat }
      await builtForm.startBuilt(window, builtPointerFor(pointer.app, published), paths, layers)
    },
    waitForNetwork(onBack) {
      void builtForm.showOffline(page, paths)
      watchOnline(layer.clock, waiting, addresses.web, () => {
        waiting.stopWatchingOnline?.()
        onBack()
      })
    },
  }
}
