import { Tile } from '@quendal/design-system/tile'
import type { MapFocus } from '@quendal/diagrams/maps/camera'
import { type MapPlace, placeName } from '@quendal/diagrams/maps/map-source'
import { MapPinGlyph } from '@quendal/icons/glyphs'

interface PlacesListProps {
  places: readonly MapPlace[]
  onFocus(focus: MapFocus): void
}

/** A press on a place flies the map there. */
export const PlacesList = ({ places, onFocus }: PlacesListProps) => (
  <ol aria-label="Places">
    {places.map((place, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: two places may be alike.
      <li key={index}>
        <Tile
          variant="quiet"
          icon={<MapPinGlyph />}
          iconTone="primary"
          title={placeName(place)}
          line={place.description || undefined}
          // Another number each time, so that a second press flies there again.
          onClick={() => onFocus({ lat: place.lat, lng: place.lng, seq: index + Date.now() })}
        />
      </li>
    ))}
  </ol>
)
