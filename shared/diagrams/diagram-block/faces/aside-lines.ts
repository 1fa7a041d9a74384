import type { Edge, Node } from '@xyflow/react'
import type { LineArrival } from '../../graph-canvas/lines/line-arrival'
import { absoluteBox, nodesById } from '../../layouts/node-facts'
import { BOX_KINDS, type DiagramEdgeData } from '../elements/elements'
import { asideEnds, sideOf } from './line-shape'

const isMeasured = ({ measured, width, height }: Node) =>
  Boolean((measured?.width ?? width) && (measured?.height ?? height))

function flowSideOf({ sourcePosition, type, data }: Node) {
  if (sourcePosition) return sideOf(sourcePosition)
  return type === BOX_KINDS.person || data.diagramType === 'orgchart' ? 'bottom' : 'right'
}

/** The lines that don't run with the flow. They have heads of their own, wherever other lines arrive. */
export function asideLines(nodes: readonly Node[], edges: readonly Edge[]): ReadonlySet<string> {
  const byId = nodesById(nodes)
  const aside = edges.filter(({ source, target }) => {
    const from = byId.get(source)
    const to = byId.get(target)
    if (!from || !to || from === to || !isMeasured(from) || !isMeasured(to)) return false
    return asideEnds(flowSideOf(from), absoluteBox(from, byId), absoluteBox(to, byId)) !== undefined
  })
  return new Set(aside.map(({ id }) => id))
}

/**
 * Lines that arrive at one place share one head. This says which of them can't have it: those without a head at that
 * end, and those that don't run with the flow.
 */
export const backEdgeArrowRule =
  (aside: ReadonlySet<string>): LineArrival =>
  ({ id, source, target, data }) => {
    const { marker, hideArrows } = (data ?? {}) as DiagramEdgeData
    const hasNoHead = hideArrows === true || marker === 'none' || marker === 'start'
    return hasNoHead || (source !== target && aside.has(id)) ? 'none' : undefined
  }
