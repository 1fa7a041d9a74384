/*
 * Turns a stored value of unknown shape into an arrangement record. Fields are checked one by one,
 * so what makes no sense falls away, or back to the default arrangement, without costing the rest.
 * Places and the viewport go through the same point reader, which copies x and y and drops
 * whatever else was stored beside them.
 */
import type { Point } from '@quendal/diagrams/layouts/graph'
import { isFiniteNumber, isPlainRecord } from '@quendal/kit/unknown-value'
import { isPoint } from '@quendal/rich-content/figures/diagram-spec'
import type { NodeDensity } from '../names/density'
import type { ArrangementRecord, KeptViewport } from './record'

const NAMES_SUFFIX = '@names'

/** Under which places are kept: boxes stand elsewhere where only their names show. */
export const placesKey = (arrangement: string, density: NodeDensity): string =>
  density === 'names' ? `${arrangement}${NAMES_SUFFIX}` : arrangement

/**
 * Undoes `placesKey`: `tree@names` and `tree` both give `tree`, so places under either key are
 * tested against the same offered arrangement.
 */
const arrangementOf = (key: string) => (key.endsWith(NAMES_SUFFIX) ? key.slice(0, -NAMES_SUFFIX.length) : key)

/** Whatever was kept, as far as it makes sense here. */
export function readArrangementRecord(
  raw: unknown,
  isOffered: (arrangement: string) => boolean,
  defaultArrangement: string,
): ArrangementRecord {
  const kept = isPlainRecord(raw) ? raw : {}
  const { arrangement, density, collapsed } = kept
  const viewport = viewportIn(kept.viewport)
  // Spreading false or undefined adds no key, so an unsound density or viewport is simply absent
  // and readers can fall back with `??`. An empty fold list stays, as it says that nothing is
  // folded.
  return {
    arrangement: typeof arrangement === 'string' && isOffered(arrangement) ? arrangement : defaultArrangement,
    places: Object.fromEntries(
      Object.entries(isPlainRecord(kept.places) ? kept.places : {}).flatMap(([key, places]) =>
        isOffered(arrangementOf(key)) && isPlainRecord(places) ? [[key, placesIn(places)]] : [],
      ),
    ),
    ...((density === 'cards' || density === 'names') && { density }),
    ...(viewport && { viewport }),
    ...(Array.isArray(collapsed) && { collapsed: collapsed.filter((id) => typeof id === 'string') }),
  }
}

const placesIn = (places: Readonly<Record<string, unknown>>): Record<string, Point> =>
  Object.fromEntries(
    Object.entries(places).flatMap(([id, place]) => {
      const point = pointIn(place)
      return point ? [[id, point]] : []
    }),
  )

const pointIn = (value: unknown): Point | undefined => (isPoint(value) ? { x: value.x, y: value.y } : undefined)

function viewportIn(value: unknown): KeptViewport | undefined {
  const point = pointIn(value)
  if (!point || !isPlainRecord(value)) return undefined
  const { zoom, paneW } = value
  // Places are multiplied by the zoom, so at zero all boxes would fall on one point.
  if (!isFiniteNumber(zoom) || zoom <= 0) return undefined
  return { ...point, zoom, ...(isFiniteNumber(paneW) && paneW > 0 && { paneW }) }
}
