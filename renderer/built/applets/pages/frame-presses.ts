/** For how long the engine takes a press for the person's wish, in the pressed frame and in all pages around it. */
const PRESS_LASTS_MS = 5000
/** The engine's clock is read at slightly different moments. */
const MARGIN_MS = 100
const LOOK_EVERY_MS = 50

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
 * Tells the presses in a frame from those in the page around it. The engine says only whether there was one somewhere,
 * and the frame's own word is its author's. But a press in this page is seen here. Once that no longer counts, whatever
 * does was in the frame.
 */
export function watchFramePresses(frame: HTMLIFrameElement): Presses {
  const watching = new AbortController()
  const { signal } = watching
  /** The last press that pays for nothing here: it was elsewhere, or has paid. Nothing once it no longer counts. */
  let spentAt: number | undefined
  let paysUntil = 0
  let isTaking = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const isPressed = () => frame.ownerDocument.activeElement === frame && navigator.userActivation.isActive

  function look(): void {
    const hasLapsed = spentAt === undefined || performance.now() - spentAt > PRESS_LASTS_MS + MARGIN_MS
    if (hasLapsed || !navigator.userActivation.isActive) spentAt = undefined
    else timer = setTimeout(look, LOOK_EVERY_MS)
  }
  function spend(): void {
    clearTimeout(timer)
    spentAt = performance.now()
    paysUntil = 0
    timer = setTimeout(look, LOOK_EVERY_MS)
  }
  function note(): void {
    if (spentAt === undefined && isPressed()) paysUntil = performance.now() + PRESS_LASTS_MS
  }
  function pays(): boolean {
    note()
    return performance.now() < paysUntil
  }
  spend()
  for (const type of PRESSES) window.addEventListener(type, spend, { capture: true, passive: true, signal })

  return {
    note,
    async take() {
      // A later press is meant for something else, so nothing waits in line for it.
      if (isTaking) return false
      isTaking = true
      while (!pays() && isPressed() && !signal.aborted) await new Promise((done) => setTimeout(done, LOOK_EVERY_MS))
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
