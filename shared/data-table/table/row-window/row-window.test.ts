/*
 * Checks the arithmetic of the row window with rows of 20 pixels: which range is drawn, where
 * opened parts push later rows, and how kept rows split the gaps.
 */
import { expect, test } from 'vitest'
import { rowWindow, stretchesOf } from './drawn-rows'
import { heightOfRows, rowAtHeight, topOfRow } from './row-heights'

const plain = (count: number, opened: [number, number][] = []) => ({ count, rowHeight: 20, opened: new Map(opened) })

// At 1010, rows 50 to 55 are in view; six more on each side give 44 to 62, the end not included.
test.for([
  [0, 100, { from: 0, to: 11 }],
  [1010, 100, { from: 44, to: 62 }],
  [1e9, 100, { from: 989, to: 1000 }],
  [-5, 0, { from: 0, to: 7 }],
] as const)('scrolled by %i, in a box of %i', ([offset, height, range]) => {
  expect(rowWindow(plain(1000), { offset, height })).toEqual(range)
})

test('an opened row takes its room', () => {
  // Out of order on purpose: the heights mustn't depend on the order of the map.
  const heights = plain(10, [
    [5, 50],
    [2, 100],
  ])
  expect([heightOfRows(heights), topOfRow(heights, 3), topOfRow(heights, 6)]).toEqual([350, 160, 270])
  expect([59, 60, 159, 160, 219, 220, 269, 270, 999].map((top) => rowAtHeight(heights, top))).toEqual([
    2, 2, 2, 3, 5, 5, 5, 6, 9,
  ])
})

test('a row that has to stay is drawn in its place', () => {
  // 45 is in the range already and 200 is beyond the last row, so neither adds a stretch.
  expect(stretchesOf(plain(100), { from: 40, to: 50 }, [2, 45, 99, 200])).toEqual([
    { kind: 'gap', from: 0, height: 40 },
    { kind: 'rows', from: 2, to: 3 },
    { kind: 'gap', from: 3, height: 740 },
    { kind: 'rows', from: 40, to: 50 },
    { kind: 'gap', from: 50, height: 980 },
    { kind: 'rows', from: 99, to: 100 },
  ])
  expect(stretchesOf(plain(0), { from: 0, to: 0 }, [0])).toEqual([])
})
