/*
 * Checks the plain logic behind a live canvas, without drawing one: regrouping after a drag,
 * merging a new graph into the live boxes, and telling a person's moves of the view from others.
 * Identity is checked as well as content, since an unchanged object spares a new drawing.
 */
import type { Node } from '@xyflow/react'
import { expect, test } from 'vitest'
import { mergeLiveNodes, regroupAfterDrag } from './live-nodes'
import { ViewMoves } from './moves'

const node = (id: string, x: number, y: number, more: Partial<Node> = {}): Node => ({
  id,
  position: { x, y },
  data: {},
  ...more,
})
const group = (id: string, x: number, y: number, more: Partial<Node> = {}) =>
  node(id, x, y, { type: 'group', width: 400, height: 400, ...more })

/**
 * Inner lies at 50, 50 in outer, so its corner is at 150, 150 on the canvas.
 */
const OUTER = group('outer', 100, 100)
const INNER = group('inner', 50, 50, { parentId: 'outer', width: 300, height: 300 })

// Places are relative to the parent. Leaving inner, 300, 0 becomes 450, 150; entering it, 200, 200
// becomes 50, 50.
test.for([
  ['out of its group', node('a', 900, 0, { parentId: 'outer' }), undefined, { x: 1000, y: 100 }],
  ['onto the innermost group', node('a', 200, 200), 'inner', { x: 50, y: 50 }],
  ['out of a group in a group', node('a', 300, 0, { parentId: 'inner' }), undefined, { x: 450, y: 150 }],
] as const)('a box dragged %s stays where it is seen', ([, box, parentId, position]) => {
  const nodes = regroupAfterDrag([box, OUTER, INNER], new Set(['a']))
  // The dragged box was given first and comes last, because the library wants parents before their
  // children.
  expect(nodes.map(({ id }) => id)).toEqual(['outer', 'inner', 'a'])
  expect(nodes[2]).toMatchObject({ position })
  expect(nodes[2]?.parentId).toBe(parentId)
})

test('boxes that stay in their groups stay the same list', () => {
  const nodes = [OUTER, node('a', 10, 10, { parentId: 'outer' })]
  expect(regroupAfterDrag(nodes, new Set(['a', 'outer']))).toBe(nodes)
})

test('a graph made anew leaves alone what a person drags, and what has not changed', () => {
  const measured = { width: 200, height: 50 }
  const same = node('same', 0, 0, { measured, selected: true })
  const dragged = node('dragged', 70, 70, { dragging: true, measured })
  const [first, second, third] = mergeLiveNodes(
    [same, dragged, node('resized', 0, 0, { width: 100, height: 50 })],
    [node('same', 0, 0), node('dragged', 0, 0, { data: { label: 'New' } }), node('resized', 0, 0, { width: 300 })],
  )
  expect(first).toBe(same)
  expect(second).toMatchObject({ position: { x: 70, y: 70 }, dragging: true, measured, data: { label: 'New' } })
  // The new width wins, and the height that the new graph leaves out is kept.
  expect(third).toMatchObject({ width: 300, height: 50 })
})

test('a size that the new graph gives a box as a style is not hidden by the one it had', () => {
  const [merged] = mergeLiveNodes([node('a', 0, 0, { width: 300 })], [node('a', 0, 0, { style: { width: 200 } })])
  expect(merged?.width).toBeUndefined()
})

test('a move is the person’s after a press, while a box is held, or with an event of its own', () => {
  // The clock is passed in, so that time moves only where the test says so.
  let now = 0
  const moves = new ViewMoves(() => now)
  // A second begin during a move gives undefined, as nothing new has begun.
  expect([moves.begin(false), moves.begin(false), moves.end(false)]).toEqual([false, undefined, false])
  expect([moves.begin(true), moves.begin(false), moves.end(false)]).toEqual([true, undefined, true])
  moves.mark()
  expect(moves.begin(false)).toBe(true)
  now = 9000
  // The running move stays the person's until its end, but by now the press is too old for the
  // next one.
  expect([moves.end(false), moves.begin(false), moves.end(false)]).toEqual([true, false, false])
  moves.hold()
  now = 20_000
  expect([moves.begin(false), moves.end(false), moves.begin(false)]).toEqual([true, true, true])
  moves.release()
  expect([moves.end(false), moves.begin(false)]).toEqual([true, false])
})
