/*
 * Runs whole arrangements through `arrangeGraph` with the layout engine, and calls a few of its
 * steps directly where exact numbers are wanted. Graphs are mostly written as text such as 'a>b
 * b>c', arranged, and then judged by what must hold: no overlaps, order along an axis, or
 * positions worked out from the spacing. Two tests spy on the engine that `loadLayoutEngine` hands
 * out, which relies on the arrangement using that same object.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { loadLayoutEngine } from '../engine/load'
import type { GraphNode } from '../graph'
import { GROUP_KIND } from '../node-facts'
import { LAYOUT_PRESETS } from '../presets'
import { boxesOf, chain, graphOf, inOrder, linksOf, overlapping, placesOf, teams, tree } from '../testing/graphs'
import { arrangeGraph } from './arrange-graph'
import { findBackEdges } from './back-edges'
import { groupBoxAround } from './group-members'
import { straightenMainPath } from './main-path'

// A spy left on the shared engine would reach into the tests that come after.
afterEach(() => vi.restoreAllMocks())

const nodeOf = (nodes: readonly GraphNode[], id: string): GraphNode => {
  const node = nodes.find((one) => one.id === id)
  if (!node) throw new Error(`No box ${id}`)
  return node
}

const box = (id: string, x: number, y: number, more: Partial<GraphNode> = {}): GraphNode => ({
  id,
  position: { x, y },
  ...more,
})

const group = (id: string, more: Partial<GraphNode> = {}) => box(id, 0, 0, { type: GROUP_KIND, ...more })

test.for(
  LAYOUT_PRESETS.flatMap(({ id }) => [[id, 'a circle'] as const, [id, 'teams'] as const, [id, 'a flow'] as const]),
)('%s arranges %s', async ([preset, what]) => {
  // The circle also holds a line from c to itself and one to 'gone', a box that is taken out
  // below, so a line with a missing end must not upset the arrangement.
  const graphs = { 'a circle': 'a>b b>c c>a c>c a>gone', teams: teams(6, 5), 'a flow': [...tree(30, 2), 'b9>b27'] }
  const { nodes, sized, edges } = graphOf(graphs[what])
  const known = nodes.filter(({ id }) => id !== 'gone')
  const places = placesOf(await arrangeGraph(known, edges, { preset }))
  expect(overlapping(places, sized)).toEqual([])
  if (what === 'a circle') {
    const [first, last] = ['a', 'c'].map((id) => places.get(id) ?? { x: 0, y: 0 })
    // x and y are added so that one check serves layouts that run right and those that run down.
    expect((last?.x ?? 0) + (last?.y ?? 0)).toBeGreaterThan((first?.x ?? 0) + (first?.y ?? 0))
  }
})

test('lines that close a circle are found, also in a chain of 10,000 boxes', () => {
  const { ids, edges } = graphOf([...chain(10_000), 'b9999>b0', 'b5>b5'])
  // Only the line back to b0 is reported; b5 to itself doesn't count as closing a circle. At this
  // length, a walk that calls itself for each box could run out of stack.
  expect([...findBackEdges(ids, edges)]).toEqual(['["b9999","b0"]'])
})

test('a chain of 10,000 boxes is arranged', async () => {
  const { nodes, edges } = graphOf(chain(10_000))
  // Folding is off, since a folded chain would no longer run along x from end to end.
  const places = placesOf(await arrangeGraph(nodes, edges, { fold: false }))
  expect(inOrder(places, 'x')).toEqual(nodes.map(({ id }) => id))
})

test('groups take the size of what lies in them, from the inside out', async () => {
  const nodes = [
    group('outer'),
    group('inner', { parentId: 'outer' }),
    box('a', 5, 5, { parentId: 'inner' }),
    box('b', 5, 5, { parentId: 'inner' }),
    box('c', 5, 5, { parentId: 'outer' }),
    box('d', 5, 5),
  ]
  const arranged = await arrangeGraph(nodes, linksOf('a>b b>c a>d'))
  const inner = nodeOf(arranged, 'inner')
  const outer = nodeOf(arranged, 'outer')
  expect(nodeOf(arranged, 'a').position).toEqual({ x: 28, y: 64 })
  expect(inner.position).toEqual({ x: 28, y: 64 })
  // 64 above, two boxes of 92 with 90 between them, and 28 below give 366. The width is a box of
  // 240 with 28 on both sides.
  expect(inner.measured).toEqual({ width: 296, height: 64 + 92 + 90 + 92 + 28 })
  // The line from b to c runs between the inner group and c.
  expect(nodeOf(arranged, 'c').position.y).toBe(64 + (inner.height ?? 0) + 90)
  expect(outer.width).toBe((inner.width ?? 0) + 56)
  expect(nodeOf(arranged, 'd').position.x).toBeGreaterThanOrEqual(outer.position.x + (outer.width ?? 0))
})

test.for([
  ['one member', [box('a', 7, 7, { parentId: 'g' })]],
  ['a hidden member', [box('a', 7, 7, { parentId: 'g' }), box('b', 9, 9, { parentId: 'g', hidden: true })]],
] as const)('a group with %s stays as it is inside', async ([, members]) => {
  const arranged = await arrangeGraph([group('g', { width: 500 }), ...members], [])
  expect(nodeOf(arranged, 'g').width).toBe(500)
  expect(nodeOf(arranged, 'a').position).toEqual({ x: 7, y: 7 })
})

test('a group is never smaller than its title needs', () => {
  // 28 + 20 + 28 = 76 wide and 64 + 20 + 28 = 112 high would hold the box; both are raised to the
  // least size, 220 by 140.
  expect(groupBoxAround([{ x: 10, y: 10, width: 20, height: 20 }])).toEqual({ x: -18, y: -54, width: 220, height: 140 })
})

const SCATTERED = [
  group('g', { position: { x: 100, y: 100 }, width: 400, height: 300 }),
  box('inside', 30, 70, { parentId: 'g' }),
  box('also inside', 30, 170, { parentId: 'g' }),
  box('a', 900, 900),
  box('below', 300, 350),
]

test.for([[['a']], [['inside', 'also inside']], [['inside', 'g']]])(
  'arranging %s alone changes nothing',
  async ([ids]) => {
    // `toBe` asks for the very same array. A single id returns at once; the two pairs each come
    // down to the one group g, which has nothing to be arranged against.
    expect(await arrangeGraph(SCATTERED, [], { subset: new Set(ids) })).toBe(SCATTERED)
  },
)

test('a selection is arranged where it stands, clear of all others, with groups as a whole', async () => {
  const arranged = await arrangeGraph(SCATTERED, linksOf('inside>a'), { subset: new Set(['inside', 'a']) })
  const moved = arranged.filter((node, index) => node !== SCATTERED[index])
  expect(moved.map(({ id }) => id)).toEqual(['g', 'a'])
  const [first, second] = moved.map(({ position }) => position)
  // Kept at y 100, g would overlap 'below', which spans 350 to 442. The selection goes down until
  // it starts 48 beneath that, and keeps its x.
  expect(first).toEqual({ x: 100, y: 350 + 92 + 48 })
  expect(second?.x).toBe(100 + 400 + 110)
})

test('the main path reads as one line', async () => {
  const { nodes, edges } = graphOf('a>x a>y a>b b>c c>z c>d')
  const arranged = await arrangeGraph(nodes, edges, { mainPath: ['a', 'b', 'gone', 'c', 'd'], fold: false })
  const heights = ['a', 'b', 'c', 'd'].map((id) => nodeOf(arranged, id).position.y)
  expect(new Set(heights).size).toBe(1)
})

test('a box of the main path that has no room on its line stays where it is', () => {
  const places = new Map([
    ['a', { x: 0, y: 0 }],
    ['b', { x: 300, y: 200 }],
    ['other', { x: 300, y: 100 }],
  ])
  const nodes = [...places.keys()].map((id) => ({ id, width: 100, height: 90 }))
  // On the line at y 0, b would end 10 px above 'other', having passed to its far side. The next
  // check leaves 'other' out of the nodes, and b may move.
  expect(straightenMainPath(places, nodes, ['a', 'b'], 'right').get('b')).toEqual({ x: 300, y: 200 })
  expect(straightenMainPath(places, nodes.slice(0, 2), ['a', 'b'], 'right').get('b')).toEqual({ x: 300, y: 0 })
})

test('lines between two boxes reach the engine once for each height', async () => {
  const layout = vi.spyOn(await loadLayoutEngine(), 'layout')
  const edges = linksOf('a>b a>b a>b')
  const ports = ({ id }: { readonly id: string }) => ({ source: id === 'e0' ? 10 : 50 })
  await arrangeGraph(boxesOf(['a', 'b']), edges, { ports, fold: false })
  // The two lines that leave at 50 become one and the line at 10 stays apart, so each of the two
  // engine runs gets two.
  expect(layout.mock.calls.map(([graph]) => graph.edges?.length)).toEqual([2, 2])
})

test('a failed run fails the arrangement, and the next one works', async () => {
  const { nodes, edges } = graphOf('a>b b>c')
  vi.spyOn(await loadLayoutEngine(), 'layout').mockRejectedValueOnce(new Error('no room'))
  await expect(arrangeGraph(nodes, edges)).rejects.toThrow('no room')
  expect(await arrangeGraph(nodes, edges)).toHaveLength(3)
})

test('nothing is begun for an arrangement that nobody waits for any more', async () => {
  const { nodes, edges } = graphOf('a>b b>c')
  await expect(arrangeGraph(nodes, edges, { signal: AbortSignal.abort() })).rejects.toThrow('abort')
})
