/*
 * Draws the whole catalogue on one sheet, turns it into pixels and measures how far each glyph's
 * ink reaches from the centre of its cell.
 */
import { Transformer } from '@napi-rs/image'
import { expect, test } from 'vitest'
import { APP_ICONS, appIconSvgFor, element, SVG_NAMESPACE } from '.'

const CELL = 100
const COLUMNS = 11

// The round tile is the tightest of the three shapes.
test.each([16, 96])('at %d px no glyph leaves a round tile', (size) => {
  const cells = APP_ICONS.map((def, place) => {
    // Scales a drawing of any size to a cell of 100. At 16 px the scale is 6.25, and place 13 lies
    // in column 2 of row 1, at (200, 100).
    const transform = `translate(${(place % COLUMNS) * CELL} ${Math.floor(place / COLUMNS) * CELL}) scale(${CELL / size})`
    return element('g', { transform }, appIconSvgFor(def, { size, layer: 'glyph' }))
  })
  const width = COLUMNS * CELL
  const sheet = element('svg', { xmlns: SVG_NAMESPACE, width, height: width }, cells.join(''))
  const pixels = Transformer.fromSvg(sheet).rawPixelsSync()

  const reach = APP_ICONS.map(() => 0)
  for (let at = 0; at < width * width; at++) {
    // The fourth byte of a pixel is its alpha; a clear pixel holds no ink.
    if (!pixels[at * 4 + 3]) continue
    const [x, y] = [at % width, Math.floor(at / width)]
    const place = Math.floor(y / CELL) * COLUMNS + Math.floor(x / CELL)
    // 49.5 is the middle of the pixels 0 to 99.
    reach[place] = Math.max(reach[place] ?? 0, Math.hypot((x % CELL) - 49.5, (y % CELL) - 49.5))
  }
  const measured = APP_ICONS.map(({ id }, place) => ({ id, reach: reach[place] ?? 0 }))
  // The lower bound also catches a glyph that drew nothing, whose reach stays 0.
  expect(measured.filter(({ reach }) => reach < 25 || reach > 49)).toEqual([])
})
