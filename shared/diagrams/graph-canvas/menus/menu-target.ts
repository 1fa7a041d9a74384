/*
 * Finds what a press on the canvas was aimed at. `findMenuTarget` climbs from the pressed element
 * to the nearest marked ancestor and reads an id from it, and `resolveMenuTarget` looks that id up
 * in the flow. An id that the flow doesn't know gives undefined, and so no target.
 */
import { isFrameLike } from '../canvas/drawn'
import type { CanvasLive } from '../canvas/live'
import type { MenuTarget } from './menu'

interface FoundTarget {
  readonly kind: 'node' | 'edge' | 'canvas'
  readonly id?: string
}

/**
 * The test id serves when `data-id` is missing: `rf__node-a` gives `a`.
 */
const idOf = (element: Element, testIdPrefix: string): string =>
  element.getAttribute('data-id') ?? element.getAttribute('data-testid')?.replace(testIdPrefix, '') ?? ''

/** What the pressed element belongs to. Tools, panels and the minimap belong to nothing. */
function findMenuTarget(element: Element): FoundTarget | undefined {
  const node = element.closest('.react-flow__node')
  if (node) return { kind: 'node', id: idOf(node, 'rf__node-') }
  const standIn = element.closest('[data-graph-node-for]')
  if (standIn) return { kind: 'node', id: standIn.getAttribute('data-graph-node-for') ?? '' }
  const edge = element.closest('.react-flow__edge')
  if (edge) return { kind: 'edge', id: idOf(edge, 'rf__edge-') }
  const label = element.closest('[data-graph-edge-label]')
  if (label) return { kind: 'edge', id: label.getAttribute('data-graph-edge-label') ?? '' }
  // Has to come before the test for the canvas, since panels and the minimap lie within
  // `.react-flow` and would pass as empty canvas.
  if (element.closest('.react-flow__panel, .react-flow__minimap, [data-graph-toolbar]')) return undefined
  return element.closest('.react-flow') ? { kind: 'canvas' } : undefined
}

export function resolveMenuTarget(element: Element, { flow, lastPointer }: CanvasLive): MenuTarget | undefined {
  const found = findMenuTarget(element)
  if (!found || !flow) return undefined
  if (found.kind === 'node') {
    const node = flow.getNode(found.id ?? '')
    return node && { kind: isFrameLike(node) ? 'frame' : 'node', node }
  }
  if (found.kind === 'edge') {
    const edge = flow.getEdge(found.id ?? '')
    return edge && { kind: 'edge', edge }
  }
  // The pointer is kept in screen coordinates, while boxes are placed in those of the canvas,
  // which differ once it is panned or zoomed. Without a pointer, `at` is left out.
  return { kind: 'canvas', ...(lastPointer && { at: flow.screenToFlowPosition(lastPointer) }) }
}
