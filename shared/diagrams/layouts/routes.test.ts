/*
 * Pins the geometry of side choice, detours and rounded paths with exact numbers. Boxes are 100 by
 * 100, so each expected coordinate can be worked out by hand from the stub, clearance and corner
 * radius in the routes module.
 */
import { expect, test } from 'vitest'
import type { Box } from './graph'
import { backEdgeSides, detourRoute, type RouteEnds, roundedPolylinePath } from './routes'

const boxAt = (x: number, y: number): Box => ({ x, y, width: 100, height: 100 })

// Touching counts as behind: a target that ends at 200 meets a source that starts at 200 and gets
// a route, while one that ends at 201 does not.
test.for([
  ['right', boxAt(200, 0), boxAt(100, 50), { sx: 250, sy: 0, tx: 150, ty: 50, sourceSide: 'top', targetSide: 'top' }],
  ['right', boxAt(200, 0), boxAt(101, 0), undefined],
  ['left', boxAt(0, 0), boxAt(100, 0), { sx: 50, sy: 0, tx: 150, ty: 0, sourceSide: 'top', targetSide: 'top' }],
  [
    'bottom',
    boxAt(0, 200),
    boxAt(0, 0),
    { sx: 100, sy: 250, tx: 100, ty: 50, sourceSide: 'right', targetSide: 'right' },
  ],
  ['top', boxAt(0, 0), boxAt(0, 99), undefined],
] as const)('a line that leaves on the %s, from %o to %o', ([side, source, target, ends]) => {
  expect(backEdgeSides(side, source, target)).toEqual(ends)
})

const SIDEWAYS: RouteEnds = { sx: 0, sy: 0, tx: 400, ty: 0, sourceSide: 'right', targetSide: 'left' }
const DOWN: RouteEnds = { sx: 0, sy: 0, tx: 0, ty: 400, sourceSide: 'bottom', targetSide: 'top' }

test('a line runs round a box in its way, on the first of two lanes that are as near', () => {
  // Grown by 14, the box spans -64 to 64, and lanes lie 14 further out at -78 and 78. Both are
  // equally near, and the stable sort keeps the one added first.
  expect(detourRoute(SIDEWAYS, [boxAt(150, -50)])).toEqual({
    path: 'M 0 0 L 14 0 Q 22 0 22 -8 L 22 -70 Q 22 -78 30 -78 L 370 -78 Q 378 -78 378 -70 L 378 -8 Q 378 0 386 0 L 400 0',
    labelX: 200,
    labelY: -78,
  })
  expect(detourRoute(DOWN, [boxAt(-50, 150)])).toMatchObject({ labelX: -78, labelY: 200 })
})

// The second box starts at 0 once grown, and running along an edge is no hit. In the third case
// the line's stub ends inside a grown box, so no lane can be reached.
test.for([
  ['without boxes', []],
  ['past a box', [boxAt(150, 14)]],
  ['where no lane is free', [boxAt(0, -50), boxAt(150, -50)]],
])('a line keeps its plain way %s', ([, boxes]) => {
  expect(detourRoute(SIDEWAYS, boxes as Box[])).toBeUndefined()
})

// The middle stretch is 10 long, so its corners get radius 5 instead of 8 and meet halfway.
test.for([
  [
    [
      [0, 0],
      [9, 3],
    ],
    'M 0 0 L 9 3',
  ],
  [
    [
      [0, 0],
      [40, 0],
      [40, 10],
      [80, 10],
    ],
    'M 0 0 L 35 0 Q 40 0 40 5 L 40 5 Q 40 10 45 10 L 80 10',
  ],
] as const)('%o as a path', ([points, path]) => {
  expect(roundedPolylinePath(points.map(([x, y]) => ({ x, y })))).toBe(path)
})
