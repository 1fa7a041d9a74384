import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type PointerDrag, startPointerDrag } from '@quendal/design-system/window-drag'
import { type PointerEvent, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { targetIndex } from './order'

const THRESHOLD_PX = 3

export interface RowDrag {
  readonly id: string
  readonly target: number
  /** How far the row is from its place in the list. */
  readonly dy: number
}

/** Follows a pointer that drags a row by its handle. It ends when the list gets another order, or goes. */
export function useRowDrag(
  list: RefObject<HTMLElement | null>,
  order: string,
  drop: (id: string, target: number) => void,
) {
  const [drag, setDrag] = useState<RowDrag>()
  const running = useRef<PointerDrag>(undefined)
  const latestDrop = useLatestRef(drop)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows of another order lie elsewhere.
  useLayoutEffect(
    () => () => {
      running.current?.cancel()
      setDrag(undefined)
    },
    [order],
  )

  function press(event: PointerEvent, id: string): void {
    const box = list.current
    if (event.button !== 0 || !box) return
    event.preventDefault()
    running.current?.cancel()

    const top = () => box.getBoundingClientRect().top
    const topAtPress = top()
    const rows = [...box.children]
    const centres = rows.map((row) => {
      const { top: edge, height } = row.getBoundingClientRect()
      return edge + height / 2
    })
    const dragged = rows.findIndex((row) => row.getAttribute('data-reorder-row') === id)
    // What was scrolled meanwhile is a part of the way.
    const at = (pointerDy: number): RowDrag => {
      const dy = pointerDy + topAtPress - top()
      return { id, dy, target: targetIndex(centres, dragged, dy) }
    }

    let latestDy: number | undefined
    const follow = () => latestDy !== undefined && setDrag(at(latestDy))
    window.addEventListener('scroll', follow, { capture: true, passive: true })

    const pointer = startPointerDrag(event, {
      threshold: THRESHOLD_PX,
      onMove({ dy }) {
        latestDy = dy
        follow()
      },
      onEnd({ dy }, { started, cancelled }) {
        const { target } = at(dy)
        stop()
        if (started && !cancelled) latestDrop.current(id, target)
      },
    })
    const stop = () => {
      window.removeEventListener('scroll', follow, true)
      pointer.cancel()
      running.current = undefined
      setDrag(undefined)
    }
    running.current = { cancel: stop }
  }
  return { drag, press }
}
