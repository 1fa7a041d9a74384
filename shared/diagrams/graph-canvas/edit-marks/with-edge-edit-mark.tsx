import type { EdgeTypes } from '@xyflow/react'
import { MARK_LOOKS, useEditMark } from './marks'

/** What draws a line. */
export type EdgeFace = EdgeTypes[string]

const marked = new WeakMap<EdgeFace, EdgeFace>()

/** The same line, which also shows its edit mark. One line gives one component, since a canvas mounts another anew. */
export function withEdgeEditMark(Edge: EdgeFace): EdgeFace {
  const MarkedEdge: EdgeFace = marked.get(Edge) ?? markedEdge(Edge)
  marked.set(Edge, MarkedEdge)
  return MarkedEdge
}

const markedEdge = (Edge: EdgeFace): EdgeFace =>
  function MarkedEdge(props) {
    const mark = useEditMark('edge', props.id)
    if (!mark) return <Edge {...props} />
    const style = {
      ...props.style,
      stroke: MARK_LOOKS[mark.state].color,
      strokeDasharray: '6 4',
      opacity: mark.state === 'pending_remove' ? 0.5 : 1,
    }
    return <Edge {...props} style={style} />
  }
