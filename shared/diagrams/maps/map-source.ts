import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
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
  /** What is said besides, as of places without coordinates and of routes. */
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
  const { fields, rest } = readFields(map as Fields, MAP_NAMES)
  const { markers: written } = fields
  const places: readonly unknown[] = Array.isArray(written) ? written : []
  const markers = places.flatMap((place) => readPlace(place) ?? [])
  if (markers.length === 0) return NO_PLACE
  const unplaced = [
    ...places.filter((place) => !readPlace(place)).map((place) => valueInWords(place)),
    ...furtherWords(rest),
  ].filter(Boolean)
  const [center, zoom] = [readPoint(fields.center), numberOf(fields.zoom)]
  return {
    ...(typeof fields.title === 'string' && { title: fields.title }),
    ...(center && { center }),
    ...(zoom !== undefined && { zoom }),
    markers,
    ...(unplaced.length > 0 && { unplaced }),
  }
}

const MAP_NAMES = {
  markers: ['places', 'locations', 'points', 'stops', 'pins'],
  title: [],
  center: ['centre'],
  zoom: ['zoom level'],
  // One map is drawn, in one size and one look.
  ...{ type: [], style: ['map type', 'map style'], tiles: [], bounds: [], height: [], width: [], cluster: [] },
}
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

const ANGLE =
  /^([NSEW])?\s*([+-]?\d+(?:\.\d+)?)\s*°?(?:\s*(\d+(?:\.\d+)?)\s*['′’])?(?:\s*(\d+(?:\.\d+)?)\s*["″”])?\s*([NSEW])?$/i

/** Degrees as a number, or as people write them: "9.216° W", "N 38° 41′ 30″". */
function degreesOf(value: unknown): { readonly degrees: number; readonly isEastward: boolean | undefined } | undefined {
  const number = numberOf(value)
  if (number !== undefined) return { degrees: number, isEastward: undefined }
  const [, before, whole, minutes = 0, seconds = 0, behind] = ANGLE.exec(String(value).trim()) ?? []
  if (whole === undefined || (before && behind)) return undefined
  const side = (before ?? behind)?.toUpperCase()
  const size = Math.abs(Number(whole)) + Number(minutes) / 60 + Number(seconds) / 3600
  const isNegative = whole.startsWith('-') || side === 'S' || side === 'W'
  return { degrees: isNegative ? -size : size, isEastward: side ? side === 'E' || side === 'W' : undefined }
}

/** Where the second number of a text begins: behind a comma or semicolon, else at the blank between the two. */
const BETWEEN = [/[,;]/, /\s+(?=[NSEW]\s*\d)/i, /(?<=[NSEW])\s+/i, /\s+/]

function partsOf(text: string): readonly string[] {
  const between = BETWEEN.find((sign) => sign.test(text))
  return between ? text.split(between) : []
}

/** A pair, a record with both, or a text such as "38.69, -9.21" and "38.69° N, 9.21° W". */
function readPoint(value: unknown): MapPoint | undefined {
  const { lat, lng } = isRecord(value) ? readFields(value, PLACE_NAMES).fields : {}
  const written = Array.isArray(value) ? value : typeof value === 'string' ? partsOf(value.trim()) : [lat, lng]
  const [first, second] = written.slice(0, 2).map(degreesOf)
  if (!first || !second) return undefined
  const isTurned = first.isEastward === true || second.isEastward === false
  return isTurned ? [second.degrees, first.degrees] : [first.degrees, second.degrees]
}

const isPair = (value: unknown): boolean => Array.isArray(value) && value.length > 1 && value.every(isFiniteNumber)

/** Coordinates say nothing in words, and the line of a route has hundreds. */
function withoutCoordinates(value: unknown): unknown {
  if (Array.isArray(value)) return value.some(isPair) ? undefined : value.map(withoutCoordinates)
  if (!isRecord(value)) return value
  const { rest } = readFields(value, { lat: PLACE_NAMES.lat, lng: PLACE_NAMES.lng })
  return Object.fromEntries(Object.entries(rest).map(([name, each]) => [name, withoutCoordinates(each)]))
}

/** What a map says besides its places, each route in a line of its own. */
const furtherWords = (rest: Fields): string[] =>
  Object.entries(rest).flatMap(([name, value]) => {
    const said = withoutCoordinates(value)
    return Array.isArray(said) && said.some(isRecord)
      ? said.map((each) => valueInWords(each))
      : withRestInLine('', { [name]: said })
  })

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
