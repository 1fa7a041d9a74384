/*
 * Checks the geometry of the canvas with plain numbers: what the tools leave open, the insets and
 * padding of a fit, the view of a first row, the place of a new box and the shift that reveals
 * one. The canvas starts at (100, 100) on the screen, so insets are measured from there.
 */
import type { Box } from '@quendal/diagrams/layouts/graph'
import { expect, test } from 'vitest'
import { type ChromeBoxes, insetsOf, openAreaOf, readingOf } from './chrome-reading'
import { firstRowViewport } from './first-row'
import { fitPadding } from './fit-padding'
import { placeNearPoint, viewportToShow } from './place-in-view'

const box = (x: number, y: number, width: number, height: number): Box => ({ x, y, width, height })

const CANVAS = box(100, 100, 1000, 600)
const TOOLBAR = box(112, 112, 300, 40)
const ZOOM = { ...box(112, 640, 170, 48), isCorner: false }
const CORNER = { ...box(940, 540, 150, 150), isCorner: true }

const chrome = (given: Partial<ChromeBoxes>): ChromeBoxes => ({
  canvas: CANVAS,
  topBars: [],
  sidePanels: [],
  bottom: [],
  ...given,
})

// The lowest bar decides: it ends at 112 + 90 = 202, which leaves 700 - 202 = 498. A panel with
// canvas on both sides of it takes nothing.
test.for([
  ['all of it', {}, box(100, 100, 1000, 600)],
  ['what is below the bars', { topBars: [TOOLBAR, box(900, 112, 100, 90)] }, box(100, 202, 1000, 498)],
  ['what is beside a panel', { sidePanels: [box(800, 0, 400, 900)] }, box(100, 100, 700, 600)],
  ['all of it below a panel across the middle', { sidePanels: [box(500, 0, 400, 900)] }, CANVAS],
  ['all of it beside a panel elsewhere', { sidePanels: [box(2000, 0, 400, 900)] }, CANVAS],
] as const)('open is %s', ([, given, area]) => {
  expect(openAreaOf(chrome(given))).toEqual(area)
})

// The corner starts at 540 and the canvas ends at 700, hence 160. The tall corner counts to the
// right instead, 1100 - 1000 = 100.
test.for([
  ['bars and corners', { topBars: [TOOLBAR], bottom: [ZOOM, CORNER] }, { top: 52, right: 0, bottom: 160, left: 0 }],
  [
    'a corner that is taller than wide',
    { bottom: [{ ...box(1000, 300, 90, 390), isCorner: true }] },
    { top: 0, right: 100, bottom: 0, left: 0 },
  ],
  [
    'no bar that takes half of the canvas',
    { topBars: [box(100, 100, 1000, 310)] },
    { top: 0, right: 0, bottom: 0, left: 0 },
  ],
] as const)('a fit keeps clear of %s', ([, given, insets]) => {
  expect(insetsOf(chrome(given))).toEqual(insets)
})

const fitFor = (boxes: readonly Box[]) =>
  fitPadding({
    pane: { width: 1000, height: 600 },
    chrome: readingOf(chrome({ bottom: [ZOOM, CORNER] })),
    margin: 20,
    boxes,
    minZoom: 0.1,
    maxZoom: 1,
  })

// At zoom 1 the narrow box stands between the two tools, so the margin of 20 is enough. The wide
// one reaches under them and needs 160 + 20.
test('a graph uses the room beside the corners unless a box would lie under one', () => {
  expect(fitFor([box(0, 0, 300, 500)])).toMatchObject({ bottom: 20 })
  expect(fitFor([box(0, 0, 960, 560)])).toMatchObject({ bottom: 180 })
})

const INSETS = { top: 40, right: 0, bottom: 0, left: 0 }
const row = (widths: number) => [0, 1, 2].map((at) => ({ id: `${at}`, ...box(at * (widths + 56), 100, widths, 90) }))

// Boxes of 240 span 832, with their middle at 416. Boxes of 360 span 1192 and shrink to the free
// 1000 - 24 = 976. In each case y is 40 + 12 - 100 * zoom.
test.for([
  ['in the middle where it fits', 240, { zoom: 0.85, x: 500 - 416 * 0.85, y: -33 }],
  ['from the left where it just fits', 360, { zoom: 976 / 1192, x: 12, y: 52 - (100 * 976) / 1192 }],
  ['from the left where it goes on', 700, { zoom: 0.85, x: 12, y: -33 }],
] as const)('the first row stands %s', ([, widths, viewport]) => {
  const graph = { nodes: row(widths), edges: [], zoom: 0.4, container: { width: 1000, height: 600 }, insets: INSETS }
  expect(firstRowViewport(graph)).toEqual(viewport)
  expect(firstRowViewport({ ...graph, zoom: 0.85 })).toBeUndefined()
})

const NOTE = { width: 100, height: 50 }

test('a new box stands in the middle, beside what is there, and within what is seen', () => {
  const centre = { x: 200, y: 200 }
  expect(placeNearPoint(NOTE, centre, [])).toEqual({ x: 150, y: 175 })
  // Steps of 24 reach the first free row at 175 - 6 * 24 = 31. The spot below, at 319, is as near,
  // but the upper one is tried first.
  const beside = placeNearPoint(NOTE, centre, [box(100, 100, 200, 200)], { bounds: box(0, 0, 400, 400) })
  expect(beside).toEqual({ x: 150, y: 31 })
  expect(placeNearPoint(NOTE, centre, [box(0, 0, 400, 400)], { bounds: box(0, 0, 400, 400) })).toEqual({
    x: 150,
    y: -65,
  })
})

const AREA = box(0, 50, 800, 500)
const VIEW = { x: 0, y: 0, zoom: 1 }

// With a margin of 16, the left edge moves from -50 to 16, and the lower one from 600 to 534. The
// large box gets (800 - 32) / 1536 = 0.5.
test.for([
  ['not for a box in view', box(100, 100, 100, 100), undefined],
  ['as little as possible', box(-50, 500, 100, 100), { x: 66, y: -66, zoom: 1 }],
  ['out to show a large box whole', box(0, 0, 1536, 100), { x: 16, y: 275, zoom: 0.5 }],
] as const)('the view moves %s', ([, target, viewport]) => {
  expect(viewportToShow(target, VIEW, AREA)).toEqual(viewport)
})
