import { arePressesTold, lastPressIn, PRESS_LASTS_MS } from '@quendal/rich-content/html/sandbox/html-frame/frame-use'

/** Clocks are rounded. An event is told after its press began to count, so nothing else has to be allowed for. */
const MARGIN_MS = 10
const LOOK_EVERY_MS = 50
/** The word of a press and what the page asks for come by different ways, so the word may be a little later. */
const WORD_TAKES_MS = 250

/** The events of a press, or of a key, that may each begin that time anew. */
const PRESSES = ['pointerdown', 'pointerup', 'keydown', 'keyup', 'touchend']

export interface Presses {
  /** To be called when the page asks for something. Finding out whether it may takes longer than some presses last. */
  note(): void
  /** Whether a press in the frame pays for what the page has just asked for. Each pays once. */
  take(): Promise<boolean>
  /** Ends the watching. */
  close(): void
}

/**
 * Tells the presses in a frame from those in the page around it. The window tells of them. In a browser the engine says only
 * whether there was one somewhere, and the frame's own word is its author's. But a press in this page is seen here. Once
 * that no longer counts, whatever does was in the frame.
 */
export function watchFramePresses(frame: HTMLIFrameElement): Presses {
  const watching = new AbortController()
  const { signal } = watching
  /** A press up to then pays for nothing here: it was elsewhere, or has paid. */
  let spentAt = 0
  /** Whether the engine may still mean one of those. */
  let isSpent = true
  let paysUntil = 0
  let isTaking = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const isPressed = () => frame.ownerDocument.activeElement === frame && navigator.userActivation.isActive
  const msUntilLapse = () => spentAt + PRESS_LASTS_MS + MARGIN_MS - performance.now()

  function look(): void {
    isSpent &&= navigator.userActivation.isActive && msUntilLapse() >= 0
    clearTimeout(timer)
    if (isSpent) timer = setTimeout(look, LOOK_EVERY_MS)
  }
  function spend(): void {
    spentAt = performance.now()
    isSpent = true
    paysUntil = 0
    clearTimeout(timer)
    if (!arePressesTold()) timer = setTimeout(look, LOOK_EVERY_MS)
  }
  function note(): void {
    if (arePressesTold()) {
      const pressedAt = lastPressIn(frame)
      if (pressedAt > spentAt) paysUntil = pressedAt + PRESS_LASTS_MS
      return
    }
    if (isSpent) look()
    if (!isSpent && isPressed()) paysUntil = performance.now() + PRESS_LASTS_MS
  }
  function pays(): boolean {
    note()
    return performance.now() < paysUntil
  }
  /** Where presses are told, waiting longer would let the next one pay for this, and not for what it means. */
  function mayStillPay(askedAt: number): boolean {
    return arePressesTold() ? performance.now() - askedAt < WORD_TAKES_MS : isPressed()
  }
  /** A press in the frame that came right after one elsewhere outlasts that by as little. */
  const nextLook = () => Math.min(LOOK_EVERY_MS, Math.max(1, msUntilLapse()))
  spend()
  for (const type of PRESSES) window.addEventListener(type, spend, { capture: true, passive: true, signal })

  return {
    note,
    async take() {
      // A later press is meant for something else, so nothing waits in line for it.
      if (isTaking) return false
      isTaking = true
      const askedAt = performance.now()
      while (!pays() && mayStillPay(askedAt) && !signal.aborted)
        await new Promise((done) => setTimeout(done, nextLook()))
      isTaking = false
      const isPaid = pays() && !signal.aborted
      if (isPaid) spend()
      return isPaid
    },
    close() {
      watching.abort()
      clearTimeout(timer)
    },
  }
}
