/*
 * Checks how a graph is cut into branches, when the engine's own layout is kept, and how packed
 * branches are placed. The tests of whole arrangements run the real engine and compare with its
 * plain result or count its runs. Cutting and line packing are also tested alone, without the
 * engine.
 */
import { expect, test, vi } from 'vitest'
import { runEngineWithHandles } from '../engine/handles'
import { loadLayoutEngine } from '../engine/load'
import { fitZoom, placedBounds } from '../measures'
import { arrangementPreset } from '../presets'
import { graphOf, overlapping, tree } from '../testing/graphs'
import { arrangeWithPacking } from './arrange'
import { splitIntoBranches } from './branches'
import { packInLines } from './lines'

const FRAME = { width: 1280, height: 760 }
const RIGHT = arrangementPreset('flow-right').options
const DOWN = arrangementPreset('flow-down').options

/** One start with so many boxes below it, some of which lead on. */
const fan = (count: number) => Array.from({ length: count }, (_, index) => `a>b${index}`)

// A box that several seeds lead to goes to the first, so d joins b and not c. In the fourth case s
// is the one start and has only a below it, and a single seed gives no split.
test.for([
  ['below its one start', 'a>b a>c b>d c>d a>b', { head: 'a', branches: ['bd', 'c'] }],
  ['by its starts', 'a>b c>b c>d', { branches: ['ab', 'cd'] }],
  ['and what runs in circles', 'a>b a>c x>y y>x', { head: 'a', branches: ['b', 'c', 'xy'] }],
  ['whose lines lead back to the start', 'a>b a>c c>a s>a', undefined],
  ['of one chain', 'a>b b>c', undefined],
] as const)('a graph is cut into branches %s', ([, text, expected]) => {
  const split = splitIntoBranches(graphOf(text).sized, graphOf(text).edges)
  const branches = split?.branches.map((branch) => branch.map(({ id }) => id).join(''))
  expect(split && { ...(split.head && { head: split.head.id }), branches }).toEqual(expected)
})

test.for([
  ['19 boxes', fan(18), RIGHT],
  [
    'a graph of about the frame’s proportions',
    tree(25, 4),
    { ...RIGHT, 'elk.layered.spacing.nodeNodeBetweenLayers': '900' },
  ],
] as const)('%s stay as the engine placed them', async ([, pairs, settings]) => {
  // Two separate ways out are covered: 19 boxes are one too few to pack, and the wide gaps between
  // layers bring the second graph within twice the frame's proportions.
  const { sized, edges } = graphOf(pairs)
  expect(await arrangeWithPacking(sized, edges, settings, FRAME)).toEqual(
    await runEngineWithHandles(sized, edges, settings),
  )
})

test.for([
  ['right', RIGHT, 'x'],
  ['down', DOWN, 'y'],
] as const)('a fan that flows %s is packed beyond its start, and read larger', async ([, settings, axis]) => {
  const { sized, edges } = graphOf(fan(40))
  const packed = await arrangeWithPacking(sized, edges, settings, FRAME)
  const plain = await runEngineWithHandles(sized, edges, settings)
  const zooms = [packed, plain].map((places) => {
    const { width, height } = placedBounds(places, sized)
    return fitZoom(width, height, FRAME)
  })
  expect(zooms[0]).toBeGreaterThan(2 * (zooms[1] ?? 0))
  expect(overlapping(packed, sized)).toEqual([])
  const [start, ...others] = sized.flatMap(({ id }) => packed.get(id) ?? [])
  // The nearest branch begins one card (240 wide or 92 high) and one PACKING_GAP of 32 beyond the
  // start.
  expect(Math.min(...others.map((place) => place[axis]))).toBe((start?.[axis] ?? 0) + (axis === 'x' ? 240 : 92) + 32)
})

test('a large graph that lies nearly whole in one branch is arranged once', async () => {
  // One branch holds 320 of the 322 boxes, more than 0.8 of them, so the plain layout is kept.
  // Since that is the remembered run itself, no other widths are tried and the engine runs once.
  const { sized, edges } = graphOf(['a>alone', 'a>b0', ...tree(320, 2)])
  const layout = vi.spyOn(await loadLayoutEngine(), 'layout')
  await arrangeWithPacking(sized, edges, RIGHT, FRAME)
  const counts = layout.mock.calls.map(([{ children = [] }]) => children.length)
  // The counts are read before this, because restoring the spy also clears its recorded calls.
  layout.mockRestore()
  expect(counts).toEqual([322])
})

test('rows of a cascade step right by parts of the longest one', () => {
  const boxes = Array.from({ length: 3 }, () => ({ width: 1000, height: 100 }))
  // One box to a row is the narrowest choice and scores best in this square frame. Each row steps
  // 200, a fifth of the longest row, so the last one ends at 400 + 1000.
  const packing = packInLines(boxes, { judge: { width: 100, height: 100 }, withHead: (size) => size, isCascade: true })
  expect(packing).toMatchObject({ slots: [{ x: 0 }, { x: 200 }, { x: 400 }], width: 1400 })
})
