import type { Node } from '@xyflow/react'
import { useState } from 'react'
import { Example } from '../../example'
import { GraphSample, graphOf, type SampleGraph, treeOf } from '../../samples/graph'

export const title = 'Graphs'

const ORDER = graphOf(`
Order placed > Check the stock, Check the address
Check the stock > Pack: all there, Order from the supplier: something is missing
Order from the supplier > Pack: arrived
Check the address > Print the label
Print the label > Pack
Pack > Send
Send > Invoice, Track the parcel
Invoice > Archive
Track the parcel > Archive`)

const TEAMS = treeOf(200, 6)
const NAMED = { nameOf: (node: Node) => String(node.data.label) }

const LEGEND = {
  items: [
    { id: 'step', label: 'Step', swatch: 'dot', tone: 'primary' },
    { id: 'next', label: 'Leads to', directed: true },
    { id: 'part', label: 'Part of the house', swatch: 'area' },
  ],
} as const

const HOUSE: SampleGraph = {
  nodes: [
    { id: 'house', type: 'group', position: { x: 0, y: 0 }, data: {}, width: 400, height: 300 },
    { id: 'shop', type: 'group', position: { x: 20, y: 20 }, parentId: 'house', data: {}, width: 200, height: 100 },
    ...['Counter', 'Storeroom'].map((id) => ({ ...box(id), parentId: 'shop' })),
    { ...box('Office'), parentId: 'house' },
    box('Street'),
  ],
  edges: graphOf(`
Street > Counter
Counter > Storeroom
Office > Counter`).edges,
}

function box(id: string): Node {
  return { id, type: 'card', position: { x: 0, y: 0 }, data: { label: id } }
}

/** Notes and frames that can be written in, moved, resized and removed. */
function Information() {
  const [nodes, setNodes] = useState<readonly Node[]>(() => [
    { ...box('Idea'), position: { x: 60, y: 100 } },
    { ...box('Plan'), position: { x: 340, y: 100 } },
    info('frame', { spec_type: 'info.frame', title: 'This week', count: 2 }, { x: 20, y: 50, width: 560, height: 150 }),
    info('note', { spec_type: 'info.note', text: 'Ask Ada first.' }, { x: 640, y: 60, width: 180, height: 100 }),
    info(
      'closed',
      { spec_type: 'info.frame', title: 'Later', description: 'What can wait', color: 'green', closed: true },
      { x: 640, y: 220, width: 200, height: 110 },
    ),
    info('media', { spec_type: 'info.media', label: 'A film' }, { x: 60, y: 260, width: 180, height: 60 }),
  ])
  const change = (id: string, patch: object) =>
    setNodes((last) => last.map((node) => (node.id === id ? { ...node, data: { ...node.data, ...patch } } : node)))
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
  const { x, y, ...size } = place
  return { id, type: 'info', position: { x, y }, ...size, data }
}

export default () => (
  <>
    <Example title="12 boxes" note="Drag, fold and arrange them, and load the page again.">
      <GraphSample {...ORDER} name="order" canvas={{ chrome: { minimap: { defaultOn: true }, legend: LEGEND } }} />
    </Example>
    <Example title="Notes and frames" note="Press them to write.">
      <Information />
    </Example>
    <Example title="Groups in groups, and a circle">
      <GraphSample {...HOUSE} name="house" />
      <GraphSample {...graphOf('Spring > Summer\nSummer > Autumn\nAutumn > Winter\nWinter > Spring')} name="circle" />
    </Example>
    <Example title="200 boxes" note="They are shown by their names where cards would be too small.">
      <GraphSample {...TEAMS} name="teams" arrangement={NAMED} />
    </Example>
  </>
)
