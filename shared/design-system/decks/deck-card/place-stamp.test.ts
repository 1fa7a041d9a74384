/*
 * Checks placeStamp with a card inside a larger frame, by rebuilding the stamp's box from the
 * answered point and measuring what it overlaps.
 */
import { expect, test } from 'vitest'
import { overlapArea } from './boxes'
import { placeStamp } from './place-stamp'

const box = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom })
const FRAME = box(0, 0, 1000, 700)
const CARD = box(300, 100, 700, 600)
const SIZE = { w: 100, h: 40 }

/**
 * The answered point is the stamp's centre, so half of SIZE lies on each side of it.
 */
const stampAt = ({ x, y }: { x: number; y: number }) => box(x - 50, y - 20, x + 50, y + 20)

test.for([
  ['nothing in the way', [], { x: 1, y: 0 }],
  ['a text across the card', [box(320, 110, 680, 300)], { x: 1, y: 0 }],
  ['the whole card taken', [CARD], { x: -1, y: 0 }],
  ['downwards', [box(300, 500, 700, 600)], { x: 0, y: 1 }],
] as const)('%s: the stamp is free and clear', ([, avoid, vector]) => {
  const place = placeStamp(vector, SIZE, CARD, avoid, FRAME)
  expect([place.free, ...avoid.map((each) => overlapArea(stampAt(place), each))]).toEqual([true, ...avoid.map(() => 0)])
})

test('without any room it covers as little as it can, outside the card', () => {
  // The obstacle fills the frame, so no place can be free and the fallback search has to keep off
  // the card.
  const place = placeStamp({ x: 1, y: 0 }, SIZE, CARD, [FRAME], FRAME)
  expect([place.free, overlapArea(stampAt(place), CARD)]).toEqual([false, 0])
})
