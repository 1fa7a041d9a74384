/*
 * Checks `ElementEnds` on random texts against a slow reference: `plainEnd` starts a fresh
 * `XmlDepthTracker` at each opening tag and reads on line by line, while one `ElementEnds` answers
 * for all of them.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { HUNT, SCRAPS, textsOf } from '../../testing/scraps'
import { XmlDepthTracker } from '../xml-tag'
import { ElementEnds } from './element-ends'
import { SourceScanner } from './scanner'

/** Reads on from the element until its depth is back, as if no other had been asked for. */
function plainEnd({ lineCount, lineStarts, text }: SourceScanner, line: number, at: number, name: string): number {
  const tracker = new XmlDepthTracker(name)
  const lines = text.split('\n').slice(line, lineCount)
  let start = at
  for (const [index, content] of lines.entries()) {
    // Only the first line is cut at the element. `consumeLine` counts from the beginning of what
    // it is given, so `start` has to move along for the sum to be an offset in the text.
    const end = tracker.consumeLine(index === 0 ? content.slice(at - (lineStarts[line] ?? 0)) : content)
    if (end !== null) return start + end
    start = lineStarts[line + index + 1] ?? text.length
  }
  return -1
}

test('many elements end where each of them would alone', async () => {
  await fc.assert(
    fc.property(textsOf(SCRAPS), (text) => {
      const scanner = new SourceScanner(text, {}, () => undefined)
      const ends = new ElementEnds(scanner)
      for (const { index, 1: name = '' } of text.matchAll(/<([a-z]+)/g)) {
        expect(ends.endOf(index)).toBe(plainEnd(scanner, scanner.lineOf(index), index, name))
      }
    }),
    HUNT,
  )
})
