import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'

/** Latitude and longitude. */
export type MapPoint = readonly [number, number]

export interface MapPlace {
  readonly lat: number
  readonly lng: number
  readonly label?: string
  readonly description?: string
}

export interface MapSpec {
  readonly title?: string
  readonly center?: MapPoint
  readonly zoom?: number
  /** One or more. */
  readonly markers: readonly MapPlace[]
  /** What is said of places that have no coordinates. */
  readonly unplaced?: readonly string[]
}

type ReadMap = MapSpec | { readonly error: string }

const NO_MAP = { error: 'Map needs a JSON object with a `markers` array.' }
const NO_PLACE = { error: 'Map `markers` need at least one {lat, lng} point.' }

export function parseMapSource(source: string): ReadMap {
  const text = source.trim()
  const fence = parseSoleFence(text)
  const json = fence && /^(?:json|map)?$/i.test(fence.lang) ? fence.body.trim() : text
  return normalizeMapSpec(parseWrittenJson(json))
}

/** The map that a value describes, or a sentence that says what is missing. */
function normalizeMapSpec(value: unknown): ReadMap {
  if (typeof value !== 'object' || value === null) return NO_MAP
  const map = Array.isArray(value) ? { markers: value } : value
  const { markers: written } = readFields(map as Fields, MAP_NAMES).fields
  const places: readonly unknown[] = Array.isArray(written) ? written : []
  const markers = places.flatMap((place) => readPlace(place) ?? [])
  const unplaced = places
    .filter((place) => !readPlace(place))
    .map((place) => valueInWords(place))
    .filter(Boolean)
  if (markers.length === 0) return NO_PLACE
  const [title, center, zoom] = [
    fieldOf(map, 'title'),
    readPoint(fieldOf(map, 'center')),
    numberOf(fieldOf(map, 'zoom')),
  ]
  return {
    ...(typeof title === 'string' && { title }),
    ...(center && { center }),
    ...(zoom !== undefined && { zoom }),
    markers,
    ...(unplaced.length > 0 && { unplaced }),
  }
}

const MAP_NAMES = { markers: ['places', 'locations', 'points', 'stops', 'pins'] }
const PLACE_NAMES = {
  label: ['name', 'title', 'place'],
  description: ['details', 'note', 'text'],
  lat: ['latitude'],
  lng: ['lon', 'long', 'longitude'],
  point: ['coordinates', 'coords', 'location', 'position'],
}

/** A blank text is no number, though it converts to 0: such a place would lie in the sea. */
function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

/** A pair, a record with both, or a text such as "38.69, -9.21". */
function readPoint(value: unknown): MapPoint | undefined {
  const { lat: north, lng: east } = isRecord(value) ? readFields(value, PLACE_NAMES).fields : {}
  const [first, second] = Array.isArray(value)
    ? value
    : typeof value === 'string'
      ? value.split(/[,;\s]+/)
      : [north, east]
  const [lat, lng] = [numberOf(first), numberOf(second)]
  return lat === undefined || lng === undefined ? undefined : [lat, lng]
}

function readPlace(place: unknown): MapPlace | undefined {
  if (!isRecord(place)) return undefined
  const { fields, rest: others } = readFields(place, PLACE_NAMES)
  const own = readPoint([fields.lat, fields.lng])
  const [lat, lng] = own ?? readPoint(fields.point) ?? []
  if (lat === undefined || lng === undefined) return undefined
  // Beside coordinates the place may be named once more.
  const rest = own ? { ...others, place: fields.point } : others
  const label = valueInWords(fields.label)
  const description = withRestInLine(valueInWords(fields.description), rest)
  return { lat, lng, ...(label && { label }), ...(description && { description }) }
}

/** What people call a place that may have no name. */
export const placeName = ({ lat, lng, label }: MapPlace): string => label || `${lat.toFixed(3)}, ${lng.toFixed(3)}`

type InitialView =
  | { readonly center: MapPoint; readonly zoom: number }
  /** All of these are in view. */
  | { readonly bounds: readonly MapPoint[] }

const ZOOM_OF_CENTER = 11
export const ZOOM_OF_PLACE = 13
const THE_WORLD = { center: [20, 0], zoom: 4 } as const

export function mapInitialView(
  markers: readonly Pick<MapPlace, 'lat' | 'lng'>[],
  center?: MapPoint,
  zoom?: number,
): InitialView {
  if (center) return { center, zoom: zoom ?? ZOOM_OF_CENTER }
  const points = markers.map(({ lat, lng }): MapPoint => [lat, lng])
  const [first] = points
  if (!first) return { center: THE_WORLD.center, zoom: zoom ?? THE_WORLD.zoom }
  return points.length > 1 ? { bounds: points } : { center: first, zoom: zoom ?? ZOOM_OF_PLACE }
}
