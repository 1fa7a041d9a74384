/*
 * Checks where words may break and how large a name is written on a card of one size at several
 * zooms. Font sizes are in canvas units, so the tests multiply them by the zoom to compare them
 * with the least sizes on the screen. The cases run from a blank name to one of 500 letters
 * without a break.
 */
import { expect, test } from 'vitest'
import { fitNameLabel, NAME_FIT_METRICS, splitIdentifier, visibleLabelPieces } from './name-fit'

const CARD = { width: 240, height: 92 }

// A break needs a letter or digit before the separator, and a letter or underscore after it. So
// the digit after the point keeps "v2.0" whole, and "__init__" parts between its last two
// underscores.
test.for([
  ['order_items.total', ['order_', 'items.', 'total']],
  ['user_profile.name', ['user_', 'profile.', 'name']],
  ['v2.0', ['v2.0']],
  ['été_1', ['été_1']],
  ['__init__', ['__init_', '_']],
])('%s may break between its parts', ([word, pieces]) => {
  expect(splitIdentifier(word as string)).toEqual(pieces)
})

test('an empty name takes one line', () => {
  expect(fitNameLabel('  ', CARD, 1)).toMatchObject({ lines: 1, clamped: false })
})

// The 13 Japanese signs count as 26 letters in one piece, which fits the 218 units inside the card
// up to size 13, just above the least of 12.
test.for([
  ['Orders', 1],
  ['Head of the customer service', 1],
  ['Customer orders that were sent back', 0.9],
  ['顧客注文の返品と返金の処理', 1],
] as const)('%s shows whole at zoom %d', ([name, zoom]) => {
  const { fontSize, clamped, lines } = fitNameLabel(name, CARD, zoom)
  expect(clamped).toBe(false)
  expect(fontSize * zoom).toBeGreaterThanOrEqual(NAME_FIT_METRICS.wholeMinScreenPx)
  expect(lines * fontSize * NAME_FIT_METRICS.lineHeight).toBeLessThanOrEqual(CARD.height)
})

test('zoomed far out, a name is cut rather than too small to read', () => {
  // At 0.3, 12 px on the screen take a font of 40 units and a line of 46. The 70 units inside the
  // card hold one such line.
  const zoom = 0.3
  const fit = fitNameLabel('Customer orders that were sent back in the last quarter of the year', CARD, zoom)
  expect(fit).toMatchObject({ clamped: true, lines: 1 })
  expect(fit.fontSize * zoom).toBeGreaterThanOrEqual(NAME_FIT_METRICS.minScreenPx)
})

test('no part of a long identifier is cut where a readable size shows as much of it', () => {
  const name = 'customer_order_line_items.total_amount'
  for (let zoom = 0.3; zoom < 1.5; zoom += 0.05) {
    const { fontSize } = fitNameLabel(name, CARD, zoom)
    const shown = visibleLabelPieces(name, CARD.width - 22, CARD.height - 22, fontSize)
    const readable = visibleLabelPieces(
      name,
      CARD.width - 22,
      CARD.height - 22,
      NAME_FIT_METRICS.wholeMinScreenPx / zoom,
    )
    // At zoom 0.3 even the readable size of 40 cuts "customer_", as 9 letters take about 223 of
    // the 218 units, so nothing is asked there. From 0.35 on it fits.
    if (!readable.wordCut) expect(shown.wordCut, `at zoom ${zoom}`).toBe(false)
  }
})

test('a name of 500 letters without a space still has a size', () => {
  // No whole size fits, and the word's limit is about 0.7 units, so the least readable size takes
  // over and the name is cut.
  const { fontSize, clamped } = fitNameLabel('x'.repeat(500), CARD, 1)
  expect(fontSize).toBe(NAME_FIT_METRICS.wholeMinScreenPx)
  expect(clamped).toBe(true)
})
