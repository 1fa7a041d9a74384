/*
 * Takes diagrams through the functions behind the canvas without drawing one. `diagramToFlowNodes`
 * and `diagramToFlowEdges` make the boxes and lines of the canvas, `duplicateNode` and
 * `withoutBox` change them, and `flowToDiagram` joins the result with the diagram from before.
 * Other tests check the depths and colours found from the lines, and the room that groups get
 * before the layout.
 */
import { type DiagramSource, normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GROUP_KIND } from '../../layouts/node-facts'
import { roughlyPlaced } from '../flow/rough-places'
import { withoutBox } from '../flow/use-edits'
import { duplicateNode } from './duplicate-node'
import { flowToDiagram } from './from-flow'
import { diagramToFlowEdges, diagramToFlowNodes } from './to-flow'
import { assignDiagramTones, layerDepths } from './tones'

const diagramOf = (source: DiagramSource) => normalizeDiagramSpec(source)
const lines = (text: string) =>
  text.split(' ').map((ends, at) => ({ id: `${at}`, source: ends[0] ?? '', target: ends[1] ?? '' }))

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))
afterEach(() => vi.restoreAllMocks())

// The shortest way counts: in 'ab ac bc', c is at 1 by its direct line and not at 2 by way of b.
// In the ring 'ab ba' both stay at 0, and the line 'aa' does not keep a from being a start.
test.for([
  ['ab bc', 'a0 b1 c2'],
  ['ab ac bc', 'a0 b1 c1'],
  ['ab ba', 'a0 b0 c0'],
  ['aa ab', 'a0 b1 c0'],
])('depths of %s', ([ends = '', depths]) => {
  const found = [...layerDepths(['a', 'b', 'c'], lines(ends))].map(([id, depth]) => `${id}${depth}`)
  expect(found.toSorted().join(' ')).toBe(depths)
})

test('a box has its own colour, or that of its type, or one by its place', () => {
  const tonesOf = (nodes: readonly object[], ends: string, edges = lines(ends)) => {
    const named = nodes.map((node, at) => ({ id: 'abcde'[at] ?? '', ...node }))
    return [...assignDiagramTones(named, edges).nodes.values()].join(' ')
  }
  // The depths are 0, 1, 2 and 2, so c and d share a colour.
  expect(tonesOf([{}, {}, {}, {}], 'ab bc bd')).toBe('emerald amber rose rose')
  // 'yellow' is taken as amber. 'constructor' is a property of plain objects but no colour, so the
  // third box gets the one for its depth.
  expect(tonesOf([{ color: 'yellow' }, { nodeType: 'decision' }, { color: 'constructor' }], 'ab bc')).toBe(
    'amber orange rose',
  )
  // When each box is gray, gray says nothing and the depth decides. Beside a red box, as in the
  // next check, gray is kept as slate.
  expect(tonesOf([{ color: 'gray' }, { color: 'gray' }], 'ab')).toBe('emerald rose')
  expect(tonesOf([{ color: 'gray' }, { color: 'red' }], 'ab')).toBe('slate red')
  expect(tonesOf([{ isGroup: true }, {}], 'ab')).toBe('slate blue')
})

test('what no canvas shows is still there after an edit, also in copies', () => {
  const diagram = diagramOf({
    type: 'pedigree',
    nodes: [
      { id: 'a', label: 'Inga', gender: 'female', birthYear: 1905, metadata: { attributes: ['x'], source: 'church' } },
      { id: 'b', label: 'Olaf' },
    ],
    edges: [
      { id: 'x', source: 'a', target: 'b', relationship: 'marriage' },
      { id: 'x', source: 'b', target: 'a', relationship: 'divorced' },
      { id: 'later', source: 'a', target: 'missing' },
    ],
  })
  const nodes = diagramToFlowNodes(diagram, { editing: true })
  const edges = diagramToFlowEdges(diagram)
  // Two lines share the id 'x', so the second gets one of its own. The line to 'missing' is not
  // drawn, yet it is saved below, after the drawn ones.
  expect(edges.map(({ id }) => id)).toEqual(['x', 'x__dup1'])
  const [inga] = nodes
  if (!inga) throw new Error('There is no first box.')
  // The given id is cut to eight letters and put behind 'n-'. The copy stands 36 further right
  // than its box.
  const { copy, nodes: all } = duplicateNode(inga, nodes, () => '12345678-9')
  expect([copy.id, copy.data.label, copy.position.x - inga.position.x]).toEqual(['n-12345678', 'Inga copy', 36])

  // The copy comes third, behind both boxes. Its id is not in the old diagram, so what it keeps of
  // Inga can only have come with the copied box.
  const saved = flowToDiagram(diagram, all, edges)
  const { attributes } = (saved.nodes[2]?.metadata ?? {}) as { attributes?: unknown }
  expect([saved.nodes[2]?.gender, saved.nodes[2]?.birthYear, attributes]).toEqual(['female', 1905, ['x']])
  expect(saved.edges.map(({ id, relationship }) => `${id} ${relationship}`)).toEqual([
    'x marriage',
    'x__dup1 divorced',
    'later undefined',
  ])
})

