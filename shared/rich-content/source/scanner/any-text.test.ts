/*
 * Checks the scanner against rules that hold for any input, not against stored results. Texts are
 * put together from scraps, and fast-check looks for one that breaks a rule: the cuts tile the
 * text, finished islands stay while more arrives, and bracket math agrees with a plain loop. The
 * last test takes fixed texts instead, the stored answers and the hostile runs, and compares
 * counted work.
 */
import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { HOSTILE_RUNS } from '../../testing/hostile-runs'
import { HUNT, SCRAPS, textsOf } from '../../testing/scraps'
import { looksLikeInlineTex } from '../math-delimiters'
import { type ScanOptions, type SourceIsland, scanContentSource, sourceIslands } from './index'

const islandsOf = (text: string, options?: ScanOptions) => sourceIslands(scanContentSource(text, options))

test('the cuts of any text tile it', async () => {
  await fc.assert(
    fc.property(textsOf(SCRAPS), fc.boolean(), (text, streaming) => {
      const blocks = scanContentSource(text, { streaming })
      expect(blocks.map(({ raw }) => raw).join('')).toBe(text)
      // Places and inlines are checked too, since blocks whose raw texts join correctly could
      // still carry wrong offsets.
      const faults = blocks.filter(({ kind, raw, start, end, inlines }, index) => {
        const above = blocks[index - 1]
        const isMisplaced = start !== (above?.end ?? 0) || end === start || raw !== text.slice(start, end)
        const isGap = !/\S/.test(raw)
        const areInside = inlines.every(
          (island, at) =>
            island.start >= (inlines[at - 1]?.end ?? start) && island.end > island.start && island.end <= end,
        )
        // A block is a gap exactly when it holds only white space, and two gaps in a row would
        // have to be one.
        const isWrong = isGap !== (kind === 'gap') || (isGap && above?.kind === 'gap')
        return isMisplaced || isWrong || !areInside || (kind !== 'prose' && inlines.length > 0)
      })
      expect(faults).toEqual([])
    }),
    HUNT,
  )
})

const overlaps = (one: SourceIsland, other: SourceIsland) => one.start < other.end && other.start < one.end

/** What may still claim a finished island, since only later lines tell that it belongs to them. */
const CLAIMS: Readonly<Record<string, (island: SourceIsland) => boolean>> = {
  'an element that closes later': ({ islandType }) =>
    ['xml_attr', 'xml_region', 'xml_container', 'html_block'].includes(islandType),
  'a closing tag without its opener': ({ meta }) => meta.continuation ?? false,
  'lines that still join a callout or an admonition': ({ islandType, meta }) =>
    islandType === 'callout' || meta.syntax === 'mkdocs',
  'lines that still join a run of HTML': ({ islandType }) => islandType === 'html_block',
  'lines that still join a tree': ({ islandType }) => islandType === 'tree',
}

/** A tag that had not ended turned out to be none, and its line joins the paragraph above. */
const hasOpenTag = (text: string) =>
  islandsOf(text).some(({ islandType, complete, raw }) => islandType === 'xml_attr' && !complete && !raw.includes('>'))

test('what is finished stays while the text grows', async () => {
  await fc.assert(
    fc.property(fc.array(fc.constantFrom(...SCRAPS), { maxLength: 14 }), (pieces) => {
      let text = ''
      for (const piece of pieces) {
        const finished = islandsOf(text, { streaming: true }).filter(({ complete }) => complete)
        const before = text
        text += piece
        const islands = islandsOf(text, { streaming: true })
        // Type and start identify an island here; its end may still move.
        const lost = finished.filter(
          ({ islandType, start }) => !islands.some((other) => other.islandType === islandType && other.start === start),
        )
        if (lost.length === 0 || hasOpenTag(before)) continue
        // The grown text is also scanned as final, because the two scans can differ: an unclosed
        // reasoning tag inside prose is an open island only while streaming.
        const claimants = [...islands, ...islandsOf(text)].filter((island) =>
          Object.values(CLAIMS).some((claims) => claims(island)),
        )
        expect(lost.filter((island) => !claimants.some((claimant) => overlaps(island, claimant)))).toEqual([])
      }
    }),
    HUNT,
  )
})

test('the text between escaped brackets is math when it looks so by itself', async () => {
  const scraps = ['\\[', '\\]', 'a', 'b_1', '_', '=', ' ', '\\alpha', ')', '\\']
  await fc.assert(
    fc.property(textsOf(scraps, 12), (text) => {
      const expected: string[] = []
      for (let at = 0; at < text.length; at++) {
        if (text[at] !== '\\') continue
        const close = text.startsWith('\\[', at) ? text.indexOf('\\]', at + 2) : -1
        const isMath = close !== -1 && looksLikeInlineTex(text.slice(at + 2, close), text.charAt(at - 1))
        if (isMath) expected.push(text.slice(at, close + 2))
        // Either way the loop goes on behind what was read. If \[a\] is math, close is 3, at
        // becomes 4 and the next turn starts at 5. Otherwise the character after the backslash is
        // skipped, so the second backslash of a pair opens nothing.
        at = isMath ? close + 1 : at + 1
      }
      expect(islandsOf(text).map(({ raw }) => raw)).toEqual(expected)
    }),
    HUNT,
  )
})

const ANSWERS = globSync('answers/*.md', { cwd: import.meta.dirname }).map((name) =>
  readFileSync(join(import.meta.dirname, name), 'utf8'),
)

/**
 * Counted steps stand in for measured time, so the comparison doesn't depend on how busy the
 * machine is.
 */
function workOf(text: string, streaming: boolean): number {
  const meter = { work: 0 }
  scanContentSource(text, { streaming, meter })
  return meter.work
}

test.for([false, true])('twice the text is at most 2.2 times the work (still arriving: %s)', (streaming) => {
  const steep = [...ANSWERS, ...HOSTILE_RUNS].filter((run) => {
    // Short runs are repeated up to at least 4000 units, so fixed costs weigh little: a run of 7
    // is taken 572 times, which gives 4004.
    const text = run.repeat(Math.ceil(4000 / run.length))
    // Linear work doubles and stays under 2.2; quadratic work would come near 4 times.
    return workOf(text + text, streaming) > 2.2 * workOf(text, streaming)
  })
  expect(steep).toEqual([])
})
