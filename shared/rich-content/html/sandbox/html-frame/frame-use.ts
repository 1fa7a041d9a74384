import { FRAME_PRESS_EVENT } from '@quendal/kit/frame-press-event'
import { globalSlot } from '@quendal/kit/global-slot'

/** As long as the engine takes a press for the person's wish. */
export const PRESS_LASTS_MS = 5000

const told = globalSlot('quendal.rich-content.frame-presses', () => {
  const pressedAt = new WeakMap<EventTarget, number>()
  if (typeof document === 'undefined') return { isTold: false, pressedAt }
  const isTold = !document.dispatchEvent(new Event(FRAME_PRESS_EVENT, { cancelable: true }))
  document.addEventListener(FRAME_PRESS_EVENT, ({ target }) => target && pressedAt.set(target, performance.now()), true)
  return { isTold, pressedAt }
})

/** Whether this page is told of the presses in its frames. In a browser, nobody does. */
export const arePressesTold = (): boolean => told.isTold

/** When the person last pressed something in the frame, as far as that is told. */
export const lastPressIn = (frame: HTMLIFrameElement): number => told.pressedAt.get(frame) ?? Number.NEGATIVE_INFINITY

/**
 * Whether a person is using this very frame now. What a framed page says by itself must not look like their wish. Where
 * presses are told, the engine is not asked: it takes whatever the application does in its page for a press, and forgets the
 * person's own at that moment.
 */
export const isInUse = (frame: HTMLIFrameElement): boolean =>
  frame.ownerDocument.activeElement === frame &&
  (told.isTold ? performance.now() - lastPressIn(frame) < PRESS_LASTS_MS : navigator.userActivation.isActive)
