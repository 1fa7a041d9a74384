/*
 * Checks planning, arranging and folding of sections on small graphs written as text. The planning
 * and chain tests need no layout engine, while the folding tests first run it to get the flat
 * layout that foldLongFlow may replace. Sized boxes are all 240 by 92, which the exact widths and
 * heights below rest on.
 */
import { expect, test } from 'vitest'
import { runEngineWithHandles } from '../engine/handles'
import { placedBounds } from '../measures'
import { arrangementPreset } from '../presets'
import { chain, graphOf, inOrder, linksOf, overlapping, sized } from '../testing/graphs'
import { arrangeInSections } from './arrange'
import { chainOrder, foldLongFlow } from './fold'
import { planSections } from './plan'

const WIDE = { width: 1280, height: 760 }
const NARROW = { width: 380, height: 700 }
const RIGHT = arrangementPreset('flow-right').options

// One line runs past each possible cut, so nearness to the even places decides: cuts after stages
// 3 and 7, counted from 0.
test('a chain is cut into even sections', () => {
  const { sized: nodes, edges } = graphOf(chain(12))
  const plan = planSections(nodes, edges, { width: 1200, height: 700 })
  expect(plan.sections.map((section) => section.length)).toEqual([4, 4, 4])
})

test('a graph is cut where the fewest lines run', () => {
  // Three lines run past the middle, which lies after d, and one past the stage before it.
  const { sized: nodes, edges } = graphOf('a>b b>c c>d d>e e>f f>g g>h d>f d>g')
  const plan = planSections(nodes, edges, { width: 800, height: 560 })
  expect(plan.sections.map((section) => section.join(''))).toEqual(['abc', 'defgh'])
})

test.for([
  ['columns', 'x'],
  ['rows', 'y'],
  ['cascade', 'y'],
] as const)('sections in %s follow one another, and boxes without lines follow them', async ([direction, axis]) => {
  // The line from a box to itself brings that box into the graph without joining it to another.
  // With the 24 boxes of the chain that makes 25.
  const { sized: nodes, edges } = graphOf([...chain(24), 'alone>alone'])
  const places = await arrangeInSections(nodes, edges, WIDE, { directions: [direction] })
  expect(places.size).toBe(25)
  expect(overlapping(places, nodes)).toEqual([])
  expect(inOrder(places, axis).at(-1)).toBe('alone')
})

// With no lines there are no sections, so the grid starts at the origin.
test('boxes without any line fill a grid', async () => {
  const nodes = sized(['a', 'b', 'c', 'd', 'e', 'f'])
  const places = await arrangeInSections(nodes, [], WIDE, { directions: ['columns'] })
  expect(places.get('a')).toEqual({ x: 0, y: 0 })
  expect(overlapping(places, nodes)).toEqual([])
})

// The order in which lines are written does not matter. The fourth case has the right number of
// lines and a single start, but the walk from a ends at b and misses the loop of c and d. The last
// has fewer than two boxes.
test.for([
  ['a>b b>c', 'abc'],
  ['b>c a>b', 'abc'],
  ['a>b a>c', undefined],
  ['a>b c>d d>c', undefined],
  ['a>a', undefined],
] as const)('%s as a chain', ([text, order]) => {
  expect(chainOrder(graphOf(text).ids, linksOf(text))?.join('')).toBe(order)
})

/**
 * Returns the layout before folding as well, so that a test can compare the two; the width and
 * height belong to the result.
 */
const folded = async (pairs: readonly string[], frame: { width: number; height: number }) => {
  const { sized: nodes, edges } = graphOf(pairs)
  const layout = await runEngineWithHandles(nodes, edges, RIGHT)
  const places = await foldLongFlow(nodes, edges, RIGHT, frame, layout)
  return { places, layout, nodes, ...placedBounds(places, nodes) }
}

test('in a narrow frame a chain becomes one stack', async () => {
  const { places, width, height } = await folded(chain(10), NARROW)
  // One box wide, and ten boxes of 92 with nine gaps of 56 between them: 1424 high.
  expect([width, height]).toEqual([240, 10 * 92 + 9 * 56])
  expect(inOrder(places, 'y')).toEqual(Array.from({ length: 10 }, (_, index) => `b${index}`))
})

test('in a wide frame a chain becomes rows', async () => {
  const { places, nodes, width, layout } = await folded(chain(16), WIDE)
  expect(width).toBeLessThan(placedBounds(layout, nodes).width / 2)
  expect(overlapping(places, nodes)).toEqual([])
})

// The second way through c means this is no chain, so the engine's stages give the order. Just the
// two ends are checked, since c may stand at more than one place between them.
test('in a narrow frame any other flow is stacked in the order of its stages', async () => {
  const { places, width, nodes } = await folded([...chain(8), 'b0>c', 'c>b7'], NARROW)
  expect(width).toBe(240)
  expect(overlapping(places, nodes)).toEqual([])
  const order = inOrder(places, 'y')
  expect([order[0], order.at(-1)]).toEqual(['b0', 'b7'])
})

// The short chain is already large enough to read. In the other, b0 has two lines out, so it is no
// chain, and a flow to the right that branches is stacked only in a narrow or upright frame.
test.for([
  ['that can be read', chain(3), WIDE],
  ['that branches in a wide frame', [...chain(16), 'b0>c'], WIDE],
] as const)('a flow %s is not folded', async ([, pairs, frame]) => {
  const { places, layout } = await folded(pairs, frame)
  // Compares identity, not content: an unfolded flow gives back the very map that was passed in.
  expect(places).toBe(layout)
})
