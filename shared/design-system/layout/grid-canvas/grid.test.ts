/*
 * Checks the layout functions behind the grid canvas on plain boxes, without drawing anything.
 * Layouts are written and compared as short texts, so a whole grid fits on one line. Two plain
 * row-by-row layouts serve as the reference that the real functions must match on many generated
 * grids. The other tests are small worked cases for cells, narrow grids and lines.
 */
import { expect, test } from 'vitest'
import { boxesCollide, clampBox, compactGrid, type GridBox, inReadingOrder, nudgeBox, placeBox } from './boxes'
import { phoneGrid, reflowGrid, resolveGridCanvas } from './canvas'
import { drawnLines, insertLines, lineAt, packLines, stepLines } from './lines'

/** Boxes written as "x,y w×h". */
const boxesOf = (...texts: string[]): GridBox[] =>
  texts.map((text, index) => {
    const [x = 0, y = 0, w = 1, h = 1] = text.split(/[, ×]/).map(Number)
    // Ids go by position, a to h; a ninth box would get an empty one.
    return { id: 'abcdefgh'.charAt(index), x, y, w, h }
  })
const textsOf = (boxes: readonly GridBox[]) => boxes.map(({ x, y, w, h }) => `${x},${y} ${w}×${h}`)

// A box over the edge keeps its width and moves left: x 11 with w 3 becomes x 9, as 9 + 3 = 12.
// Where limits clash the maximum wins, so minW 5 and maxW 3 give 3.
test.for([
  ['too wide and outside', { x: -3, y: -1, w: 99, h: 0 }, { x: 0, y: 0, w: 12, h: 1 }],
  ['pulled in', { x: 11, y: 2.4, w: 3, h: 2 }, { x: 9, y: 2, w: 3, h: 2 }],
  ['no numbers', { x: Number.NaN, y: Infinity, w: Number.NaN, h: Infinity, minW: 2 }, { x: 0, y: 0, w: 2, h: 1 }],
  ['limits at odds', { x: 0, y: 0, w: 9, h: 9, minW: 5, maxW: 3, maxH: 4 }, { w: 3, h: 4 }],
] as const)('%s', ([, box, expected]) => expect(clampBox(box, 12)).toMatchObject(expected))

// The layouts as they are defined: row by row.
function compactByRows(boxes: readonly GridBox[]): GridBox[] {
  const placed: GridBox[] = []
  const free = (box: GridBox) => !placed.some((other) => boxesCollide(other, box))
  for (const box of inReadingOrder(boxes)) {
    let { y } = box
    // Rises one row at a time, so a box stops below the first one in its way and cannot jump into
    // a gap above it.
    while (y > 0 && free({ ...box, y: y - 1 })) y -= 1
    // The 0 only lets the loop begin. It ends when findIndex gives -1, that is, when nothing
    // collides any more.
    for (let hit = 0; hit >= 0; ) {
      hit = placed.findIndex((other) => boxesCollide(other, { ...box, y }))
      const other = placed[hit]
      if (other) y = other.y + other.h
    }
    placed.push({ ...box, y })
  }
  return boxes.map(({ id }) => placed.find((box) => box.id === id) as GridBox)
}

function reflowByRows(boxes: readonly GridBox[]): GridBox[] {
  const placed: GridBox[] = []
  // The search for the next box starts at the row of the last one, so gaps in earlier rows stay
  // empty.
  let row = 0
  for (const box of inReadingOrder(boxes)) {
    // From 12 columns to 4: widths 1 to 3 become 1, 4 to 6 become 2, and wider ones miss the table
    // and take all 4.
    const w = [0, 1, 1, 1, 2, 2, 2][box.w] ?? 4
    const spots = Array.from({ length: 400 }, (_, spot) => ({ ...box, w, x: spot % 4, y: row + Math.floor(spot / 4) }))
    const spot = spots.find((each) => each.x + w <= 4 && !placed.some((other) => boxesCollide(other, each))) as GridBox
    placed.push(spot)
    row = spot.y
  }
  return boxes.map(({ id }) => placed.find((box) => box.id === id) as GridBox)
}

