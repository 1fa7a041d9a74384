// Draws maps: typed descriptions of boxes and lines, as agents write them.
import { messageOf } from '@quendal/kit/message-of'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { drawMap } from './draw-map'
import { layOutMap, type MapLayout } from './map-layout'
import { type MapParts, mapParts } from './map-parts'
import type { MapTheme } from './map-styles'

export {
  bindEmbed,
  type EmbedOptions,
  type LegendEntry,
  type MapController,
  type MapNodeState,
  type PickedNode,
} from './embed'

/** How wide a map is shown to somebody who reads on a desktop, in pixels. */
export const DESKTOP_READER_DIAGRAM_WIDTH = 960

export interface MapDiagnostic {
  readonly message: string
  readonly severity: 'error' | 'warning'
}

export interface RenderOptions {
  readonly theme: MapTheme
  readonly mode: 'embed'
  readonly targetWidth?: number
}

/**
 * When ok is false, svg is empty and diagnostics holds the reason.
 */
export interface RenderResult {
  readonly ok: boolean
  readonly svg: string
  readonly diagnostics: readonly MapDiagnostic[]
  readonly receipt: { readonly fallbackWidth?: number }
}

export interface Validation {
  readonly ok: boolean
  readonly diagnostics: readonly MapDiagnostic[]
  readonly fallbackWidth?: number
}

type Spec = Readonly<Record<string, unknown>>

interface LaidOutMap {
  readonly parts: MapParts
  readonly layout: MapLayout
}

/** A map is drawn, checked, and drawn again in the other theme, each time with one layout. */
const laidOut = new WeakMap<Spec, Map<string, Promise<LaidOutMap>>>()

/**
 * Being async, it turns anything thrown while reading the parts into a rejected promise, which
 * layoutOf can forget and render can report.
 */
async function layOut(type: string, spec: Spec, targetWidth: number): Promise<LaidOutMap> {
  const parts = mapParts(type, spec)
  if (!parts) throw new Error('This map has no parts to draw.')
  return { parts, layout: await layOutMap(parts, targetWidth) }
}

/**
 * Layouts are kept by the identity of the spec, so a spec must not be changed in place after its
 * first use; an equal copy is laid out anew.
 */
function layoutOf(type: string, spec: Spec, targetWidth = 0): Promise<LaidOutMap> {
  const known = laidOut.get(spec) ?? new Map<string, Promise<LaidOutMap>>()
  laidOut.set(spec, known)
  // The theme is left out, since it changes no place or size.
  const key = `${type} ${targetWidth}`
  const map = known.get(key) ?? layOut(type, spec, targetWidth)
  // The promise is stored before it settles, so calls that overlap share one layout.
  known.set(key, map)
  // What couldn't be loaded without a network can be later.
  map.catch(() => known.delete(key))
  // Callers get the first promise and still see its failure; the catch above only makes room for
  // another try.
  return map
}

const failure = (error: unknown): MapDiagnostic => ({ message: messageOf(error), severity: 'error' })

/**
 * Gives each drawing its own id, on which its arrow heads depend. Rendering the same map twice
 * therefore yields different markup.
 */
let drawings = 0

export async function render(type: string, spec: Spec, { theme, targetWidth }: RenderOptions): Promise<RenderResult> {
  try {
    const { parts, layout } = await layoutOf(type, spec, targetWidth)
    const { fallbackWidth } = layout
    drawings += 1
    const title = textFieldOf(fieldOf(spec, 'meta'), 'title').trim() || 'Map'
    return {
      ok: true,
      svg: drawMap({ title, parts, layout, theme, id: `ovd-${drawings}` }),
      diagnostics: [],
      receipt: fallbackWidth === undefined ? {} : { fallbackWidth },
    }
  } catch (error) {
    return { ok: false, svg: '', diagnostics: [failure(error)], receipt: {} }
  }
}

/** Whether the map can be drawn with all that it says. */
export async function validate(
  type: string,
  spec: Spec,
  { targetWidth }: { readonly targetWidth?: number } = {},
): Promise<Validation> {
  // Nothing is caught here: a map without parts rejects, while render answers it with ok false.
  const { parts, layout } = await layoutOf(type, spec, targetWidth)
  const { fallbackWidth } = layout
  const diagnostics = [...lostLinks(spec, parts), ...overlaps(layout)]
  // A map that is too wide to read stays ok and only reports its fallbackWidth.
  return { ok: diagnostics.length === 0, diagnostics, ...(fallbackWidth !== undefined && { fallbackWidth }) }
}

/** Lines that lead from or to nothing. */
function lostLinks(spec: Spec, { nodes }: MapParts): readonly MapDiagnostic[] {
  const ids = new Set(nodes.map(({ id }) => id))
  // Reads the raw spec, because the parts have already dropped such lines. All lists are searched,
  // as their names differ from type to type.
  const entries = Object.values(spec).flatMap((list) => (Array.isArray(list) ? list : []))
  return entries.flatMap((entry) => {
    const from = textFieldOf(entry, 'from').trim()
    const to = textFieldOf(entry, 'to').trim()
    // Entries without both ends are no lines. If both ends are unknown, only the first is named.
    const lost = from && to ? [from, to].find((id) => !ids.has(id)) : undefined
    return lost
      ? [{ message: `A line names "${lost}", which is no part of this map.`, severity: 'error' as const }]
      : []
  })
}

function overlaps({ nodes }: MapLayout): readonly MapDiagnostic[] {
  // Sorted by left edge, the inner loop can stop at the first box that starts at or beyond the
  // right edge of this one, since all later ones do too. Boxes that merely touch don't overlap:
  // after one at 0 with a width of 120, one at 120 ends the search.
  const sorted = nodes.toSorted((one, other) => one.x - other.x)
  const found: MapDiagnostic[] = []
  for (const [index, one] of sorted.entries()) {
    for (let next = index + 1; next < sorted.length; next += 1) {
      const other = sorted[next]
      if (!other || other.x >= one.x + one.width) break
      if (other.y < one.y + one.height && one.y < other.y + other.height) {
        found.push({ message: `"${one.node.label}" and "${other.node.label}" lie on each other.`, severity: 'error' })
      }
    }
  }
  return found
}
