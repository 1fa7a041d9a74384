/*
 * Runs the real layout engine on small and very large graphs and checks what comes back: order
 * along an axis, overlaps and crossings. Spies on the engine's layout method show how often it is
 * called, or that it isn't called at all. The graphs are written as short texts such as a>b, which
 * helpers turn into boxes and lines.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { arrangementPreset } from '../presets'
import { chain, graphOf, inOrder, linksOf, overlapping, reversed, sized, tree } from '../testing/graphs'
import { countCrossings } from './crossings'
import { orderBySourceHandles, runEngineWithHandles } from './handles'
import { loadLayoutEngine } from './load'
import { type EngineEdge, runLayoutEngine } from './run'
import { capSpacing, type EngineSettings, SETTING } from './settings'

// The spies sit on the loaded engine itself, so without this their call counts would carry over
// into later tests.
afterEach(() => vi.restoreAllMocks())

const RIGHT = arrangementPreset('flow-right').options
const DOWN = arrangementPreset('flow-down').options

/**
 * Offsets go to the lines in the order of the text; lines beyond the last offset get none.
 */
const withOffsets = (text: string, ...offsets: number[]): EngineEdge[] =>
  linksOf(text).map((edge, index) => ({ ...edge, sourceOffset: offsets[index] }))

// A second run is expected just where lines have handles and the flow goes right.
test.for([
  ['without handles', linksOf('a>b a>c'), RIGHT, 1],
  ['with handles, flowing down', withOffsets('a>b a>c', 20, 60), DOWN, 1],
  ['with handles, flowing right', withOffsets('a>b a>c', 20, 60), RIGHT, 2],
] as const)('a graph %s takes so many runs', async ([, edges, settings, runs]) => {
  const layout = vi.spyOn(await loadLayoutEngine(), 'layout')
  await runEngineWithHandles(sized(['a', 'b', 'c']), edges, settings)
  expect(layout).toHaveBeenCalledTimes(runs)
})

test('boxes stand in the order in which their lines leave the parent', async () => {
  const ids = ['a', 'b', 'c', 'd']
  // The lines leave a at 60 for b, 20 for c and 40 for d, so from the top the order is c, d, b.
  const edges = withOffsets('a>b a>c a>d', 60, 20, 40)
  const down = await runEngineWithHandles(sized(ids), edges, DOWN)
  expect(inOrder(down, 'x').filter((id) => id !== 'a')).toEqual(['c', 'd', 'b'])
  const right = await runEngineWithHandles(sized(ids), edges, RIGHT)
  expect(inOrder(right, 'y').filter((id) => id !== 'a')).toEqual(['c', 'd', 'b'])
  expect(countCrossings(right, sized(ids), edges)).toBe(0)
})

test('only last boxes of one parent change places', () => {
  // Here c has a second parent and b has a child of its own. That leaves d alone, with nothing to
  // change places with, so the places must come back equal.
  const edges = withOffsets('a>b a>c a>d x>c b>e', 60, 20, 40)
  const places = new Map(['a', 'b', 'c', 'd', 'x', 'e'].map((id, index) => [id, { x: index * 300, y: 0 }]))
  expect(orderBySourceHandles(places, sized([...places.keys()]), edges)).toEqual(places)
})

test('lines cross where neither ends on the other', () => {
  const places = new Map([
    ['a', { x: 0, y: 0 }],
    ['b', { x: 0, y: 200 }],
    ['c', { x: 500, y: 0 }],
    ['d', { x: 500, y: 200 }],
  ])
  const nodes = sized([...places.keys()])
  expect(countCrossings(places, nodes, linksOf('a>d b>c'))).toBe(1)
  expect(countCrossings(places, nodes, reversed(linksOf('a>d b>c')))).toBe(1)
  // The lines a>c and b>d run side by side, and a>d shares an end with each of them, which is no
  // crossing. A line from a box to itself and one to a box that isn't there are dropped before
  // counting.
  expect(countCrossings(places, nodes, linksOf('a>c b>d a>d a>a b>gone'))).toBe(0)
})

// Three separate trees with eight boxes in all: each must get a place, not just those under the
// first start.
test('a radial layout places what hangs from each start', async () => {
  const { sized: nodes, edges } = graphOf('a>b a>c d>e d>f g>h')
  const radial: EngineSettings = { [SETTING.algorithm]: 'radial', [SETTING.nodeToNode]: '64' }
  const places = await runLayoutEngine(nodes, edges, radial)
  expect(places.size).toBe(8)
  expect(overlapping(places, nodes)).toEqual([])
})

test('ids may be any text', async () => {
  // Some of these are names that plain objects inherit, others hold quotes and separators; all
  // must come back unchanged as keys. The last has no line, so its place in the row is left out of
  // the check.
  const ids = ['__proto__', 'constructor', 'root', 'n0', 'e0', '"a,b|c"']
  const places = await runLayoutEngine(
    sized(ids),
    linksOf('__proto__>constructor constructor>root root>n0 n0>e0'),
    RIGHT,
  )
  expect(inOrder(places, 'x').filter((id) => id !== '"a,b|c"')).toEqual(ids.slice(0, -1))
})

test.for([
  ['RIGHT', 'x', 1, 10_000, RIGHT],
  ['LEFT', 'x', -1, 10_000, RIGHT],
  ['DOWN', 'y', 1, 10_000, RIGHT],
  ['UP', 'y', -1, 10_000, RIGHT],
  ['RIGHT', 'x', 1, 600, arrangementPreset('branches').options],
] as const)('a chain too long for the engine runs %s', async ([direction, axis, sign, count, options]) => {
  // The extra box has just a line to itself and belongs to no chain, so it is taken out before the
  // order is compared.
  const { ids, sized: nodes, edges } = graphOf([...chain(count), 'alone>alone'])
  const layout = vi.spyOn(await loadLayoutEngine(), 'layout')
  const places = await runLayoutEngine(nodes, edges, { ...options, [SETTING.direction]: direction })
  expect(layout).not.toHaveBeenCalled()
  const order = inOrder(places, axis).filter((id) => id !== 'alone')
  // For LEFT and UP the chain starts at the largest coordinate, so the order is turned round
  // first.
  expect(sign > 0 ? order : order.toReversed()).toEqual(ids.slice(0, -1))
  expect(overlapping(places, nodes)).toEqual([])
})

test('in a very large tree boxes stand over those below them', async () => {
  const { ids, sized: nodes, edges } = graphOf(tree(1200, 4))
  const places = await runLayoutEngine(nodes, edges, DOWN)
  const xOf = (id: string) => places.get(id)?.x ?? Number.NaN
  // A box is astray when its x lies outside the span of its children's. Boxes without children are
  // skipped, as they have no span.
  const astray = ids.filter((id) => {
    const below = edges.filter(({ source }) => source === id).map(({ target }) => xOf(target))
    return below.length > 0 && (xOf(id) < Math.min(...below) || xOf(id) > Math.max(...below))
  })
  expect(astray).toEqual([])
})

test('packed parts get no more room than they need', () => {
  // Values above the cap drop to it, as 110 does to 32, while the smaller 9 stays. Spacings that
  // weren't given appear at 12 and 8, and settings that aren't spacings pass through.
  expect(capSpacing({ [SETTING.betweenLayers]: '110', [SETTING.nodeToNode]: '9', other: 'kept' })).toEqual({
    [SETTING.betweenLayers]: '32',
    [SETTING.nodeToNode]: '9',
    [SETTING.edgeToNode]: '12',
    [SETTING.edgeToEdge]: '8',
    other: 'kept',
  })
})