test('a diagram that nobody has changed is saved as it was', () => {
  const diagram = diagramOf({
    nodes: [
      { id: 'g', isGroup: true, label: 'Group' },
      { id: 'a', parentId: 'g', label: 'A', shape: 'hexagon', description: 'First', width: 200 },
      { id: 'n', nodeType: 'info.note', label: 'Remember' },
    ],
    edges: [{ id: 'e', source: 'g', target: 'a', label: 'holds', type: 'step', lineStyle: 'dotted', color: 'red' }],
  })
  // Goes there and back without an edit. Whatever got lost on the way would be lost from a diagram
  // at its first save.
  expect(flowToDiagram(diagram, diagramToFlowNodes(diagram), diagramToFlowEdges(diagram))).toEqual(diagram)
})

test('a group stands before the boxes and groups in it', () => {
  const diagram = diagramOf({
    nodes: [
      { id: 'box', parentId: 'inner' },
      { id: 'inner', isGroup: true, parentId: 'outer' },
      { id: 'outer', isGroup: true },
    ],
  })
  const nodes = diagramToFlowNodes(diagram)
  // The boxes are given from the inside out. React Flow needs a parent before its children, so the
  // order has to be turned.
  expect(nodes.map(({ id }) => id)).toEqual(['outer', 'inner', 'box'])
  const inner = nodes.find(({ id }) => id === 'inner')
  // The copy of 'inner' lies in 'outer' as well, but is first put at the front of the list. It has
  // to be sorted in behind its parent again.
  const all = inner ? duplicateNode(inner, nodes).nodes : []
  expect(all.filter(({ type }) => type === GROUP_KIND)[0]?.id).toBe('outer')
})

test('until a diagram is arranged, each group has room for what lies in it', () => {
  const { nodes } = roughlyPlaced(
    diagramOf({
      nodes: [
        { id: 'outer', isGroup: true },
        { id: 'inner', isGroup: true, parentId: 'outer' },
        ...['a', 'b', 'c', 'd'].map((id) => ({ id, parentId: 'inner' })),
      ],
      edges: [
        { source: 'a', target: 'b' },
        { source: 'b', target: 'c' },
      ],
    }),
  )
  const byId = new Map(nodes.map((node) => [node.id, node]))
  // 220 and 90 stand in where a box has no size of its own.
  for (const { id, parentId, position, width = 220, height = 90 } of nodes) {
    const group = byId.get(parentId ?? '')
    if (!group) continue
    // Places count from the corner of the group, so a box at x 40 that is 220 wide needs a group
    // wider than 260.
    const isWithin =
      position.x > 0 &&
      position.y > 0 &&
      position.x + width < (group.width ?? 0) &&
      position.y + height < (group.height ?? 0)
    // The id stands on both sides so that a failure names the box.
    expect([id, isWithin]).toEqual([id, true])
  }
})

test('with a group goes all that lies in it, and the lines to that', () => {
  const diagram = diagramOf({
    nodes: [
      { id: 'outer', isGroup: true },
      { id: 'inner', isGroup: true, parentId: 'outer' },
      { id: 'box', parentId: 'inner' },
      { id: 'a' },
      { id: 'b' },
    ],
    edges: [
      { id: 'gone', source: 'a', target: 'box' },
      { id: 'stays', source: 'a', target: 'b' },
    ],
  })
  // 'box' lies two levels down and goes with 'inner'. The line 'gone' then lacks an end and goes
  // too.
  const left = withoutBox('outer', { nodes: diagramToFlowNodes(diagram), edges: diagramToFlowEdges(diagram) })
  expect([...left.nodes, ...left.edges].map(({ id }) => id)).toEqual(['a', 'b', 'stays'])
})
