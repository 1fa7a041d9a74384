/*
 * Checks chooseSpot on bare boxes, with no page involved. A table pins exact spots for typical
 * scenes, one test covers the whole viewport with a target, and a last one runs generated scenes
 * and checks only the rules that must hold in all of them. Every tip is 80 by 24 in a viewport of
 * 1000 by 700, with a gap of 6.
 */
import { expect, test } from 'vitest'
import { type Box, boxAt, overlaps } from './boxes'
import { chooseSpot } from './choose-spot'
import type { TipScene } from './layout'
import { runsAmong } from './target-runs'

const SIZE = { width: 80, height: 24 }
const VIEWPORT = { width: 1000, height: 700 }

const box = (left: number, top: number, width: number, height: number) => boxAt(left, top, { width, height })

/**
 * One finder answers for both pressable and hit targets. The scene is spread last, so a row can
 * override any default, and a scene that asks for a side gets no runs, just as in placeTip.
 */
function place(trigger: Box, targets: readonly Box[], scene: Partial<TipScene> = {}) {
  const under = (covering: Box) => targets.find((target) => overlaps(target, covering))
  const runs = scene.asked ? {} : runsAmong(trigger, targets)
  return chooseSpot({
    trigger,
    side: 'top',
    asked: false,
    runs,
    size: SIZE,
    gap: 6,
    viewport: VIEWPORT,
    pressableUnder: under,
    hitUnder: under,
    ...scene,
  })
}

const BUTTON = box(500, 300, 30, 30)
/**
 * Gives the trigger and its two neighbours as a pair, to be spread into a row of the table. The
 * three items touch, at 270, 300 and 330.
 */
const menuAt = (left: number) => [box(left, 300, 200, 30), [box(left, 270, 200, 30), box(left, 330, 200, 30)]] as const
const TOOLBAR = [box(466, 300, 30, 30), box(534, 300, 30, 30)]

// For the lone button the middle is 515, so the left is 515 - 40 = 475 and the top 300 - 6 - 24 =
// 270. With the pointer at y 30, the tip below moves from 34 + 6 = 40 to 30 + 20 = 50.
test.for([
  ['alone, centred above', BUTTON, [], {}, ['top', 475, 270]],
  ['at the top edge, below', box(500, 4, 30, 30), [], {}, ['bottom', 475, 40]],
  ['below, clear of the pointer', box(500, 4, 30, 30), [], { pointer: { x: 515, y: 30 } }, ['bottom', 475, 50]],
  ['in a corner, 8 px from the edge', box(0, 300, 30, 30), [], {}, ['top', 8, 270]],
  ['in a menu on the left, towards the middle', ...menuAt(100), {}, ['right', 306, 303]],
  ['in a menu on the right, towards the middle', ...menuAt(700), {}, ['left', 614, 303]],
  ['in a toolbar under other buttons, below', BUTTON, [...TOOLBAR, box(400, 262, 300, 30)], {}, ['bottom', 475, 336]],
  [
    'hemmed in, slid past the one above',
    BUTTON,
    [...TOOLBAR, box(450, 262, 40, 30), box(0, 334, 1000, 60)],
    {},
    ['top', 496, 270],
  ],
  ['on a wide row, at the pointer', box(100, 300, 800, 30), [], { pointer: { x: 200, y: 310 } }, ['top', 160, 270]],
  [
    'on a tall card, just above the pointer',
    box(100, 100, 300, 400),
    [],
    { pointer: { x: 200, y: 400 } },
    ['top', 160, 358],
  ],
  ['asked for the left', BUTTON, [], { side: 'left', asked: true }, ['left', 414, 303]],
  ['asked for a left without room', box(20, 300, 30, 30), [], { side: 'left', asked: true }, ['right', 56, 303]],
  ['asked for a side where neither fits', box(20, 300, 960, 30), [], { side: 'left', asked: true }, ['top', 460, 270]],
] as const)('%s', ([, trigger, targets, scene, [side, left, top]]) => {
  expect(place(trigger, targets, scene)).toEqual({ side, left, top, covers: false })
})

// With no pointer all pointer distances are 0, so the last resort keeps the first candidate,
// centred above.
test('a tip that cannot avoid every target says so', () => {
  expect(place(BUTTON, [box(0, 0, 1000, 700)])).toEqual({ side: 'top', left: 475, top: 270, covers: true })
})

test('among scattered targets a tip stays on screen, and covers one only when it says so', () => {
  let seed = 1
  // A fixed seed makes every run draw the same scenes; an added or reordered call changes all that
  // follow. The product stays far below the largest exact integer, and results run from 0 to most
  // - 1.
  const upTo = (most: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % most
  }
  // The inner draw is 0 about one time in four, which then allows the large size; the other boxes
  // stay under 120 by 40.
  const scatter = () => box(upTo(900), upTo(620), 20 + upTo(upTo(4) ? 100 : 500), 20 + upTo(upTo(4) ? 20 : 300))
  const faults = Array.from({ length: 2000 }).flatMap((_, round) => {
    const [trigger, targets] = [scatter(), Array.from({ length: upTo(80) }, scatter)]
    // Two rounds in three have a pointer. Triggers are at least 20 px each way, so it always lies
    // inside.
    const pointer = round % 3 ? { x: trigger.left + upTo(20), y: trigger.top + upTo(20) } : undefined
    const { left, top, covers } = place(trigger, targets, { pointer })
    // Rounding to whole pixels may take half of one.
    const covered = targets.some((target) => overlaps(target, boxAt(left, top, SIZE, -0.5)))
    // The far limits are 1000 - 8 - 80 = 912 and 700 - 8 - 24 = 668.
    const onScreen = left >= 8 && top >= 8 && left <= 912 && top <= 668
    return onScreen && (covers || !covered) ? [] : [{ round, left, top }]
  })
  expect(faults).toEqual([])
})
