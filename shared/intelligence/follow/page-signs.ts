/*
 * Turns browser events on the window and document into plain callbacks and tells whether the page
 * is hidden or offline. Each subscription hands back a function that removes its listeners, and a
 * missing window or document is skipped, so the same calls do nothing where there is no page.
 */
import { isOffline } from '@quendal/kit/net-errors'
import { pageWindow } from '@quendal/kit/page-window'

type Listeners = readonly (readonly [target: EventTarget | undefined, event: string, listener: () => void])[]

function listenAll(listeners: Listeners): () => void {
  for (const [target, event, listener] of listeners) target?.addEventListener(event, listener)
  return () => {
    for (const [target, event, listener] of listeners) target?.removeEventListener(event, listener)
  }
}

/** Null where there is no page. */
export function isPageHidden(): boolean | null {
  const page = pageWindow()?.document
  return page ? page.visibilityState === 'hidden' : null
}

/**
 * An unknown visibility (null) counts as present; only a definite "hidden" or being offline says
 * no.
 */
export const isPagePresent = () => isPageHidden() !== true && !isOffline()

/** Calls back whenever the page comes back: from the background, from sleep, or from being offline. */
export function onPageBack(callback: () => void): () => void {
  const page = pageWindow()
  const whenVisible = () => {
    // The event also fires when the page is hidden, which is no return.
    if (isPageHidden() === false) callback()
  }
  return listenAll([
    [page, 'online', callback],
    [page, 'focus', callback],
    [page, 'pageshow', callback],
    [page?.document, 'resume', callback],
    [page?.document, 'visibilitychange', whenVisible],
  ])
}

export const onPageOffline = (callback: () => void) => listenAll([[pageWindow(), 'offline', callback]])

export const onVisibility = (callback: () => void) =>
  listenAll([[pageWindow()?.document, 'visibilitychange', callback]])
