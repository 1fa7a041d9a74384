/*
 * Checks the quoted JSON fences of the scanner against a slower, simpler answer, on random texts
 * of up to 12 lines. `isHeld` walks the fences of a quote from its top with the shared fence
 * helpers. The property then compares in two ways: no fence island begins on a held line, and the
 * first free JSON opener is where the first fence island begins.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { HUNT } from '../../../testing/scraps'
import { findFenceClose, parseFenceOpener } from '../../code-ranges'
import { scanContentSource } from '../index'

const LINES = ['> ```json', '> ```', '> ```js', '> ```md', '> ````', '> a', '>> ```js', 'a', '']

/** Whether a quoted fence in another language, from the top of the quote on, holds the line. */
function isHeld(lines: readonly string[], line: number): boolean {
  const withoutQuotes = lines.map((text) => text.replace(/^>+ ?/, ''))
  const source = { count: lines.length, line: (index: number) => withoutQuotes[index] ?? null }
  // With no unquoted line above, -1 + 1 gives 0, the top of the text.
  const first = lines.slice(0, line).findLastIndex((text) => !text.startsWith('>')) + 1
  for (let above = first; above < line; above++) {
    const opener = parseFenceOpener(withoutQuotes[above] ?? '')
    if (!opener || ['', 'json'].includes(opener.lang)) continue
    const close = findFenceClose(source, above, opener)
    if (!close.closed || close.line >= line) return true
    // Goes on below the closing line, so that openers inside this fence hold nothing themselves.
    above = close.line
  }
  return false
}

test('quoted JSON is a fence unless one in another language holds it', async () => {
  await fc.assert(
    fc.property(fc.array(fc.constantFrom(...LINES), { maxLength: 12 }), (lines) => {
      const text = lines.join('\n')
      for (const { start, islandType } of scanContentSource(text)) {
        if (islandType === 'fence') expect(isHeld(lines, text.slice(0, start).split('\n').length - 1)).toBe(false)
      }
      const first = lines.findIndex((line, index) => /^> `+(json)?$/.test(line) && !isHeld(lines, index))
      const start = lines.slice(0, first).join('\n').length + (first === 0 ? 0 : 1)
      const fences = scanContentSource(text).filter(({ islandType }) => islandType === 'fence')
      expect(fences[0]?.start).toBe(first === -1 ? undefined : start)
    }),
    HUNT,
  )
})
