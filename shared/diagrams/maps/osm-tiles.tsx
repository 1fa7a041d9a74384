import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { settings } from '@quendal/settings'
import { DomEvent, TileLayer } from 'leaflet'
import { useEffect } from 'react'
import { useMap } from './map-box'

export const MOST_ZOOM = 19

/** The streets, and who drew them. The library's own credit is a plain link, which would lead this window away. */
export function OsmTiles() {
  const map = useMap()
  useEffect(() => {
    const streets = new TileLayer(settings.mapTiles, { crossOrigin: 'anonymous', maxZoom: MOST_ZOOM }).addTo(map)
    return () => void streets.remove()
  }, [map])
  return (
    <div
      ref={(element) => void (element && DomEvent.disableClickPropagation(element))}
      className="orvek-map-credit absolute right-0 bottom-0"
    >
      © <OutboundLink href="https://www.openstreetmap.org/copyright">OpenStreetMap</OutboundLink> contributors
    </div>
  )
}
