import { isPressByKey } from '@quendal/kit/presses/by-key'
import { Control, Map as LeafletMap, type MapOptions } from 'leaflet'
import {
  createContext,
  type ReactNode,
  type Ref,
  use,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'

const MapAround = createContext<LeafletMap | null>(null)

/** The map in which a component stands. */
export function useMap(): LeafletMap {
  const map = use(MapAround)
  if (!map) throw new Error('This belongs inside a map.')
  return map
}

/**
 * After each press, the library gives the keyboard to the map. It would leave it with whoever zooms by key, but tells such
 * presses by their lack of a place on the screen, and this engine gives them one.
 */
function addZoomButtons(map: LeafletMap): void {
  const _refocusOnMap = (press: Event) => isPressByKey(press) || map.getContainer().focus()
  Object.assign(new Control.Zoom(), { _refocusOnMap }).addTo(map)
}

interface MapBoxProps {
  ref?: Ref<LeafletMap | null>
  options: MapOptions
  /** Shows the first view. Later changes of it and of the options are not followed. */
  begin(map: LeafletMap): void
  className?: string
  /** They are mounted once the map is there. */
  children?: ReactNode
}

/** The library's map, for as long as this is mounted. */
export function MapBox({ ref, options, begin, className, children }: MapBoxProps) {
  const box = useRef<HTMLDivElement>(null)
  const first = useRef({ options, begin })
  const [map, setMap] = useState<LeafletMap | null>(null)
  useImperativeHandle<LeafletMap | null, LeafletMap | null>(ref, () => map, [map])
  useLayoutEffect(() => {
    if (!box.current) return
    const made = new LeafletMap(box.current, { ...first.current.options, zoomControl: false })
    addZoomButtons(made)
    first.current.begin(made)
    setMap(made)
    return () => {
      setMap(null)
      made.remove()
    }
  }, [])
  return (
    // biome-ignore lint/a11y/useSemanticElements: a map is no set of fields.
    <div ref={box} role="group" aria-label="Map: arrow keys move it, plus and minus zoom" className={className}>
      {map && <MapAround value={map}>{children}</MapAround>}
    </div>
  )
}
