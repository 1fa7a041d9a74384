import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'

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
  const places = ['markers', 'places'].map((name) => fieldOf(map, name)).find(Array.isArray) ?? []
  const markers = places.flatMap(readPlace)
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
  }
}

/** A blank text is no number, though it converts to 0: such a place would lie in the sea. */
function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

function readPoint(value: unknown): MapPoint | undefined {
  if (!Array.isArray(value)) return undefined
  const [lat, lng] = [numberOf(value[0]), numberOf(value[1])]
  return lat === undefined || lng === undefined ? undefined : [lat, lng]
}

const firstGiven = (values: readonly unknown[]) => values.find((value) => value !== undefined && value !== null)

function readPlace(place: unknown): MapPlace[] {
  if (!isRecord(place)) return []
  const pairs = [place.coordinates, place.coords].map((pair) => (Array.isArray(pair) ? pair : []))
  const lat = numberOf(firstGiven([place.lat, place.latitude, ...pairs.map((pair) => pair[0])]))
  const lng = numberOf(firstGiven([place.lng, place.lon, place.longitude, ...pairs.map((pair) => pair[1])]))
  if (lat === undefined || lng === undefined) return []
  const label = firstGiven([place.label, place.name])
  const description = firstGiven([place.description])
  return [
    {
      lat,
      lng,
      ...(label !== undefined && { label: String(label) }),
      ...(description !== undefined && { description: String(description) }),
    },
  ]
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
