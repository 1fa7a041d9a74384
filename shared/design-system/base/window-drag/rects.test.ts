import { expect, test } from 'vitest'
import { clampRectToViewport, resizeRect } from './rects'

const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })

test.for([
  ['nw', {}, rect(150, 120, 250, 180)],
  ['nw', { minWidth: 280 }, rect(120, 120, 280, 180)],
  ['se', { maxHeight: 210 }, rect(100, 100, 350, 210)],
  ['n', { minHeight: 195 }, rect(100, 105, 300, 195)],
] as const)('resizing by %s within %o', ([edge, limits, resized]) => {
  expect(resizeRect(rect(100, 100, 300, 200), edge, 50, 20, limits)).toEqual(resized)
})

test.for([
  [rect(-500, -40, 400, 300), { keepVisible: 100, margin: 8 }, rect(-292, 8, 400, 300)],
  [rect(2000, 2000, 400, 300), { keepVisible: 80 }, rect(920, 720, 400, 300)],
  [rect(-500, 10, 60, 40), { keepVisible: 80 }, rect(0, 10, 60, 40)],
  [rect(50, 50, 1200, 300), { fit: { minWidth: 320, minHeight: 200 }, margin: 16 }, rect(16, 50, 968, 300)],
  [rect(50, 50.4, 1200, 900), { margin: 4 }, rect(4, 4, 1200, 900)],
] as const)('clamping %o with %o', ([given, options, clamped]) => {
  expect(clampRectToViewport(given, { width: 1000, height: 800 }, options)).toEqual(clamped)
})
