import { expect, test } from 'vitest'
import { holeClipPath } from './clip-path'

const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
const RECT = box(0, 0, 100, 100)
const NOTHING = 'path(evenodd, "M0 0Z")'

test.for([
  ['all of it', { rect: RECT, clip: RECT, occluders: [] }, undefined],
  ['nothing', { rect: RECT, clip: box(0, 0, 0, 10) }, NOTHING],
  ['what lies under a header', { rect: RECT, occluders: [box(0, 0, 100, 20)] }, 'path(evenodd, "M0 20H100V100H0Z")'],
  [
    'a ring around a cover',
    { rect: box(10, 10, 100, 100), occluders: [box(40, 40, 20, 20.126)] },
    'path(evenodd, "M0 0H100V30H0ZM0 30H30V50.13H0ZM50 30H100V50.13H50ZM0 50.13H100V100H0Z")',
  ],
  ['nothing under a lid', { rect: RECT, occluders: [box(-5, -5, 200, 200)] }, NOTHING],
  ['a scrolled part', { rect: box(0, -50, 100, 100), clip: box(0, 0, 100, 50) }, 'path(evenodd, "M0 50H100V100H0Z")'],
] as const)('a hole shows %s', ([, view, path]) => {
  expect(holeClipPath(view)).toBe(path)
})
