/*
 * Lays out a graph as separate sections and joins them into one set of positions. Boxes are first
 * split by whether a line joins them; planSections then divides the joined ones, and each section
 * is arranged on its own around its own origin. A running offset places the sections one after
 * another, and the grid of unjoined boxes starts where that offset ends.
 */
import type { EngineEdge } from '../engine/run'
import { SETTING } from '../engine/settings'
import type { Frame, Positions, SizedNode } from '../graph'
import { linksWithin } from '../links'
import { largest, moved, packGrid, placedBounds, staggerStep } from '../measures'
import { arrangeWithPacking } from '../packing/arrange'
import { SECTION_SETTINGS } from '../presets'
import { planSections, SECTION_GAP, type SectionDirection } from './plan'

interface ArrangeSectionsOptions {
  readonly directions: readonly SectionDirection[]
  readonly gap?: number
  readonly signal?: AbortSignal | undefined
}

/** The stages of a graph in sections that fill the frame; boxes without lines come after them in a grid. */
export async function arrangeInSections(
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  frame: Frame,
  { directions, gap = SECTION_GAP, signal }: ArrangeSectionsOptions,
): Promise<Positions> {
  const byId = new Map(nodes.map((node) => [node.id, node]))
  const lines = linksWithin(byId.keys(), edges)
  const joined = new Set(lines.flatMap(({ source, target }) => [source, target]))
  const connected = nodes.filter(({ id }) => joined.has(id))
  const alone = nodes.filter(({ id }) => !joined.has(id))

  const plan = planSections(connected, lines, frame, { directions, gap })
  const isColumns = plan.direction === 'columns'
  const isCascade = plan.direction === 'cascade'
  // Flow inside a section runs across the direction in which sections follow each other: down
  // within columns, right within rows and cascades.
  const settings = { ...SECTION_SETTINGS, [SETTING.direction]: isColumns ? 'DOWN' : 'RIGHT' }
  // Promise.all returns results in plan order whichever section finishes first, and the placing
  // loop below relies on that order.
  const sections = await Promise.all(
    plan.sections.map(async (ids) => {
      const section = ids.flatMap((id) => byId.get(id) ?? [])
      // Lines that cross a cut are left out here, so they have no influence on the positions
      // inside a section.
      const inside = linksWithin(ids, lines)
      const positions = await arrangeWithPacking(section, inside, settings, frame, { isCascade, signal })
      return { positions, bounds: placedBounds(positions, section) }
    }),
  )

  // The step comes from the arranged widths, not from the estimates that the plan was chosen by.
  const step = isCascade ? staggerStep(largest(sections.map(({ bounds }) => bounds.width)), sections.length) : 0
  const placed: Positions[] = []
  let offset = 0
  for (const [index, { positions, bounds }] of sections.entries()) {
    const corner = isColumns ? { x: offset, y: 0 } : { x: index * step, y: offset }
    // Subtracting the bounds' corner puts the section's own top left at the wanted place, wherever
    // its arrangement began.
    placed.push(moved(positions, { x: corner.x - bounds.x, y: corner.y - bounds.y }))
    // With a gap of 160, rows 300 and 200 high start at 0 and 460, and the grid at 820. Without
    // sections the offset stays 0.
    offset += (isColumns ? bounds.width : bounds.height) + gap
  }
  if (alone.length > 0) placed.push(packGrid(alone, { beside: isColumns, offset, frame }))
  return new Map(placed.flatMap((positions) => [...positions]))
}
