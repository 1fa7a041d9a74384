/*
 * Checks the layout arithmetic with plain values, without drawing anything. Most cases start from
 * one roomy canvas and change a few of its fields, and tables of rows sit on both sides of the
 * limits where an answer changes. Null stands for a place outside a canvas.
 */
import { expect, test } from 'vitest'
import {
  canvasFitOf,
  canvasLayoutAxis,
  chartFrameForPresentation,
  fitScale,
  isVerticalPresentation,
  isWideHorizontalPresentation,
  listPlacement,
  presentationAxis,
  resolveSideBySide,
  sideRankBounds,
  stripPlacement,
  topRankBounds,
  verticalReadableViewport,
} from './fit'
import type { CanvasPresentation } from './presentation'

const canvas = (given: Partial<CanvasPresentation> = {}): CanvasPresentation => ({
  ...{ isNarrow: false, isFullscreen: false, width: 1000, height: 500 },
  ...given,
})
/**
 * Without an orientation, being narrow is what makes it vertical.
 */
const PHONE = canvas({ isNarrow: true, width: 360 })
/**
 * Vertical by its orientation alone, as it isn't narrow.
 */
const UPRIGHT = canvas({ orientation: 'portrait', width: 300, height: 900 })

// Two limits are at work: 768 px for the fit and 640 px for the list. The whole screen at 600 px
// is therefore "wide" and still gets a toggle, and so does a canvas whose width is still 0.
test.for([
  ['none', null, 'outside', 'horizontal', null],
  ['a phone', PHONE, 'narrow', 'vertical', 'toggle'],
  ['a phone on its side', { ...PHONE, orientation: 'landscape' }, 'narrow', 'horizontal', 'toggle'],
  ['the whole screen', canvas({ isFullscreen: true, width: 600 }), 'wide', 'horizontal', 'toggle'],
  ['767 px', canvas({ width: 767 }), 'tight', 'horizontal', 'side'],
  ['768 px', canvas({ width: 768 }), 'wide', 'horizontal', 'side'],
  ['639 px', canvas({ width: 639 }), 'tight', 'horizontal', 'toggle'],
  ['640 px', canvas({ width: 640 }), 'tight', 'horizontal', 'side'],
  ['no width yet', canvas({ width: 0 }), 'wide', 'horizontal', 'toggle'],
  ['an upright one', UPRIGHT, 'tight', 'vertical', 'toggle'],
] as const)('in a canvas of %s', ([, presentation, fit, axis, list]) => {
  expect([canvasFitOf(presentation), presentationAxis(presentation), listPlacement(presentation)]).toEqual([
    fit,
    axis,
    list,
  ])
  // All other functions give the same answer in another form.
  const isWide = list === 'side'
  // Outside a canvas the two axis functions differ: presentationAxis says horizontal,
  // canvasLayoutAxis vertical.
  expect([
    isWideHorizontalPresentation(presentation),
    canvasLayoutAxis(presentation),
    stripPlacement(presentation),
    isVerticalPresentation(presentation),
    resolveSideBySide(null, false, false, presentation),
  ]).toEqual([
    isWide,
    isWide ? 'horizontal' : 'vertical',
    list === 'toggle' ? 'below' : list,
    presentation !== null && axis === 'vertical',
    isWide,
  ])
})

// The last two differ only in the canvas: on the phone the lack of room overrules the author,
// while outside a canvas the author's true stands.
test('side by side: the person, then the author, then the room', () => {
  expect([
    resolveSideBySide(false, true, true, canvas()),
    resolveSideBySide(undefined, false, true, canvas()),
    resolveSideBySide(undefined, true, false, PHONE),
    resolveSideBySide(undefined, true, false, null),
  ]).toEqual([false, false, false, true])
})

// The first would be 1000 × 9/16 = 562.5 high, but is held to 500 − 120 = 380. The upright ones
// get 300 × 1.25 = 375. At a height of 200 the least height, 340, wins.
test.for([
  [canvas(), 'bar', { height: 380, legend: 'right', horizontalBars: false }],
  [UPRIGHT, 'bar', { height: 375, legend: 'bottom', horizontalBars: true }],
  [UPRIGHT, 'line', { height: 375, legend: 'bottom', horizontalBars: false }],
  [canvas({ height: 200 }), 'pie', { height: 340, legend: 'right', horizontalBars: false }],
  [null, 'bar', null],
] as const)('in %j a %s chart has %j', ([presentation, type, frame]) => {
  expect(chartFrameForPresentation(presentation, type)).toEqual(frame)
})

// A box without a height is fitted by width alone: 50 / 100 = 0.5. With a height of 50, 50 / 200 =
// 0.25 is the smaller.
test.for([
  [{ width: 100, height: 200 }, { width: 50, height: 0 }, 0.5],
  [{ width: 100, height: 200 }, { width: 50, height: 50 }, 0.25],
  [{ width: 0, height: 200 }, { width: 50, height: 50 }, 0],
])('%j in %j is scaled to %d', ([content, box, scale]) => {
  expect(fitScale(content as { width: number; height: number }, box as { width: number; height: number })).toBe(scale)
})

/**
 * The padding leaves 320 of the 400 px, so a graph 1000 wide would fit at 0.32 and is raised to
 * the readable 0.72.
 */
const graph = {
  ...{ width: 400, height: 800, minZoom: 0.1, maxZoom: 2, padding: 0.1, containedZoom: 0.2 },
  bounds: { x: 10, y: 20, width: 1000, height: 3000 },
}

// The slim graph fits at 320 / 200 = 1.6 and is centred at 200 − 100 × 1.6 = 40. A containedZoom
// equal to 0.72 already gives null.
test.for([
  ['one too wide begins at its first box', { firstRank: { x: 310, y: 20, width: 90, height: 50 } }, 0.72, 0],
  ['a slim one is centred', { bounds: { x: 0, y: 0, width: 200, height: 3000 } }, 1.6, 40],
  ['one that can be read as a whole stays so', { containedZoom: 0.72 }, undefined, undefined],
  ['a horizontal canvas shows all of it', { presentation: canvas() }, undefined, undefined],
] as const)('where a graph opens: %s', ([, given, zoom, x]) => {
  const found = verticalReadableViewport({ presentation: UPRIGHT, ...graph, ...given })
  expect(found?.zoom).toBe(zoom)
  if (zoom === 0.72) expect(found?.x).toBeCloseTo(40 - 310 * 0.72)
  else expect(found?.x).toBe(x)
})

// The tolerance of 8 counts inclusively: y = 8 still belongs to the top row, x = 8 to the left
// column. On the right the far edges count, so 60 goes with 64.
test('the outermost boxes, with those almost there', () => {
  const box = (x: number, y: number) => ({ x, y, width: 10, height: 10 })
  const boxes = [box(0, 0), box(50, 8), box(8, 40), box(54, 80)]
  expect([
    topRankBounds(boxes),
    sideRankBounds(boxes, 'left'),
    sideRankBounds(boxes, 'right'),
    topRankBounds([]),
  ]).toEqual([
    { x: 0, y: 0, width: 60, height: 18 },
    { x: 0, y: 0, width: 18, height: 50 },
    { x: 50, y: 8, width: 14, height: 82 },
    null,
  ])
})
