import type { Map as LeafletMap, Marker as LeafletMarker, LeafletMouseEvent, PopupEvent } from 'leaflet'
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react'
import { MapContainer, Marker, Popup } from 'react-leaflet'
import { FitBounds, FlyToFocus, FREE_EDGE, InvalidateOnResize, type MapFocus } from './camera'
import { bubbleIcon, type MapBubble, PIN } from './icons'
import { cancelIdle, requestIdle } from './idle'
import { type MapPlace, type MapPoint, mapInitialView, placeName } from './map-source'
import { MOST_ZOOM, OsmTiles } from './osm-tiles'
import './map.css'

export { bubbleIcon, FitBounds, InvalidateOnResize, OsmTiles, PIN }

if (typeof window !== 'undefined') {
  performance.mark('load:heavy:Map (leaflet)', { detail: { home: ['/visual-maps'] } })
}

export interface MapMarker extends MapPlace {
  readonly bubble?: MapBubble
}

export interface MapCanvasProps {
  markers: readonly MapMarker[]
  center?: MapPoint | undefined
  zoom?: number | undefined
  focus?: MapFocus | null
}

const TILES_WAIT_MS = 300

/** The places come first, the streets once the page is idle. */
function useTilesWhenIdle(): boolean {
  const [isIdle, setIdle] = useState(false)
  useEffect(() => {
    const handle = requestIdle(() => setIdle(true), { timeout: TILES_WAIT_MS })
    return () => cancelIdle(handle)
  }, [])
  return isIdle
}

const FARTHEST_LNG = 540

/** The library fails at numbers far beyond the earth, which a text may hold. */
const onEarth = <Place extends MapPlace>(place: Place): Place => ({
  ...place,
  lat: Math.max(-90, Math.min(90, place.lat)),
  lng: Math.max(-FARTHEST_LNG, Math.min(FARTHEST_LNG, place.lng)),
})

/** Places on a street map, which fills its parent. */
export default function MapCanvas({ markers, center, zoom, focus }: MapCanvasProps) {
  const map = useRef<LeafletMap>(null)
  const places = useMemo(() => markers.map(onEarth), [markers])
  const [view] = useState(() => {
    const initial = mapInitialView(places, center, zoom)
    if (!('bounds' in initial)) return { center: [...initial.center] as [number, number], zoom: initial.zoom }
    return {
      bounds: initial.bounds.map(([lat, lng]): [number, number] => [lat, lng]),
      boundsOptions: { padding: FREE_EDGE },
    }
  })
  const showsTiles = useTilesWhenIdle()

  /** The library itself hears the key only while the map has the keyboard, and not a marker or an open text. */
  function closePopup(event: KeyboardEvent<HTMLElement>): void {
    if (event.key !== 'Escape' || !event.currentTarget.querySelector('.leaflet-popup')) return
    event.preventDefault()
    event.stopPropagation()
    map.current?.closePopup()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears keys that are pressed inside.
    <div className="size-full" onKeyDown={closePopup}>
      <MapContainer
        ref={map}
        {...view}
        minZoom={0}
        maxZoom={MOST_ZOOM}
        scrollWheelZoom={false}
        attributionControl={false}
        className="orvek-map size-full"
      >
        {showsTiles && <OsmTiles />}
        <InvalidateOnResize />
        <FitBounds markers={places} hasExplicitCenter={center !== undefined} />
        <FlyToFocus focus={focus} />
        {places.map((place, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two places may be alike.
          <PlaceMarker key={index} {...place} />
        ))}
      </MapContainer>
    </div>
  )
}

/** The keyboard goes back to the marker whose text closes around it. */
function keepKeyboard({ popup, target }: PopupEvent & Pick<LeafletMouseEvent, 'target'>): void {
  const marker: LeafletMarker = target
  if (popup.getElement()?.contains(document.activeElement)) marker.getElement()?.focus()
}

function PlaceMarker({ bubble, ...place }: MapMarker) {
  const { lat, lng, label, description } = place
  const icon = useMemo(() => (bubble ? bubbleIcon(bubble) : PIN), [bubble])
  return (
    <Marker position={[lat, lng]} icon={icon} title={placeName(place)} eventHandlers={{ popupclose: keepKeyboard }}>
      {(label || description) && (
        <Popup>
          {label && <strong>{label}</strong>}
          {label && description && <br />}
          {description}
        </Popup>
      )}
    </Marker>
  )
}
