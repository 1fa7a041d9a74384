import { sharedContext } from '@quendal/kit/shared-context'
import type { Edge } from '@xyflow/react'

/** Whether a line arrives without an arrowhead. */
export type LineArrival = (edge: Edge) => 'none' | undefined

/**
 * Which lines have a head. Of those that end at one handle only one has, or their heads would lie on each other: the
 * first that the rule doesn't refuse.
 */
export function arrowheadPlan(edges: readonly Edge[], rule?: LineArrival): ReadonlySet<string> {
  const taken = new Set<string>()
  const headed = new Set<string>()
  for (const edge of edges) {
    const handle = JSON.stringify([edge.target, edge.targetHandle ?? null])
    if (edge.hidden || taken.has(handle) || rule?.(edge) === 'none') continue
    taken.add(handle)
    headed.add(edge.id)
  }
  return headed
}

/** The lines of this canvas that have an arrowhead. Nothing outside a canvas, where each has its own. */
export const ArrowheadsContext = sharedContext<ReadonlySet<string> | undefined>(
  'quendal.graph-canvas.arrowheads',
  undefined,
)
