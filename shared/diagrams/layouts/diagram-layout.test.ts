/*
 * Checks how a diagram's wishes become a preset and engine settings, how family trees fall into
 * rows, and how a direction is read from places. Most cases are pure calls on small tables; the
 * one with couples runs the whole layout.
 */
import { expect, test } from 'vitest'
import {
  inferFlowDirection,
  layoutDiagram,
  pedigreeGenerationRows,
  specLayoutPreset,
  verticalFromSideways,
} from './diagram-layout'
import type { GraphNode } from './graph'
import { boxesOf, linksOf } from './testing/graphs'

// A named core wins over type and direction. The direction "constructor" finds no entry, as the
// lookup is a Map and inherits no such key.
test.for([
  [{ core: 'compact', type: 'orgchart', direction: 'BT' }, 'compact', {}],
  [
    { direction: 'LR', algorithm: 'grid' },
    'flow-right',
    { 'elk.algorithm': 'rectpacking', 'elk.spacing.nodeNode': '48', 'elk.aspectRatio': '1.6' },
  ],
  [{ algorithm: 'radial' }, 'flow-right', { 'elk.algorithm': 'radial', 'elk.spacing.nodeNode': '64' }],
  [{ type: 'orgchart', direction: 'BT' }, 'branches', { 'elk.direction': 'UP', 'elk.spacing.nodeNode': '72' }],
  [{ direction: 'TB', algorithm: 'flow' }, 'flow-down', { 'elk.direction': 'DOWN' }],
  [{ direction: 'RL' }, 'flow-right', { 'elk.direction': 'LEFT' }],
  [{ direction: 'constructor' }, 'flow-right', {}],
] as const)('%o asks for a preset', ([request, preset, engineSettings]) => {
  expect(specLayoutPreset(request)).toEqual({ preset, engineSettings })
})

const person = (id: string, generation?: number): GraphNode => ({
  id,
  position: { x: 5, y: 7 },
  height: 92,
  data: { generation },
})

// Rows are 92 + 80 = 172 apart. Generations 3, 1, 2, 2 take rows 2, 0, 1, 1. An unknown generation
// counts as 0 and so stands above 1, but with a single generation or none known the old y of 7
// stays.
test.for([
  ['several generations', [3, 1, 2, 2], [344, 0, 172, 172]],
  ['one generation', [2, 2], [7, 7]],
  ['a person of no known generation', [1, undefined], [172, 0]],
  ['nobody of a known one', [undefined, undefined], [7, 7]],
] as const)('a family of %s', ([, generations, heights]) => {
  const people = generations.map((generation, index) => person(`p${index}`, generation))
  expect(pedigreeGenerationRows(people).map(({ position }) => position)).toEqual(heights.map((y) => ({ x: 5, y })))
})

test('couples of a family stand in one row, whatever line joins them', async () => {
  const people = [person('mother', 1), person('father', 1), person('child', 2)]
  const edges = linksOf('mother>father mother>child father>child')
  // Turns the line between the parents into a couple's line, which is left out of the layout, so
  // it can't push the father a row below the mother.
  const marriage = { ...edges[0], data: { relationship: 'marriage' } } as (typeof edges)[number]
  const placed = await layoutDiagram(people, [marriage, ...edges.slice(1)], { type: 'pedigree', direction: 'TB' })
  const [mother, father, child] = placed.map(({ position }) => position)
  expect([mother?.y, father?.y, child?.y]).toEqual([0, 0, 172])
  expect(mother?.x).not.toBe(father?.x)
})

const diagram = (places: Record<string, [number, number]>, text: string, more = {}) => ({
  nodes: Object.entries(places).map(([id, [x, y]]) => ({ id, position: { x, y } })),
  edges: linksOf(text) as never,
  type: 'flowchart',
  ...more,
})

// The larger total distance picks the axis and the sign of the sum picks the way: from 9, 90 to 0,
// 0 is 9 across and 90 up, hence BT. A tie goes to the vertical, and lines without both ends count
// for nothing.
test.for([
  [diagram({ a: [9, 90], b: [0, 0] }, 'a>b'), 'BT'],
  [diagram({ a: [9, 0], b: [0, 0] }, 'a>b'), 'RL'],
  [diagram({ a: [0, 0], b: [9, 9] }, 'a>b'), 'TB'],
  [diagram({ a: [0, 0] }, 'a>gone', { layout: { direction: 'LR' } }), 'LR'],
  [diagram({}, '', { type: 'timeline' }), 'LR'],
  [diagram({}, ''), 'TB'],
] as const)('%o flows %s', ([given, direction]) => {
  expect(inferFlowDirection(given)).toBe(direction)
})

test('a diagram whose boxes stand below one another does not flow sideways', () => {
  const nodes = boxesOf(['a', 'b', 'c'])
  expect(verticalFromSideways(nodes, linksOf('a>b'), 'RL')).toBe('TB')
  // A line to a box that isn't there gives no distance, and without distances the stated direction
  // holds.
  expect(verticalFromSideways(nodes, linksOf('a>gone'), 'RL')).toBe('RL')
  // One joined box that stands aside is enough to keep the flow sideways, even though a and b are
  // still in one column.
  const aside = nodes.map((node) => (node.id === 'c' ? { ...node, position: { x: 40, y: 0 } } : node))
  expect(verticalFromSideways(aside, linksOf('a>b b>c'), 'LR')).toBe('LR')
})
