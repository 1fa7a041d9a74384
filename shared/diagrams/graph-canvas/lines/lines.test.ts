/*
 * Checks the plain functions behind lines without a canvas: reading paths, finding points on them,
 * placing labels, choosing arrowheads and styling strokes.
 */
import { expect, test } from 'vitest'
import { edgeLineStyle } from './edge-line-style'
import { arrowheadPlan } from './line-arrival'
import { pathPoints, pointAlongLine } from './path-points'
import { type LabelCandidate, placeEdgeLabels } from './place-edge-labels'

// Lowercase commands count as absolute, and further pairs after `M` draw lines. Numbers without a
// known command give nothing, and a point that lacks its y is dropped.
test.for([
  ['M0,0 L10,0 10,5', '0 0, 10 0, 10 5'],
  ['m 0 0 l 1e1 0', '0 0, 10 0'],
  ['M0 0 20 0', '0 0, 20 0'],
  ['H 3 V 4', ''],
  ['C 1 1 2 2 3 3', ''],
  ['M0 0 L5', '0 0'],
] as const)('the path %s', ([path, points]) => {
  expect(
    pathPoints(path)
      .map(({ x, y }) => `${x} ${y}`)
      .join(', '),
  ).toBe(points)
})

test('curves end where they lead to', () => {
  // The start is point 0 and each curve adds 12, so the first curve ends at index 12.
  const points = pathPoints('M0 0 Q 10 0 10 10 C 10 20 20 20 20 10')
  expect(points.at(12)).toEqual({ x: 10, y: 10 })
  expect(points.at(-1)).toEqual({ x: 20, y: 10 })
})

// The line is 20 long: 0.75 of it is 15, which is 10 across and 5 down. Parts outside 0 to 1 are
// held at the ends.
test.for([
  [0.5, { x: 10, y: 0 }],
  [0.75, { x: 10, y: 5 }],
  [7, { x: 10, y: 10 }],
  [-1, { x: 0, y: 0 }],
] as const)('at %d of a line', ([part, point]) => {
  expect(pointAlongLine(pathPoints('M0 0 L10 0 L10 10'), part)).toEqual(point)
})

const label = (id: string, path = 'M0 0 L400 0'): LabelCandidate => ({ id, path, width: 100, height: 20, dot: 12 })
const WALL = { x: -50, y: -50, width: 500, height: 100 }

test('labels stand beside each other, then become dots, and then wait', () => {
  const placed = placeEdgeLabels(
    ['a', 'b', 'c', 'd'].map((id) => label(id)),
    [],
  )
  const looks = [...placed].map(([id, { x, folded }]) => `${id} ${x}${folded ? ' dot' : ''}`)
  // `a` covers 150 to 250, so `b` and `c` fit only at 0.18 and 0.82 of 400. No whole place is left
  // for `d`, but its dot fits at 136, between 122 and 150.
  expect(looks).toEqual(['a 200', 'b 72', 'c 328', 'd 136 dot'])
  expect(placeEdgeLabels([label('a')], [WALL]).get('a')).toMatchObject({ folded: true, hidden: true })
  expect(placeEdgeLabels([label('a')], [], { foldAll: true }).get('a')).toMatchObject({ folded: true, hidden: false })
  expect(placeEdgeLabels([label('a', 'H 3')], []).size).toBe(0)
})

test('one line at each handle has a head', () => {
  const line = (id: string, target: string, targetHandle?: string) => ({ id, source: 's', target, targetHandle })
  const edges = [
    line('a', 'x'),
    line('b', 'x'),
    line('c', 'x', 'top'),
    line('d', 'y'),
    { ...line('e', 'z'), hidden: true },
  ]
  expect([...arrowheadPlan(edges)]).toEqual(['a', 'c', 'd'])
  // A refused line doesn't use up its handle, so `b` gets the head in place of `a`.
  expect([...arrowheadPlan(edges, ({ id }) => (id === 'a' ? 'none' : undefined))]).toEqual(['b', 'c', 'd'])
})

test('a failed line is red, also while it is pending', () => {
  const failed = edgeLineStyle({ tone: 'info', pending: true, run: 'failed' })
  expect(failed).toMatchObject({ stroke: 'hsl(var(--destructive))', opacity: 0.9, strokeDasharray: '4 4' })
  expect(edgeLineStyle({ pattern: 'constructor' })).not.toHaveProperty('strokeDasharray')
  expect(edgeLineStyle({ color: 'url(https://example.com/#a)' }).stroke).toBe('hsl(var(--muted-foreground))')
})
