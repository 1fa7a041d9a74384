// At which zoom and place a graph is first seen.
import type { Link, Point, Size } from './graph'
import { fitZoom, READABLE_ZOOM } from './measures'

const LEAST_FIT = 0.8
const LEFT_INSET = 12
const SIDE_SLACK = 24
const CARD_GAP = 32

/** The zoom and shift that show a row between these two edges. A row too long to be read whole starts at the left. */
export function horizontalFit(
  left: number,
  right: number,
  frameWidth: number,
  preferred = READABLE_ZOOM,
): { readonly zoom: number; readonly x: number } {
  const fit = (frameWidth - SIDE_SLACK) / Math.max(right - left, 1)
  if (fit >= preferred) return { zoom: preferred, x: frameWidth / 2 - ((left + right) / 2) * preferred }
  const zoom = fit >= LEAST_FIT ? fit : READABLE_ZOOM
  return { zoom, x: LEFT_INSET - left * zoom }
}

/**
 * The boxes that no line enters, in their order; none when no line joins two different boxes. `standIns` names the box
 * that is seen in place of a hidden one.
 */
export function rootIds(
  nodes: readonly { readonly id: string }[],
  edges: readonly Link[],
  standIns?: ReadonlyMap<string, string>,
): readonly string[] {
  const ids = new Set(nodes.map(({ id }) => id))
  const seen = (id: string) => (ids.has(id) ? id : standIns?.get(id))
  const entered = new Set<string>()
  for (const edge of edges) {
    const source = seen(edge.source)
    const target = seen(edge.target)
    if (source !== undefined && target !== undefined && source !== target && ids.has(source) && ids.has(target)) {
      entered.add(target)
    }
  }
  return entered.size === 0 ? [] : [...ids].filter((id) => !entered.has(id))
}

/** Of the boxes that no line enters the one at the top, and among equals the one at the left. */
export function firstRoot<Node extends Point & { readonly id: string }>(
  nodes: readonly Node[],
  edges: readonly Link[],
  standIns?: ReadonlyMap<string, string>,
): Node | undefined {
  const roots = new Set(rootIds(nodes, edges, standIns))
  return topLeftMost(nodes.filter(({ id }) => roots.has(id)))
}

export const topLeftMost = <Place extends Point>(places: readonly Place[]): Place | undefined =>
  places.toSorted((one, other) => one.y - other.y || one.x - other.x)[0]

/** Whether a diagram that is fitted whole would be too small to read. */
export const needsReadableOpening = ({ width, height }: Size, frame: Size): boolean =>
  frame.width > 0 && frame.height > 0 && fitZoom(width, height, frame) < READABLE_ZOOM

/** Whether only one card fits beside another at a readable size. */
export const isOneColumnFrame = (frameWidth: number, cardWidth: number): boolean =>
  frameWidth > 0 && frameWidth < (2 * cardWidth + 2 * CARD_GAP) * READABLE_ZOOM + SIDE_SLACK

/** Whether the canvas is zoomed out so far that details are lost. Some faces lose theirs earlier. */
export const belowZoomFloor = (earlier: boolean, zoom: number): boolean => zoom < (earlier ? 0.6 : 0.5)
