import { type PageDocument, type PageWindow, pageWindow } from '../../pages/page-window'

/** The scheduler uses more of a window than `PageWindow` has. The optional members are missing in some engines. */
export interface IdleWindow extends PageWindow {
  readonly document: PageDocument & { readonly readyState: string }
  readonly scheduler?: { postTask(task: () => void, options: { priority: 'background' }): Promise<unknown> }
  readonly MessageChannel?: new () => {
    readonly port1: { onmessage: (() => void) | null; close(): void }
    readonly port2: { postMessage(message: null): void }
  }
  requestAnimationFrame(callback: () => void): number
  cancelAnimationFrame(frame: number): void
  requestIdleCallback?(callback: () => void): number
  cancelIdleCallback?(request: number): void
  __idleSched?: () => { flushState: string; pendingCount: number; pendingKeys: string[] }
}

export type Cancel = () => void

/** A hidden page may never draw a frame, and a busy one draws it late. */
const HIDDEN_FRAME_WAIT_MS = 250
const SHOWN_FRAME_WAIT_MS = 1500

export const NOTHING_TO_CANCEL: Cancel = () => {}

export function idleWindow(): IdleWindow | undefined {
  return pageWindow() as IdleWindow | undefined
}

export function whenLoaded(page: IdleWindow, then: () => void): Cancel {
  if (page.document.readyState === 'complete') then()
  else page.addEventListener('load', then, { once: true })
  return () => page.removeEventListener('load', then)
}

export function whenPainted(page: IdleWindow, then: () => void): Cancel {
  const cancel = () => {
    page.cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
  const painted = () => {
    cancel()
    then()
  }
  const waitMs = page.document.visibilityState === 'hidden' ? HIDDEN_FRAME_WAIT_MS : SHOWN_FRAME_WAIT_MS
  const timer = setTimeout(painted, waitMs)
  const frame = page.requestAnimationFrame(painted)
  return cancel
}

/** Hands the work on in the least pressing way that the engine offers. */
export function whenIdle(page: IdleWindow, then: () => void): Cancel {
  if (page.scheduler) {
    // Only optional work is posted here, so a refusal costs nothing.
    page.scheduler.postTask(then, { priority: 'background' }).catch(() => {})
    return NOTHING_TO_CANCEL
  }
  if (page.requestIdleCallback) {
    const request = page.requestIdleCallback(then)
    return () => page.cancelIdleCallback?.(request)
  }
  if (!page.MessageChannel) {
    const timer = setTimeout(then, 0)
    return () => clearTimeout(timer)
  }
  const { port1, port2 } = new page.MessageChannel()
  port1.onmessage = () => {
    port1.close()
    then()
  }
  port2.postMessage(null)
  return () => port1.close()
}
