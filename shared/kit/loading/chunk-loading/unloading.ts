// A page that is being left cancels its own loads. Those failures are nobody's fault: they are neither reported,
// nor logged, nor retried.

import { type PageWindow, pageWindow } from '../../pages/page-window'
import { globalSlot } from '../../values/global-slot'
import { fieldOf } from '../../values/unknown-value'
import { isChunkLoadError, readsAsChunkFailure } from './failures'

interface Unloading {
  mark?: { readonly since: number; restoreConsole(): void }
}

// One watch for all copies of this module: two would each wrap the other's console, and restore it wrongly.
const unloading = globalSlot('quendal.kit.unloading', () => {
  const state: Unloading = {}
  const page = pageWindow()
  if (page) watchUnloading(page, state)
  return state
})

/** When the page began to unload; nothing while it stays. */
export function unloadingSince(): number | undefined {
  return unloading.mark?.since
}

function watchUnloading(page: PageWindow, state: Unloading): void {
  const mark = () => {
    state.mark ??= { since: Date.now(), restoreConsole: hideChunkErrors() }
  }
  const unmark = () => {
    state.mark?.restoreConsole()
    state.mark = undefined
  }

  page.addEventListener('beforeunload', (event) => {
    mark()
    queueMicrotask(() => isCancelled(event) && unmark())
  })
  page.addEventListener('pagehide', mark)
  // Each of these shows that the page has stayed after all.
  for (const type of ['pageshow', 'focus']) page.addEventListener(type, unmark)
  for (const type of ['pointerdown', 'keydown']) page.addEventListener(type, unmark, { capture: true })
  page.document.addEventListener('visibilitychange', () => page.document.visibilityState === 'visible' && unmark())
  page.addEventListener('unhandledrejection', (event) => {
    if (state.mark && isChunkLoadError(fieldOf(event, 'reason'))) event.preventDefault()
  })
}

function isCancelled(event: Event): boolean {
  const returned = fieldOf(event, 'returnValue')
  return event.defaultPrevented || returned === false || (typeof returned === 'string' && returned !== '')
}

function hideChunkErrors(): () => void {
  const { error, warn } = console
  const isAboutChunk = (part: unknown) =>
    typeof part === 'string' ? readsAsChunkFailure(part) : isChunkLoadError(part)
  const filtered =
    (write: typeof error) =>
    (...parts: unknown[]) => {
      if (!parts.some(isAboutChunk)) write.apply(console, parts)
    }
  Object.assign(console, { error: filtered(error), warn: filtered(warn) })
  return () => Object.assign(console, { error, warn })
}
