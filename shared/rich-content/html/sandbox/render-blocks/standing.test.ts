import { expect, test } from 'vitest'
import { Standing } from './standing'
import type { HoleView } from './views'

const box = (y: number, height: number) => ({ x: 0, y, width: 300, height })
const view = (y = 100, more: Partial<HoleView> = {}): HoleView => ({ rect: box(y, 200), ...more })
/** Lies on the block in each of these views. */
const POINT = { x: 50, y: 150 }

test.for<[what: string, before: HoleView, then: HoleView, stands: boolean]>([
  ['that was somewhere else', view(400), view(), false],
  ['that has moved another button under the pointer', view(60), view(), false],
  ['that has been made wider', view(100, { rect: { ...box(100, 200), width: 250 } }), view(), false],
  ['that was cut here', view(100, { clip: box(200, 100) }), view(), false],
  ['that something else covered here', view(100, { occluders: [box(140, 20)] }), view(), false],
  ['that something else covered further down', view(100, { occluders: [box(250, 20)] }), view(), true],
  ['that has grown', view(100, { rect: box(100, 80) }), view(), true],
  ['that moved by a rounding', view(100.4), view(), true],
])('a block %s takes a press at once: %#', ([, before, then, stands]) => {
  const standing = new Standing(before)
  standing.moved(then, 10_000)
  expect([10_000, 10_499, 10_500].map((now) => standing.hasStoodAt(POINT, now))).toEqual([stands, stands, true])
})

test('a block that the person has scrolled takes a press at once, and one that moves later does not', () => {
  const standing = new Standing(view(400))
  standing.scrolled(10_000)
  standing.moved(view(250), 10_050)
  standing.moved(view(), 10_100)
  expect(standing.hasStoodAt(POINT, 10_100)).toBe(true)
  standing.moved(view(130), 10_400)
  expect(standing.hasStoodAt(POINT, 10_400)).toBe(false)
})

test('a press that a busy page hears late counts from when it was made', () => {
  const standing = new Standing(view(400))
  standing.moved(view(), 10_000)
  expect([10_100, 10_500].map((pressedAt) => standing.hasStoodAt(POINT, pressedAt))).toEqual([false, true])
  standing.moved(view(100.4), 14_000)
  expect([10_100, 10_500].map((pressedAt) => standing.hasStoodAt(POINT, pressedAt))).toEqual([false, true])
})

test('another block in the same place has just come', () => {
  const standing = new Standing(view())
  standing.came(10_000)
  expect([10_499, 10_500].map((now) => standing.hasStoodAt(POINT, now))).toEqual([false, true])
})
