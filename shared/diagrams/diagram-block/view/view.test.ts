/*
 * Checks the geometry of the view as plain numbers, without a canvas: where a diagram opens, how
 * far it moves away from the tools in a corner, which boxes begin a sideways one, and what a pinch
 * does to the view. The cases for openings each change a few facts of one shared base.
 */
import { Position } from '@xyflow/react'
import { expect, test } from 'vitest'
import { clearOfCorners, openingViewport, sidewaysFirstColumn } from './opening-viewport'
import { pinchedViewport } from './pinch-zoom'

const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })

/**
 * Unchanged, these facts describe a wide diagram in a narrow frame. Filling the height takes 500 /
 * 300 = 1.67, which is below both four times the contained 0.5 and the largest zoom of 2, so x is
 * 300 - 600 * 1.67 = -700.
 */
const facts = {
  bounds: box(0, 0, 1200, 300),
  width: 600,
  height: 500,
  contained: { zoom: 0.5, x: 0, y: 100 },
  presentation: null,
  minZoom: 0.1,
  padding: 0,
  readableOpening: false,
  firstRank: box(0, 0, 200, 80),
  sideways: undefined,
  workspace: false,
}

const shown = (changes: Partial<typeof facts> | object) => {
  const { x, y, zoom } = openingViewport({ ...facts, ...changes })
  return [x, y, zoom].map((value) => Math.round(value * 100) / 100)
}

// The last case, traced: at 0.85 the width is 1020, more than the frame holds, so the right end
// stands 12 px inside it: 600 - 12 - 1020 = -432. The height of 255 fits and is centred: (500 -
// 255) / 2 = 122.5.
test.for([
  ['narrow frames are filled', {}, [-700, 0, 1.67]],
  ['a frame of 640 px is not narrow', { width: 640 }, [0, 100, 0.5]],
  ['a frame without a width', { width: 0 }, [0, 100, 0.5]],
  ['a tab of its own', { workspace: true }, [0, 100, 0.5]],
  ['what can be read whole', { bounds: box(0, 0, 500, 300), readableOpening: true }, [0, 100, 0.5]],
  [
    'what can almost be read whole is seen whole',
    { contained: { zoom: 0.75, x: 1, y: 2 }, bounds: box(0, 0, 200, 640), readableOpening: true },
    [1, 2, 0.75],
  ],
  ['a long diagram opens at its top', { bounds: box(0, 0, 200, 3000), readableOpening: true }, [215, 12, 0.85]],
  [
    'one that flows upwards opens at its bottom',
    { bounds: box(0, 0, 200, 3000), firstRank: box(0, 2900, 200, 100), readableOpening: true },
    [215, -2062, 0.85],
  ],
  [
    'one that flows to the left opens at its right',
    { readableOpening: true, sideways: { firstColumn: box(1000, 0, 200, 300), from: 'right' } },
    [-432, 122.5, 0.85],
  ],
] as const)('%s', ([, changes, view]) => {
  expect(shown(changes)).toEqual(view)
})

test('no box of the first view lies under the zoom buttons, if a small move helps', () => {
  const corners = [box(0, 440, 180, 40)]
  // With a gap of 60, a box begins every 120 px; with none, the nine boxes form one unbroken
  // strip.
  const column = (gap: number) => Array.from({ length: 9 }, (_, row) => box(0, row * (60 + gap), 100, 60))
  const movedBy = (y: number, gap: number) => clearOfCorners({ x: 0, y, zoom: 1 }, column(gap), corners, 12).y - y
  // The fourth box ends 12 px below the upper edge of the buttons, or begins there. Without gaps there is no way out.
  expect([movedBy(32, 60), movedBy(80, 60), movedBy(32, 0)]).toEqual([-12, 40, 0])
})

test('the first column of a sideways diagram is that of its boxes outside of groups', () => {
  const node = (id: string, x: number, y: number, sourcePosition = Position.Right) => ({
    id,
    position: { x, y },
    data: {},
    sourcePosition,
    measured: { width: 100, height: 40 },
  })
  const row = [node('a', 0, 0), node('b', 4, 100), node('c', 300, 0)]
  const edges = [{ id: 'e', source: 'a', target: 'c' }]
  // The boxes at x 0 and 4 count as one column, hence the width of 104. Their source side, right,
  // outweighs the 'TB' that is passed.
  expect(sidewaysFirstColumn(row, edges, 'TB')).toEqual({ firstColumn: box(0, 0, 104, 140), from: 'left' })
  const column = [node('a', 0, 0), node('c', 0, 200)]
  expect(sidewaysFirstColumn(column, edges, 'LR')).toBeUndefined()
  expect(sidewaysFirstColumn([node('a', 0, 0, Position.Bottom)], [], 'LR')).toBeUndefined()
})

test('what lies between two fingers stays there', () => {
  const start = { distance: 100, middle: { x: 50, y: 50 }, viewport: { x: 0, y: 0, zoom: 1 } }
  const limits = { minZoom: 0.5, maxZoom: 2 }
  const now = { distance: 400, middle: { x: 60, y: 50 } }
  // The fingers ask for a zoom of 4, which is held at 2. The point under them then gives x = 60 -
  // 50 * 2 = -40.
  expect(pinchedViewport(start, now, limits)).toEqual({ x: -40, y: -50, zoom: 2 })
})
