// Tells the top page of the presses in its frames. The frame's hidden world sees them, and sends the word to the top's.
import { FRAME_PRESS_EVENT } from '../../shared/kit/input/presses/frame-press-event'
import { hearUnlessByScript } from './unless-by-script'

/** Made anew for each view, and known to hidden worlds alone: any script of a frame can send the top page messages. */
declare const pressSign: string

const FIRST = { capture: true }

/** A key's click comes with the key, and is the same press. */
const SAME_PRESS_MS = 100

/** To be called in each frame. */
export function tellPresses(): void {
  let lastKeyAt = Number.NEGATIVE_INFINITY

  function isNewPress(event: Event): boolean {
    const { type, timeStamp } = event
    // Only a click that no pointer and no key has made, as a screen reader's, is a press of its own.
    if (type === 'click') return (event as MouseEvent).detail === 0 && timeStamp - lastKeyAt > SAME_PRESS_MS
    if (type !== 'pointerdown') lastKeyAt = timeStamp
    return type === 'pointerdown' || (type === 'keydown' && !(event as KeyboardEvent).repeat)
  }
  hearUnlessByScript(['pointerdown', 'keydown', 'keyup', 'click'], (event) => {
    if (event.isTrusted && isNewPress(event)) window.top?.postMessage(pressSign, '*')
  })
}

/** The page's own frame that shows this window, or one further inside. */
function frameAround(inner: MessageEventSource | null): Element | undefined {
  let outermost = inner as Window | null
  while (outermost && outermost.parent !== window && outermost.parent !== outermost) outermost = outermost.parent
  const frames = Document.prototype.querySelectorAll.call(document, 'iframe') as NodeListOf<HTMLIFrameElement>
  return Array.from(frames).find(({ contentWindow }) => contentWindow === outermost)
}

/** To be called in the top frame, before the page's own scripts could hear the sign. */
export function hearPresses(): void {
  document.addEventListener(FRAME_PRESS_EVENT, (event) => event.preventDefault())
  const hear = (event: MessageEvent) => {
    if (event.data !== pressSign) return
    event.stopImmediatePropagation()
    frameAround(event.source)?.dispatchEvent(new Event(FRAME_PRESS_EVENT))
  }
  addEventListener('message', hear, FIRST)
}
