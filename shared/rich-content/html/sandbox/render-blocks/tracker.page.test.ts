/*
 * Runs the tracker in a real page, since it depends on layout, hit testing and animation frames. A
 * hole lies in a small scrolling box, the tests move, cover, scroll or remove it, and each view
 * that the tracker posts is collected in `posted`. Views that come by themselves are polled for;
 * `refresh` measures without waiting.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { renderBlockTracker } from './tracker'
import type { HoleView } from './views'

const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })

let posted: [string, HoleView][]
let hole: HTMLElement

function add(parent: Element, style: string): HTMLElement {
  const element = Object.assign(document.createElement('div'), { style })
  parent.append(element)
  onTestFinished(() => element.remove())
  return element
}

/** The page in its text form is what runs in frames. */
const track = () => {
  // Built from its text, the function sees no imports or constants of its module, so a use of one
  // fails here as it would in a frame.
  const start = new Function(`return ${renderBlockTracker}`)() as typeof renderBlockTracker
  const tracker = start(window, (holeId, view) => posted.push([holeId, view]))
  onTestFinished(() => tracker.stop())
  return tracker
}
const frames = async (count: number) => {
  for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame)
}

beforeEach(() => {
  posted = []
  // The box is 100 high and the hole lies from 20 to 60, so at first the clip equals the whole
  // rect.
  const scroller = add(document.body, 'position:fixed;left:0;top:0;width:200px;height:100px;overflow:auto')
  hole = add(scroller, 'margin-top:20px;width:100px;height:40px')
  add(scroller, 'height:1000px')
})

test('a hole is told once, and again when it moves by half a pixel', async () => {
  const tracker = track()
  tracker.add('one', hole)
  await expect
    .poll(() => posted)
    .toEqual([['one', { rect: box(0, 20, 100, 40), clip: box(0, 20, 100, 40), occluders: [] }]])
  hole.style.transform = 'translateX(0.3px)'
  tracker.refresh()
  await frames(3)
  expect(posted).toHaveLength(1)
  // The step from 0.3 is only 0.3, but the comparison is with the last posted view at 0, and 0.6
  // passes the limit of half a pixel.
  hole.style.transform = 'translateX(0.6px)'
  await expect.poll(() => posted.at(-1)?.[1].rect).toEqual(box(0.6, 20, 100, 40))
})

test('what lies over a hole is told, and what is scrolled out of view', async () => {
  const tracker = track()
  add(document.body, 'position:fixed;left:0;top:0;width:400px;height:30px;background:red')
  tracker.add('one', hole)
  // The cover reaches down to 30 and the hole begins at 20, so 10 pixels of it are covered.
  await expect.poll(() => posted.at(-1)?.[1].occluders).toEqual([box(0, 20, 100, 10)])
  hole.parentElement?.scrollTo(0, 500)
  // Scrolling by 500 takes the top from 20 to -480. Nothing is left inside the viewport, so the
  // clip has no size and no covers are looked for.
  await expect
    .poll(() => posted.at(-1)?.[1])
    .toEqual({ rect: box(0, -480, 100, 40), clip: box(0, 0, 0, 0), occluders: [] })
})

test('nothing is told after the end, nor of a hole that has left the page', async () => {
  const tracker = track()
  tracker.add('one', hole)
  await expect.poll(() => posted).toHaveLength(1)
  const place = hole.parentElement
  hole.remove()
  tracker.refresh()
  // The hole comes back behind the tall element, so it lies somewhere else and is told a second
  // time. While it was out of the page, `refresh` passed over it.
  place?.append(hole)
  tracker.refresh()
  expect(posted).toHaveLength(2)
  tracker.stop()
  hole.style.height = '90px'
  tracker.refresh()
  await frames(3)
  expect(posted).toHaveLength(2)
})
