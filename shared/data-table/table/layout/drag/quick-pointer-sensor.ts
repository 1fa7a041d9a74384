import { PointerSensor, type PointerSensorProps } from '@dnd-kit/core'
import { flushSync } from 'react-dom'

/**
 * The library follows every pointer of the page, and drops by the first that is lifted: a palm on the screen would take
 * along what a finger drags.
 */
function keepOthersOut(pressed: PointerEvent): () => void {
  const listening = new AbortController()
  const keepOut = (event: PointerEvent) => {
    if (event.pointerId !== pressed.pointerId) event.stopImmediatePropagation()
  }
  for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const) {
    document.addEventListener(type, keepOut, { signal: listening.signal })
  }
  return () => listening.abort()
}

/**
 * The library learns of a drag, and of where it is, only when that has been drawn. A quick hand, or any on a slow computer,
 * has let go by then: nothing would be dropped, and the drag would never end. So both are drawn at once.
 */
export class QuickPointerSensor extends PointerSensor {
  constructor(props: PointerSensorProps) {
    // Before the library's own listeners.
    const letOthersIn = keepOthersOut(props.event as PointerEvent)
    super({
      ...props,
      onStart: (start) => flushSync(() => props.onStart(start)),
      onMove: (place) => flushSync(() => props.onMove(place)),
      onCancel() {
        letOthersIn()
        props.onCancel()
      },
      onEnd() {
        letOthersIn()
        props.onEnd()
      },
    })
  }
}
