/*
 * Draws graphs written as text: an order with branches that meet again, groups within groups, and
 * a circle. The texts become nodes and edges through `graphOf`, while the house lists its nodes by
 * hand, because a text of arrows does not say which box lies in which group. The names given to
 * the samples tell their canvases apart.
 */
import type { Node } from '@xyflow/react'
import { Example } from '../../example'
import { GraphSample, graphOf, type SampleGraph } from '../../samples/graph'

export const title = 'Graphs'

/**
 * A line leads from one box to one or more others, parted by commas; the words after a colon
 * belong to that one arrow. A name that comes again, such as Pack, means the same box.
 */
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

const LEGEND = {
  items: [
    { id: 'step', label: 'Step', swatch: 'dot', tone: 'primary' },
    { id: 'next', label: 'Leads to', directed: true },
    { id: 'part', label: 'Part of the house', swatch: 'area' },
  ],
} as const

/**
 * React Flow wants a parent before its children in the list, and reads a child's position from the
 * parent's corner. The shop at 20, 20 with a width of 200 thus ends at 220 of the house's 400. The
 * edges name the boxes by id, so both spellings must agree.
 */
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

/**
 * Has to stay a function declaration: `HOUSE` calls it while the module loads, before this line is
 * reached, and a `const` would throw there.
 */
function box(id: string): Node {
  return { id, type: 'card', position: { x: 0, y: 0 }, data: { label: id } }
}

export default () => (
  <>
    <Example title="12 boxes" note="Drag, fold and arrange them, and load the page again.">
      <GraphSample {...ORDER} name="order" canvas={{ chrome: { minimap: { defaultOn: true }, legend: LEGEND } }} />
    </Example>
    <Example title="Groups in groups, and a circle">
      <GraphSample {...HOUSE} name="house" />
      <GraphSample {...graphOf('Spring > Summer\nSummer > Autumn\nAutumn > Winter\nWinter > Spring')} name="circle" />
    </Example>
  </>
)
