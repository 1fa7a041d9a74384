import type { Point } from '@quendal/diagrams/layouts/graph'
import { useViewportStore, type ViewportStore } from '@xyflow/react'
import { useMemo } from 'react'
import { steppedZoom } from '../canvas/stepped-zoom'

/** A chain has as many buttons as boxes. Drawn all at once, thousands of them would stop the page for many seconds. */
const MOST_BUTTONS = 200
/** Nobody can press them when they are drawn smaller. */
const LEAST_ZOOM = 0.25

/**
 * The part of the canvas that needs its buttons, as one text: the view and as much again on each side. It changes in
 * steps, so that moving the view seldom draws anything.
 */
export function areaWithButtons({
  transform: [x, y, zoom],
  width,
  height,
}: Pick<ViewportStore, 'transform' | 'width' | 'height'>) {
  if (zoom < LEAST_ZOOM || width <= 0 || height <= 0) return ''
  const scale = steppedZoom(zoom)
  const [across, down] = [width / scale, height / scale]
  const column = Math.floor(-x / zoom / across)
  const row = Math.floor(-y / zoom / down)
  return JSON.stringify([(column - 1) * across, (row - 1) * down, (column + 3) * across, (row + 3) * down])
}

/** All places of a usual graph; of a very large one those around what is seen. */
export function useButtonsInView<Place extends Point>(places: readonly Place[]): readonly Place[] {
  const isLarge = places.length > MOST_BUTTONS
  const area = useViewportStore((store) => (isLarge ? areaWithButtons(store) : ''))
  return useMemo(() => {
    if (!isLarge) return places
    if (!area) return []
    const [left = 0, top = 0, right = 0, bottom = 0] = JSON.parse(area) as readonly number[]
    return places.filter(({ x, y }) => x >= left && x <= right && y >= top && y <= bottom)
  }, [places, isLarge, area])
}
