import { isFiniteNumber, isPlainRecord } from '@quendal/kit/unknown-value'
import { FRAME_REVEAL } from './messages'

/** How far down in its frame the page wants to be seen; nothing for any other message. */
export const placeToReveal = (message: unknown): number | undefined =>
  isPlainRecord(message) && message.type === FRAME_REVEAL && isFiniteNumber(message.top) ? message.top : undefined

/** Scrolls the page around an inline frame, which can't scroll itself. */
export function revealPlace(frame: HTMLIFrameElement, top: number): void {
  const place = document.createElement('span')
  const within = Math.min(Math.max(0, top), frame.clientHeight)
  place.style.cssText = `position: absolute; top: ${within}px; left: 0; width: 1px; height: 1px`
  frame.after(place)
  place.scrollIntoView({ block: 'start' })
  place.remove()
}
