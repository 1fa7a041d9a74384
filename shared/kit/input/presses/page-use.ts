import { globalSlot } from '../../values/global-slot'
import { isPressByKey } from './by-key'
import { pressedAt } from './pressed-at'
import { BLIND_MS, CALM_MS, PRESS_LASTS_MS } from './times'

/** The file takes a while on its way to the window. */
const PRESS_PAYS_MS = PRESS_LASTS_MS - 1000

const NEVER = Number.NEGATIVE_INFINITY

const pageUse = () =>
  globalSlot('quendal.kit.page-use', () => ({
    isWatched: false,
    /** When something was pressed that can still pay for a file. */
    pressAt: NEVER,
    /** When the latest press or key came, also one that only types. */
    usedAt: NEVER,
    /** When the first of those came that have followed each other so fast that they belong together. */
    beganAt: NEVER,
  }))

/** Each page of the application calls this when it starts. Answers the function that ends it. */
export function watchPageUse(): () => void {
  const use = pageUse()
  const watching = new AbortController()
  const { signal } = watching
  const notePress = () => {
    use.pressAt = performance.now()
  }
  const noteUse = (event: Event) => {
    if (!event.isTrusted) return
    const at = pressedAt(event)
    if (at - use.usedAt >= CALM_MS) use.beganAt = at
    use.usedAt = at
  }
  const forgetPress = () => {
    use.pressAt = NEVER
  }
  Object.assign(use, { isWatched: true, pressAt: NEVER, usedAt: NEVER })
  // Capturing, since a control may keep a press to itself.
  const first = { capture: true, passive: true, signal }
  for (const type of ['pointerdown', 'touchstart']) {
    window.addEventListener(type, ({ isTrusted }) => isTrusted && notePress(), first)
  }
  for (const type of ['keydown', 'click', 'change']) {
    window.addEventListener(type, (event) => isPressByKey(event) && notePress(), first)
  }
  for (const type of ['pointerdown', 'touchstart', 'keydown']) window.addEventListener(type, noteUse, first)
  window.addEventListener('blur', forgetPress, { signal })
  return () => {
    watching.abort()
    use.isWatched = false
  }
}

/**
 * Whether a file would be saved now. The press has then paid for it, and pays for no other. The application's windows save one
 * only where a press in the page has just asked for it: some seconds later, for a second file, or once the person has been in
 * another window, nothing would happen, and nobody would be told.
 */
export function takePress(): boolean {
  const use = pageUse()
  if (!use.isWatched) return true
  const pays = performance.now() - use.pressAt < PRESS_PAYS_MS
  use.pressAt = NEVER
  return pays
}

/**
 * Whether the person has used this very page since a moment, or so shortly before that it came of that. A press in a frame
 * is none in this page, and one before `openedAt` was meant for something else, with all that belongs to it until the person must
 * have seen what has opened. Unlike a file, what asks uses up no press.
 */
export function wasPageUsedSince(moment: number, openedAt = NEVER): boolean {
  const { isWatched, usedAt, beganAt } = pageUse()
  if (!isWatched) return true
  return usedAt > moment - PRESS_PAYS_MS && (beganAt > openedAt || usedAt - openedAt >= BLIND_MS)
}
