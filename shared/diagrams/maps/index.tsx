import type { Map as LeafletMap, MapOptions } from 'leaflet'
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react'
import { FitBounds, FlyToFocus, FREE_EDGE, InvalidateOnResize, type MapFocus } from './camera'
import { bubbleIcon, type MapBubble, PIN } from './icons'
import { cancelIdle, requestIdle } from './idle'
import { MapBox } from './map-box'
import { type MapPlace, type MapPoint, mapInitialView, placeName } from './map-source'
import { MOST_ZOOM, OsmTiles } from './osm-tiles'
import { PlaceMarker } from './place-marker'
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

const OPTIONS: MapOptions = { minZoom: 0, maxZoom: MOST_ZOOM, scrollWheelZoom: false, attributionControl: false }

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
  function begin(made: LeafletMap): void {
    const initial = mapInitialView(places, center, zoom)
    if ('bounds' in initial) {
      const bounds = initial.bounds.map(([lat, lng]): [number, number] => [lat, lng])
      made.fitBounds(bounds, { padding: FREE_EDGE })
    } else made.setView([...initial.center], initial.zoom)
  }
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
      <MapBox ref={map} options={OPTIONS} begin={begin} className="orvek-map size-full">
        {showsTiles && <OsmTiles />}
        <InvalidateOnResize />
        <FitBounds markers={places} hasExplicitCenter={center !== undefined} />
        <FlyToFocus focus={focus} />
        {places.map((place, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two places may be alike.
          <MarkerOf key={index} {...place} />
        ))}
      </MapBox>
    </div>
  )
}

function MarkerOf({ bubble, ...place }: MapMarker) {
  const { lat, lng, label, description } = place
  const icon = useMemo(() => (bubble ? bubbleIcon(bubble) : PIN), [bubble])
  return (
    <PlaceMarker lat={lat} lng={lng} icon={icon} title={placeName(place)}>
      {(label || description) && (
        <>
          {label && <strong>{label}</strong>}
          {label && description && <br />}
          {description}
        </>
      )}
    </PlaceMarker>
  )
}
