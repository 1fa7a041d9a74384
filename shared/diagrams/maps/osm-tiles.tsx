import { OutboundLink } from '@quendal/design-system/links'
import { settings } from '@quendal/settings'
import { DomEvent } from 'leaflet'
import { TileLayer } from 'react-leaflet'

export const MOST_ZOOM = 19

/** The streets, and who drew them. The library's own credit is a plain link, which would lead this window away. */
export const OsmTiles = () => (
  <>
    <TileLayer url={settings.mapTiles} crossOrigin="anonymous" maxZoom={MOST_ZOOM} />
    <div
      ref={(element) => void (element && DomEvent.disableClickPropagation(element))}
      className="orvek-map-credit absolute right-0 bottom-0"
    >
      © <OutboundLink href="https://www.openstreetmap.org/copyright">OpenStreetMap</OutboundLink> contributors
    </div>
  </>
)
