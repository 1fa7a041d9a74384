// What moves a map, or tells it its size. None of these draws anything.
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { useEffect } from 'react'
import { useMap } from './map-box'
import { type MapPlace, ZOOM_OF_PLACE } from './map-source'

type Place = Pick<MapPlace, 'lat' | 'lng'>

/** Pixels that stay free on each side. */
export const FREE_EDGE: [number, number] = [30, 30]

function watchSize(element: Element, tell: () => void): () => void {
  if (typeof ResizeObserver === 'undefined') return () => {}
  const sizes = new ResizeObserver(tell)
  sizes.observe(element)
  return () => sizes.disconnect()
}

interface FitBoundsProps {
  markers: readonly Place[]
  hasExplicitCenter: boolean
}

/** Keeps all places in view, until the person drags the map. */
export function FitBounds({ markers, hasExplicitCenter }: FitBoundsProps) {
  const map = useMap()
  useEffect(() => {
    if (hasExplicitCenter) return
    let isDragged = false
    const showAll = () => {
      const points = markers.map(({ lat, lng }): [number, number] => [lat, lng])
      const [first] = points
      if (points.length > 1) map.fitBounds(points, { padding: FREE_EDGE, animate: false })
      else if (first) map.setView(first, ZOOM_OF_PLACE, { animate: false })
    }
    const noteDrag = () => {
      isDragged = true
    }
    showAll()
    map.on('dragstart', noteDrag)
    const stopWatching = watchSize(map.getContainer(), () => {
      map.invalidateSize()
      if (!isDragged) showAll()
    })
    return () => {
      stopWatching()
      map.off('dragstart', noteDrag)
    }
  }, [map, markers, hasExplicitCenter])
  return null
}

/** Without it the map leaves a part of its place blank after that has grown. */
export function InvalidateOnResize() {
  const map = useMap()
  useEffect(() => watchSize(map.getContainer(), () => void map.invalidateSize()), [map])
  return null
}

/** A place to fly to. Another `seq` flies there again. */
export interface MapFocus extends Place {
  readonly seq: number
}

const FLIGHT_SECONDS = 0.6

export function FlyToFocus({ focus }: { focus?: MapFocus | null | undefined }) {
  const map = useMap()
  useEffect(() => {
    if (!focus) return
    const zoom = Math.max(map.getZoom(), ZOOM_OF_PLACE)
    map.flyTo([focus.lat, focus.lng], zoom, { duration: FLIGHT_SECONDS, animate: !prefersReducedMotion() })
  }, [map, focus])
  return null
}
