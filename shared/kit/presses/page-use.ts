import { globalSlot } from '../global-slot'
import { isPressByKey } from './by-key'
import { pressedAt } from './pressed-at'
import { BLIND_MS, CALM_MS, PRESS_LASTS_MS } from './times'

/** The file takes a while on its way to the window. */
const PRESS_PAYS_MS = PRESS_LASTS_MS - 1000

const SPENT = Number.NEGATIVE_INFINITY

interface LastPress {
  at: number | null
  /** Of any press or key, also one that only types. */
  usedAt: number | null
  /** Of the first of those that have followed each other so fast that they belong together. */
  beganAt: number
}

/** When the person last pressed something in this page; nothing where nobody watches. */
const lastPress = () =>
  globalSlot('quendal.kit.last-press', (): LastPress => ({ at: null, usedAt: null, beganAt: SPENT }))

/**
 * Each page of the application calls this when it starts. Its windows save a file only where a press in the page has
 * just asked for one: some seconds later, for a second file, or once the person has been in another window, nothing
 * would happen, and nobody would be told. Answers the function that ends it.
 */
export function savesNeedPresses(): () => void {
  const press = lastPress()
  const watching = new AbortController()
  const { signal } = watching
  const note = () => {
    press.at = performance.now()
  }
  const noteUse = (event: Event) => {
    if (!event.isTrusted) return
    const at = pressedAt(event)
    if (at - (press.usedAt ?? SPENT) >= CALM_MS) press.beganAt = at
    press.usedAt = at
  }
  const forget = () => {
    press.at = SPENT
  }
  forget()
  press.usedAt = SPENT
  // Capturing, since a control may keep a press to itself.
  const first = { capture: true, passive: true, signal }
  for (const type of ['pointerdown', 'touchstart']) {
    window.addEventListener(type, ({ isTrusted }) => isTrusted && note(), first)
  }
  for (const type of ['keydown', 'click', 'change']) {
    window.addEventListener(type, (event) => isPressByKey(event) && note(), first)
  }
  for (const type of ['pointerdown', 'touchstart', 'keydown']) window.addEventListener(type, noteUse, first)
  window.addEventListener('blur', forget, { signal })
  return () => {
    watching.abort()
    press.at = null
    press.usedAt = null
  }
}

/** Whether a file would be saved now. The press has then paid for it, and pays for no other. */
export function takePress(): boolean {
  const press = lastPress()
  if (press.at === null) return true
  const pays = performance.now() - press.at < PRESS_PAYS_MS
  press.at = SPENT
  return pays
}

/**
 * Whether the person has used this very page since a moment, or so shortly before that it came of that. A press in a frame
 * is none in this page, and one before `openedAt` was meant for something else, with all that belongs to it until the person must
 * have seen what has opened. Unlike a file, what asks uses up no press.
 */
export function wasPageUsedSince(moment: number, openedAt = SPENT): boolean {
  const { usedAt, beganAt } = lastPress()
  if (usedAt === null) return true
  return usedAt > moment - PRESS_PAYS_MS && (beganAt > openedAt || usedAt - openedAt >= BLIND_MS)
}
