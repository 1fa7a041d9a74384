import { globalSlot } from '@quendal/kit/global-slot'
import { FRAME_PRESS_EVENT } from '@quendal/kit/presses/frame-press-event'
import { PRESS_LASTS_MS } from '@quendal/kit/presses/times'

const told = globalSlot('quendal.rich-content.frame-presses', () => {
  const pressedAt = new WeakMap<EventTarget, number>()
  if (typeof document === 'undefined') return { isTold: false, pressedAt }
  const isTold = !document.dispatchEvent(new Event(FRAME_PRESS_EVENT, { cancelable: true }))
  document.addEventListener(FRAME_PRESS_EVENT, ({ target }) => target && pressedAt.set(target, performance.now()), true)
  return { isTold, pressedAt }
})

const hasKeyboard = (frame: HTMLIFrameElement) => frame.ownerDocument.activeElement === frame

/**
 * When the person last pressed something in the frame. The windows of the application tell of each press, since the engine
 * takes whatever the application does in its page for one. A browser, as of the gallery, only says whether there was one
 * somewhere.
 */
export function lastPressIn(frame: HTMLIFrameElement): number {
  if (told.isTold) return told.pressedAt.get(frame) ?? Number.NEGATIVE_INFINITY
  return hasKeyboard(frame) && navigator.userActivation.isActive ? performance.now() : Number.NEGATIVE_INFINITY
}

/** Whether a person is using this very frame now. What a framed page says by itself must not look like their wish. */
export const isInUse = (frame: HTMLIFrameElement): boolean =>
  hasKeyboard(frame) && performance.now() - lastPressIn(frame) < PRESS_LASTS_MS
