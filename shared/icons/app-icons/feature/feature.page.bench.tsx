/*
 * Renders 25 copies of 20 kinds of tile and reports how much work they share: one style sheet, and
 * one decoding for each kind.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { render } from 'vitest-browser-react'
import { FEATURE_TABLE } from '../feature-table.generated'
import { FeatureTile } from '.'
import { GLYPH_ROWS } from './rows.generated'

benchmark('500 feature tiles of 20 kinds', async (row) => {
  let decoded = 0
  for (const [place, stored] of GLYPH_ROWS.entries()) {
    // A getter in place of each row counts its reads, so a second decoding of the same kind would
    // raise the count above 20.
    Object.defineProperty(GLYPH_ROWS, place, {
      get() {
        decoded++
        return stored
      },
    })
  }
  const kinds = Object.keys(FEATURE_TABLE).slice(0, 20)
  const copies = [...Array(25).keys()]
  await render(copies.flatMap((copy) => kinds.map((id) => <FeatureTile key={id + copy} id={id} size="md" />)))
  row('style sheets', document.querySelectorAll('style[data-href="qd-feature-icon"]').length, 1)
  row('rows decoded', decoded, 20)
})
