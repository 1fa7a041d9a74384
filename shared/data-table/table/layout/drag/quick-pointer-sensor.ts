import { PointerSensor, type PointerSensorProps } from '@dnd-kit/core'
import { flushSync } from 'react-dom'

/**
 * The library learns of a drag, and of where it is, only when that has been drawn. A quick hand, or any on a slow computer,
 * has let go by then: nothing would be dropped, and the drag would never end. So both are drawn at once.
 */
export class QuickPointerSensor extends PointerSensor {
  constructor(props: PointerSensorProps) {
    super({
      ...props,
      onStart: (start) => flushSync(() => props.onStart(start)),
      onMove: (place) => flushSync(() => props.onMove(place)),
    })
  }
}
