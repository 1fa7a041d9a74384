import { expect, test } from 'vitest'
import { showsEnough } from './hole-presses'
import type { HoleView } from './views'

const frame = { width: 600, height: 400 }
const rect = { x: 0, y: 0, width: 600, height: 300 }
const box = (y: number, height: number, x = 0, width = 600) => ({ x, y, width, height })

test.for<[what: string, view: HoleView, height: number, takes: boolean]>([
  ['a whole block', { rect }, 300, true],
  ['a small block', { rect: box(10, 20) }, 20, true],
  ['one that is scrolled halfway out', { rect: box(-140, 300) }, 300, true],
  ['the last line of it', { rect: box(-200, 300) }, 300, false],
  ['one that begins at the end of the frame', { rect: box(350, 300) }, 300, false],
  ['a cut of one button', { rect, clip: box(100, 30, 200, 80) }, 300, false],
  ['a cut of one row', { rect, clip: box(100, 30) }, 300, false],
  ['a cut that leaves enough', { rect, clip: box(100, 160) }, 300, true],
  ['one under a bar', { rect, occluders: [box(0, 50)] }, 300, true],
  ['one with covers around a button', { rect, occluders: [box(0, 100), box(130, 170)] }, 300, false],
  ['one beside the frame', { rect: box(0, 300, 300) }, 300, false],
  ['one whose room is smaller than it', { rect: box(0, 10) }, 300, true],
])('%s', ([, view, height, takes]) => expect(showsEnough(view, height, frame)).toBe(takes))
