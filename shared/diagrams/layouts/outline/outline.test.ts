/*
 * Checks which graphs count as outlines, how links become trees, how rows break into columns and
 * how whole arrangements sit in a frame. Graphs come from short pairs such as a>b, and the exact
 * places expected follow from the card sizes and the spacing. Covered areas are judged by
 * keepOutZoom, which gives no zoom when a box would touch one.
 */
import { expect, test } from 'vitest'
import type { Frame } from '../graph'
import { fitZoom, placedBounds } from '../measures'
import { graphOf, overlapping, sized, teams } from '../testing/graphs'
import { arrangeOutline, type OutlineShape } from './arrange'
import { forestOf, isOutlineForest } from './forest'
import { keepOutZoom } from './keep-out'
import { type OutlineRow, splitRowsIntoColumns, treeSpacing } from './rows'

const WIDE = { width: 1280, height: 760 }
const SHAPES: readonly OutlineShape[] = ['columns', 'rows', 'packed']

/**
 * The 20 leaves on d0 keep the box count and the share of leaves high enough, so that depth alone
 * decides: d8 is 8 steps down and passes, d9 is 9 and fails.
 */
const deep = (levels: number) => [
  ...Array.from({ length: levels }, (_, level) => `d${level}>d${level + 1}`),
  ...Array.from({ length: 20 }, (_, leaf) => `d0>l${leaf}`),
]

// In the eight chains, 8 leaves times 3 is 24, below the 32 boxes. In the circle, x and y have one
// parent each, so it is the step limit that turns them down.
test.for([
  ['a root with teams', teams(5, 6), true],
  ['19 boxes', teams(2, 8), false],
  ['eight levels', deep(8), true],
  ['nine levels', deep(9), false],
  ['a box with two parents', [...teams(5, 6), 't0>t1p1'], false],
  [
    'few last boxes',
    Array.from({ length: 8 }, (_, at) => [`a${at}>b${at}`, `b${at}>c${at}`, `c${at}>d${at}`]).flat(),
    false,
  ],
  ['a circle', [...teams(5, 6), 'x>y', 'y>x'], false],
] as const)('%s as an outline: %s', ([, pairs, expected]) => {
  const { ids, edges } = graphOf(pairs)
  expect(isOutlineForest(ids, edges)).toBe(expected)
})

// Were b>b kept, b would have two parents. In the last case neither x nor y is a root, so the walk
// meets 2 of 4 boxes.
test.for([
  ['a>b a>c a>b b>b', { roots: ['a'], children: { a: ['b', 'c'] } }],
  ['a>b c>d', { roots: ['a', 'c'], children: { a: ['b'], c: ['d'] } }],
  ['a>c b>c', undefined],
  ['a>b x>y y>x', undefined],
] as const)('the trees of %s', ([text, expected]) => {
  const forest = forestOf(graphOf(text).ids, graphOf(text).edges)
  expect(forest && { roots: forest.roots, children: Object.fromEntries(forest.children) }).toEqual(expected)
})

test('spacing follows the height of the cards', () => {
  // 45 % of 92 rounds to 41 and is held at 32; a quarter of that makes the column gap 32 + 8.
  expect(treeSpacing(92)).toEqual({ rowGap: 13, indent: 32, columnGap: 40 })
})

test('a head moves to the next column with its team', () => {
  const row = (id: string, depth: number, opensTeam = false): OutlineRow => ({
    id,
    depth,
    opensTeam,
    width: 100,
    height: 10,
  })
  // Adding b would bring the first column to 30, over 22. It may not end on head, so head moves
  // along to 100 + 5. Depth counts anew in each column, so c starts at its column's edge, 105 +
  // 120 + 5.
  const rows = [row('a', 1), row('head', 1, true), row('b', 2), row('c', 2)]
  const { at, width } = splitRowsIntoColumns(rows, 22, { indent: 20, rowGap: 0, columnGap: 5 })
  expect(Object.fromEntries(at)).toEqual({
    a: { x: 0, y: 0 },
    head: { x: 105, y: 0 },
    b: { x: 125, y: 10 },
    c: { x: 230, y: 0 },
  })
  expect(width).toBe(330)
})

test.for(SHAPES)('a root with 30 people in 5 teams, as %s', (shape) => {
  const { sized: nodes, edges } = graphOf(teams(5, 5))
  const places = arrangeOutline(nodes, edges, { shape, frame: WIDE }) ?? new Map()
  expect(places.size).toBe(31)
  expect(overlapping(places, nodes)).toEqual([])
  expect(places.get('root')).toEqual({ x: 0, y: 0 })
  const head = places.get('t2') ?? { x: 0, y: 0 }
  const people = Array.from({ length: 5 }, (_, person) => places.get(`t2p${person}`)?.x - head.x)
  expect(people[0]).toBe(32)
  const { width, height } = placedBounds(places, nodes)
  expect(fitZoom(width, height, WIDE)).toBeGreaterThan(0.45)
})

test('an outline that cannot be read whole fits the width at a readable size', () => {
  const { sized: nodes, edges } = graphOf(teams(300, 4))
  const { width } = placedBounds(arrangeOutline(nodes, edges, { shape: 'rows', frame: WIDE }) ?? new Map(), nodes)
  expect(width).toBeGreaterThan(1000)
  // Any wider, and fitting the width would take a zoom below 0.85.
  expect(width).toBeLessThanOrEqual(1280 / 0.85)
})

const arranged = (shape: OutlineShape, frame: Frame) => {
  const { sized: nodes, edges } = graphOf(teams(6, 6))
  const at = arrangeOutline(nodes, edges, { shape, frame }) ?? new Map()
  const { width, height } = placedBounds(at, nodes)
  return { at, zoom: keepOutZoom({ at, width, height }, new Map(nodes.map((node) => [node.id, node])), frame) }
}

test('columns keep clear of what covers a corner of the frame', () => {
  const frame: Frame = { ...WIDE, keepOut: [{ x: 880, y: 560, width: 400, height: 200 }] }
  expect(arranged('columns', frame).zoom).toBeGreaterThan(0.3)
})

test('where nothing keeps clear, the frame counts as lower', () => {
  // The strip spans the full width from y 360 down. A layout is centred on y 380, so its lowest
  // box always touches the strip.
  const frame: Frame = { ...WIDE, keepOut: [{ x: 0, y: 360, width: 1280, height: 400 }] }
  expect(arranged('packed', frame)).toEqual({ at: arranged('packed', { ...WIDE, height: 360 }).at, zoom: undefined })
})

test('what is no tree is no outline, and an empty one is empty', () => {
  expect(
    arrangeOutline(sized(['a', 'b', 'c']), graphOf('a>c b>c').edges, { shape: 'rows', frame: WIDE }),
  ).toBeUndefined()
  // Empty input gives an empty map; undefined is kept for what is no tree.
  expect(arrangeOutline([], [], { shape: 'rows', frame: WIDE })?.size).toBe(0)
})