test('layouts worked out from the tiles are those found row by row', () => {
  // A fixed seed gives the same grids on each run, so a failure can be repeated.
  let seed = 7
  const upTo = (most: number) => {
    seed = (seed * 48_271) % 2_147_483_647
    return seed % most
  }
  for (let round = 0; round < 300; round++) {
    // The largest x is 8 and the largest width 4, so no box crosses column 12. The reference does
    // not clamp, and would differ if one did.
    const boxes = boxesOf(...Array.from({ length: 8 }, () => `${upTo(9)},${upTo(9)} ${1 + upTo(4)}×${1 + upTo(4)}`))
    expect(textsOf(compactGrid(boxes))).toEqual(textsOf(compactByRows(boxes)))
    expect(textsOf(reflowGrid(boxes, 12, 4))).toEqual(textsOf(reflowByRows(boxes)))
  }
})

test('a stored row or height of any size is laid out at once', () => {
  const items = boxesOf('0,1000000000000 2×2', '0,5 2×1000000000000', '0,1000000000000 4×1')
  const { lg, sm } = resolveGridCanvas(items.map(({ id, ...box }) => ({ id, lg: box })))
  // Box b rises to row 0, a rests right below it, and c goes two rows further down, below a.
  expect(textsOf(lg)).toEqual(['0,1000000000000 2×2', '0,0 2×1000000000000', '0,1000000000002 4×1'])
  expect(textsOf(sm)).toEqual(['1,0 1×2', '0,0 1×1000000000000', '2,0 2×1'])
})

test.for([
  ['down', false, ['0,1 2×1', '0,0 2×1', '4,0 1×1']],
  ['right', false, ['1,0 2×1', '0,1 2×1', '4,0 1×1']],
  ['right', true, ['0,0 3×1', '0,1 2×1', '4,0 1×1']],
  ['down', true, ['0,0 2×2', '0,2 2×1', '4,0 1×1']],
  ['up', false, ['0,0 2×1', '0,1 2×1', '4,0 1×1']],
] as const)('%s (resize: %s) moves a box by one cell', ([direction, resize, expected]) => {
  expect(textsOf(nudgeBox(boxesOf('0,0 2×1', '0,1 2×1', '4,0 1×1'), 'a', direction, 12, resize))).toEqual(expected)
})

test('a moved box pushes others down, and never the other way round', () => {
  const boxes = boxesOf('0,0 4×2', '0,2 4×2', '0,4 4×2')
  expect(textsOf(placeBox(boxes, 'c', { y: 0 }, 12))).toEqual(['0,2 4×2', '0,4 4×2', '0,0 4×2'])
  expect(placeBox(boxes, 'gone', { y: 0 }, 12)).toEqual(boxes)
})

test('boxes without a narrow placement follow below the others', () => {
  const [a, b, c] = boxesOf('0,0 3×1', '3,0 3×1', '6,0 7×1') as [GridBox, GridBox, GridBox]
  const entries = [{ box: a }, { box: b, sm: { x: 2, y: 3, w: 9, h: 2 } }, { box: c }]
  // Only b has a narrow place. Its width of 9 is cut to 4 and it rises to row 0; a and c follow
  // from row 2, and c is too wide to stand beside a.
  expect(textsOf(phoneGrid(entries, 12, 4))).toEqual(['0,2 1×1', '0,0 4×2', '0,3 4×1'])
})

test('in lines boxes flow like words, and change places', () => {
  const boxes = packLines(boxesOf('0,0 6×3', '6,0 4×1', '0,1 3×1', '0,2 99×1'), 12)
  expect(textsOf(boxes)).toEqual(['0,0 6×1', '6,0 4×1', '0,1 3×1', '0,2 12×1'])
  // With c before b the first line holds 6 + 3 columns, and 4 more would make 13, so b wraps.
  expect(textsOf(stepLines(boxes, 'c', -1, 12))).toEqual(['0,0 6×1', '0,1 4×1', '6,0 3×1', '0,2 12×1'])
  expect(textsOf(stepLines(boxes, 'a', -1, 12))).toEqual(textsOf(boxes))
  // Column 2.5 lies before the middle of a, which is 3, so b goes first.
  expect(textsOf(insertLines(boxes, 'b', 0, 2.5, 12))).toEqual(['4,0 6×1', '0,0 4×1', '0,1 3×1', '0,2 12×1'])
})

// A height between two lines belongs to the upper one, and only below the lowest bottom, 100, does
// a new line begin.
test.for([
  [-5, 0],
  [59, 0],
  [69, 1],
  [100, 1],
  [101, 2],
])('at a height of %d px lies line %d', ([height, line]) => {
  const tiles = [
    { line: 0, top: 0, bottom: 40 },
    { line: 0, top: 4, bottom: 30 },
    { line: 1, top: 60, bottom: 100 },
  ]
  expect(lineAt(drawnLines(tiles), height ?? 0)).toBe(line)
})
