import { nap } from '@quendal/kit/nap'
import { PRESS_LASTS_MS } from '@quendal/kit/presses/times'
import { lastPressIn } from '@quendal/rich-content/html/sandbox/html-frame/frame-use'

const LOOK_EVERY_MS = 50
/** The word of a press and what the page asks for come by different ways, so the word may be a little later. */
const WORD_TAKES_MS = 250

interface Presses {
  /** Whether a press in the frame pays for what the page has just asked for. Each pays once. */
  takePress(): Promise<boolean>
  /** Ends the watching. */
  close(): void
}

/** Tells the presses in a frame from those in the page around it. */
export function watchFramePresses(frame: HTMLIFrameElement): Presses {
  const watching = new AbortController()
  const { signal } = watching
  /** A press up to then pays for nothing here: it was elsewhere, or has paid. */
  let spentAt = performance.now()
  let isTaking = false

  const spend = () => {
    spentAt = performance.now()
  }
  function pays(): boolean {
    const pressedAt = lastPressIn(frame)
    return pressedAt > spentAt && performance.now() - pressedAt < PRESS_LASTS_MS
  }
  for (const type of ['pointerdown', 'keydown']) {
    window.addEventListener(type, spend, { capture: true, passive: true, signal })
  }

  return {
    async takePress() {
      // A later press is meant for something else, so nothing waits in line for it.
      if (isTaking) return false
      isTaking = true
      const askedAt = performance.now()
      // Waiting longer would let the next press pay for this, and not for what it means.
      while (!pays() && performance.now() - askedAt < WORD_TAKES_MS && !signal.aborted) await nap(LOOK_EVERY_MS)
      isTaking = false
      const isPaid = pays() && !signal.aborted
      if (isPaid) spend()
      return isPaid
    },
    close: () => watching.abort(),
  }
}
