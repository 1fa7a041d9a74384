import { startPointerDrag } from '@quendal/design-system/window-drag'
import { type PointerEvent, type RefObject, useState } from 'react'
import type { SideName, Sides } from './props'

const ASK_PX = 96
const DRAG_START_PX = 10

interface TilesDrag {
  /** The element that moves by what its style is told here. */
  readonly root: RefObject<HTMLElement | null>
  readonly sides: Sides
  readonly isOff: boolean
  ask(side: SideName): void
}

/** Dragging all tiles to a side asks for its answer. */
export function useTilesDrag({ root, sides, isOff, ask }: TilesDrag) {
  /** The side that the drag points to, where there is one. */
  const [hot, setHot] = useState<SideName | null>(null)

  function place(dx: number): void {
    const towards = dx > 0 ? 'right' : dx < 0 ? 'left' : null
    const side = towards && sides[towards] ? towards : null
    const style = root.current?.style
    style?.setProperty('--sd-many-dx', `${dx}px`)
    style?.setProperty('--sd-many-tilt', `${dx / 40}deg`)
    style?.setProperty('--sd-many-wash', String(side ? Math.min(Math.abs(dx) / (ASK_PX * 1.6), 0.9) : 0))
    setHot(side)
  }

  function startDrag(event: PointerEvent): void {
    if (event.button !== 0 || isOff) return
    let isSideways: boolean | undefined
    const drag = startPointerDrag(event, {
      threshold: DRAG_START_PX,
      onMove({ dx, dy }) {
        isSideways ??= Math.abs(dx) >= Math.abs(dy)
        if (isSideways) place(dx)
        else drag.cancel()
      },
      onEnd({ dx }, { cancelled }) {
        place(0)
        if (isSideways && !cancelled && Math.abs(dx) >= ASK_PX) ask(dx > 0 ? 'right' : 'left')
      },
    })
  }
  return { hot, startDrag }
}
