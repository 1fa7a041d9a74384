/*
 * Keeps a handful of cards, notes and frames in state and lets them be edited on the canvas. The
 * state holds plain data; on each render every node gets its own callbacks, which write back into
 * that state by id. A change therefore runs from the canvas through the callback to the state, and
 * returns as new nodes.
 */
import type { Node } from '@xyflow/react'
import { useState } from 'react'
import { Example } from '../../example'
import { GraphSample } from '../../samples/graph'

export const title = 'Graphs: notes and frames'

/** Notes and frames that can be written in, moved, resized and removed. */
function Information() {
  // The frame reaches from 20 to 580 across and from 50 to 200 down, so both cards begin inside
  // it. The helpers below are ready by then, since this runs at the first render and not while the
  // module loads.
  const [nodes, setNodes] = useState<readonly Node[]>(() => [
    { ...card('Idea'), position: { x: 60, y: 100 } },
    { ...card('Plan'), position: { x: 340, y: 100 } },
    info('frame', { spec_type: 'info.frame', title: 'This week', count: 2 }, { x: 20, y: 50, width: 560, height: 150 }),
    info('note', { spec_type: 'info.note', text: 'Ask Ada first.' }, { x: 640, y: 60, width: 180, height: 100 }),
    info(
      'closed',
      { spec_type: 'info.frame', title: 'Later', description: 'What can wait', color: 'green', closed: true },
      { x: 640, y: 220, width: 200, height: 110 },
    ),
    info('media', { spec_type: 'info.media', label: 'A film' }, { x: 60, y: 260, width: 180, height: 60 }),
  ])
  // The patch is laid over the old data one level deep: a new `title` leaves `spec_type` and
  // `color` as they were. Working from the last state keeps two changes in a row from undoing each
  // other.
  const change = (id: string, patch: object) =>
    setNodes((last) => last.map((node) => (node.id === id ? { ...node, data: { ...node.data, ...patch } } : node)))
  // The callbacks are added here and not stored, so the state stays free of functions. Cards get
  // them too.
  const editable = nodes.map((node) => ({
    ...node,
    data: {
      ...node.data,
      onChange: (patch: object) => change(node.id, patch),
      onRemove: () => setNodes((last) => last.filter(({ id }) => id !== node.id)),
    },
  }))
  return <GraphSample nodes={editable} edges={[]} arrangement={{ defaultArrangement: 'own' }} />
}

const info = (
  id: string,
  data: Record<string, unknown>,
  place: { x: number; y: number; width: number; height: number },
): Node => {
  // Takes the corner out of the place; what remains is the width and height, which React Flow
  // expects on the node itself and not in its position.
  const { x, y, ...size } = place
  return { id, type: 'info', position: { x, y }, ...size, data }
}

const card = (id: string): Node => ({ id, type: 'card', position: { x: 0, y: 0 }, data: { label: id } })

export default () => (
  <Example title="Notes and frames" note="Press them to write. Drag a frame by its title.">
    <Information />
  </Example>
)
