import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { arrowheadPlan } from '../../graph-canvas/lines/line-arrival'
import { isCouple, markerOf } from '../elements/elements'

interface MarkerEnds {
  readonly start: boolean
  readonly end: boolean
}

/** At which ends each line has a head, in the order of the lines. Of lines that arrive at one place only one has. */
export function edgeMarkerEnds({
  edges,
  renderHints,
}: Pick<DiagramSpec, 'edges' | 'renderHints'>): readonly MarkerEnds[] {
  const markers = edges.map((edge) => (isCouple(edge.relationship) || renderHints.hideArrows ? 'none' : markerOf(edge)))
  // Two lines can have one id.
  const planned = edges.map(({ source, target }, index) => ({ id: String(index), source, target }))
  const headed = arrowheadPlan(planned, ({ id }) =>
    ['end', 'both'].includes(markers[Number(id)] ?? '') ? undefined : 'none',
  )
  return markers.map((marker, index) => ({
    start: marker === 'start' || marker === 'both',
    end: marker === 'both' || (marker === 'end' && headed.has(String(index))),
  }))
}
