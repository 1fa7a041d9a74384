// Stands for any piece of a street map: land and sea, without streets.
import { createRequire } from 'node:module'
import { feature } from 'topojson-client'
import type { GeometryCollection, Topology } from 'topojson-specification'

type Point = readonly [x: number, y: number]

const TILE_PX = 256
const LAND = '#f1f2ec'
const SEA = '#cfe0ea'
/** Web maps end there, so that the world is a square. */
const MOST_LATITUDE = 85.05

/** Where a place lies on the square map of the world, whose sides are 1 long. */
function onMap([longitude = 0, latitude = 0]: readonly number[]): Point {
  const radians = (Math.min(MOST_LATITUDE, Math.max(-MOST_LATITUDE, latitude)) * Math.PI) / 180
  return [longitude / 360 + 0.5, 0.5 - Math.asinh(Math.tan(radians)) / (2 * Math.PI)]
}

/** The shores of all land, read when the first map is looked at. */
let shores: readonly (readonly Point[])[] | undefined

function readShores() {
  const atlas: Topology<{ land: GeometryCollection }> = createRequire(import.meta.url)('world-atlas/land-50m.json')
  return feature(atlas, atlas.objects.land).features.flatMap(({ geometry }) =>
    geometry.type === 'MultiPolygon' ? geometry.coordinates.flat().map((ring) => ring.map(onMap)) : [],
  )
}

/** What of a shape lies on that side of a line across one axis. */
function cut(shape: readonly Point[], axis: 0 | 1, line: number, side: 1 | -1): Point[] {
  const isInside = (point: Point) => (point[axis] - line) * side >= 0
  return shape.flatMap((point, index) => {
    const before = shape.at(index - 1) ?? point
    if (isInside(point) === isInside(before)) return isInside(point) ? [point] : []
    const share = (line - before[axis]) / (point[axis] - before[axis])
    const crossing: Point = [before[0] + share * (point[0] - before[0]), before[1] + share * (point[1] - before[1])]
    return isInside(point) ? [crossing, point] : [crossing]
  })
}

export function mapTile(zoom: number, column: number, row: number): string {
  shores ??= readShores()
  const path = shores
    .map((shore) => shore.map(([x, y]): Point => [(x * 2 ** zoom - column) * TILE_PX, (y * 2 ** zoom - row) * TILE_PX]))
    .map((shore) => cut(cut(cut(cut(shore, 0, 0, 1), 0, TILE_PX, -1), 1, 0, 1), 1, TILE_PX, -1))
    .map((shore) => shore.map(([x, y]) => `${Math.round(x)} ${Math.round(y)}`))
    // On a map of half the world most points of a shore lie on one pixel.
    .map((shore) => shore.filter((point, index) => point !== shore[index - 1]))
    .filter(({ length }) => length > 2)
    .map((shore) => `M${shore.join('L')}Z`)
    .join('')
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${TILE_PX}" height="${TILE_PX}"><rect width="100%" height="100%" fill="${SEA}"/><path d="${path}" fill="${LAND}" fill-rule="evenodd"/></svg>`
}
