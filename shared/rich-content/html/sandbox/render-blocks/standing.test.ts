/*
 * Feeds Standing a series of views, times and drawings, and checks which presses it accepts. Times
 * are plain numbers handed in, and drawing happens only when a test calls `draw`, so the gap
 * between a change and its appearance on the screen can be as long as a test wants. The boundary
 * cases rest on a calm time of 500 ms.
 */
import { expect, test } from 'vitest'
import { Standing } from './standing'
import type { HoleView } from './views'

const box = (y: number, height: number) => ({ x: 0, y, width: 300, height })
const view = (y = 100, more: Partial<HoleView> = {}): HoleView => ({ rect: box(y, 200), ...more })
/** Lies on the block in each of these views. */
const POINT = { x: 50, y: 150 }

/** A block whose picture waits until it is called for. */
function blockIn(first: HoleView) {
  // Standing leaves one callback here until the next drawing. Emptying the list before the
  // callbacks run keeps one that is added meanwhile for the drawing after.
  const waiting: ((now: number) => void)[] = []
  const standing = new Standing(first, (then) => waiting.push(then))
  return {
    standing,
    draw: (now: number) => waiting.splice(0).forEach((then) => void then(now)),
    takes: (pressedAt: number, now = pressedAt) => standing.hasStoodAt(POINT, pressedAt, now),
  }
}

// The point is at y 150. From 60 the block covers it too, but has moved by 40, more than the slack
// of 1. A cover from 250 to 270 misses the point, and a height of 80 from 100 still reaches it.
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
  const { standing, draw, takes } = blockIn(before)
  standing.moved(then, 10_000)
  draw(10_000)
  expect([10_000, 10_499, 10_500].map((now) => takes(now))).toEqual([stands, stands, true])
})

test('a block that the person has scrolled takes a press at once, and one that moves later does not', () => {
  const { standing, takes } = blockIn(view(400))
  // The wheel explains moves for 250 ms. Those after 50 and 100 ms leave no earlier view behind;
  // the one after 400 ms does, and as nothing is drawn, that view still counts as being on the
  // screen.
  standing.scrolled(10_000)
  standing.moved(view(250), 10_050)
  standing.moved(view(), 10_100)
  expect(takes(10_100)).toBe(true)
  standing.moved(view(130), 10_400)
  expect(takes(10_400)).toBe(false)
})

// Here the press may fall anywhere in the block, so the cover at 250 that did no harm to a press
// at 150 now counts.
test.for<[what: string, before: HoleView, takes: boolean]>([
  ['has only grown', view(100, { rect: box(100, 80) }), true],
  ['has moved', view(400), false],
  ['was covered somewhere', view(100, { occluders: [box(250, 20)] }), false],
])('a block that %s takes presses in its frames at once: %#', ([, before, takes]) => {
  const { standing, draw } = blockIn(before)
  standing.moved(view(), 10_000)
  draw(10_000)
  expect([10_499, 10_500].map((now) => standing.hasStoodWhole(now))).toEqual([takes, true])
})

test('another block in the same place has just come', () => {
  const { standing, draw, takes } = blockIn(view())
  standing.came()
  draw(10_000)
  expect([10_499, 10_500].map((now) => takes(now))).toEqual([false, true])
})

test('a press is judged by what was on the screen when it was made, however long the page is busy', () => {
  const { standing, draw, takes } = blockIn(view(400))
  standing.moved(view(), 10_000)
  // 900 ms have passed since the move, but without a drawing the old view has no end yet.
  expect(takes(10_900)).toBe(false)
  draw(11_000)
  standing.moved(view(100.4), 12_000)
  draw(12_000)
  // The view at 400 ended with the drawing at 11,000, so 11,400 is too early and 11,600 is not.
  // The view that ended at 12,000 differs by 0.4 only and holds up neither press.
  expect([11_400, 11_600].map((pressedAt) => takes(pressedAt, 12_100))).toEqual([false, true])
  // This press has waited 4,400 ms, longer than the 4,000 allowed.
  expect(takes(11_600, 16_000)).toBe(false)
})
