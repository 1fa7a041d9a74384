/*
 * Checks that spliceSource puts edits into a content text and leaves the islands outside them
 * (code fences, variables, markup) whole. Fixed cases over one sample text pin the new text, the
 * list of changes and the refusals with their messages. A property test then makes random edits
 * out of scanned blocks, puts the expected text together by hand and follows positions through the
 * changes with a plain walk, which mapSplicedPosition has to match.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { HUNT, SCRAPS, textsOf } from '../../testing/scraps'
import { type SourceBlock, type SourceIsland, scanContentSource, sourceIslands } from '../scanner'
import {
  blockEdit,
  islandEdit,
  type MapPositionOptions,
  mapSplicedPosition,
  SourceSpliceError,
  type SpliceChange,
  type SpliceEdit,
  spliceSource,
} from './index'

const TEXT = 'one\n\n```js\ncode\n```\n\ntwo {{name}} three\n\n<note>\nx\n</note>'
const PROSE_END = TEXT.indexOf('\n\n<note>')
/**
 * The scan gives seven blocks, and the three skipped ones are the gaps between the constructs. By
 * offset, one is [0, 3), fence [5, 19) and two [21, 39), while note begins at 41.
 */
const [one, , fence, , two, , note] = scanContentSource(TEXT) as [
  SourceBlock,
  SourceBlock,
  SourceBlock,
  SourceBlock,
  SourceBlock,
  SourceBlock,
  SourceBlock,
]
const name = two.inlines[0] as SourceIsland

/**
 * Pairs the old words of a change with the new ones. The old words are cut from TEXT, so this fits
 * only splices of that sample.
 */
const replaced = ({ changes }: { changes: readonly SpliceChange[] }, text: string) =>
  changes.map(({ oldStart, oldEnd, newStart, newEnd }) => [TEXT.slice(oldStart, oldEnd), text.slice(newStart, newEnd)])

// Changes are narrower than the edits they come from: 'one' to 'once' keeps 'on' and 'e' and
// reports just the inserted 'c'. Edits that touch stay two changes, and they are applied by
// position, not in the order passed.
test.for<[string, SpliceEdit[], string, string[][]]>([
  ['nothing', [blockEdit(one, 'one')], TEXT, []],
  ['one word', [blockEdit(one, 'once')], TEXT.replace('one', 'once'), [['', 'c']]],
  [
    'words around an island',
    [blockEdit(two, '2 {{name}} 3')],
    TEXT.replace('two', '2').replace('three', '3'),
    [
      ['two', '2'],
      ['three', '3'],
    ],
  ],
  [
    'blocks around a fence',
    [{ start: 0, end: PROSE_END, text: '1\n\n```js\ncode\n```\n{{name}}' }],
    `1\n\n\`\`\`js\ncode\n\`\`\`\n{{name}}${TEXT.slice(PROSE_END)}`,
    [
      ['one', '1'],
      ['\ntwo ', ''],
      [' three', ''],
    ],
  ],
  ['an island', [islandEdit(name, '$x$')], TEXT.replace('{{name}}', '$x$'), [['{{name}}', '$x$']]],
  [
    'places that touch, in any order',
    [{ start: one.end, end: one.end, text: '!' }, blockEdit(one, 'on')],
    TEXT.replace('one', 'on!'),
    [
      ['e', ''],
      ['', '!'],
    ],
  ],
])('a splice changes %s', ([, edits, text, changes]) => {
  const result = spliceSource(TEXT, edits)
  expect([result.text, result.changed, result.integrity]).toEqual([
    text,
    changes.length > 0,
    { ok: true, bytesOutsideEditsIdentical: true, disturbed: [] },
  ])
  expect(replaced(result, text)).toEqual(changes)
  // The blocks handed back must equal a new scan of the new text, offsets included, so a caller
  // can go on with them.
  expect(result.blocks).toEqual(scanContentSource(text))
})

// In the overlap case the edit of the whole [0, 39) is passed second but sorts first, so the
// message names [21, 39) as the one that overlaps. In the last case '<!--' touches no island
// itself, yet it opens a comment that swallows the three islands below.
test.for<[string, SpliceEdit[], string]>([
  ['out_of_range', [{ start: 0, end: 999, text: '' }], 'edit [0, 999) is outside the text'],
  ['misaligned', [{ start: 0, end: 2, text: 'on' }], 'edit [0, 2) does not start and end on block boundaries'],
  ['misaligned', [islandEdit(one, '')], "islandEdit [0, 3) does not name an island's exact span"],
  [
    'overlap',
    [blockEdit(two, ''), { start: 0, end: two.end, text: '' }],
    `edit [${two.start}, ${two.end}) overlaps the previous edit`,
  ],
  [
    'island_edit',
    [{ start: one.start, end: fence.end, text: 'one' }],
    `edit [0, ${fence.end}) changes or removes the protected fence (js) island at [${fence.start}, ${fence.end}); islands change only through islandEdit()`,
  ],
  [
    'island_edit',
    [blockEdit(two, 'two `{{name}}` three')],
    `the edit changes the protected variable (name) island at [${name.start}, ${name.end}) — its bytes survive only as ordinary text; islands change only through islandEdit()`,
  ],
  [
    'integrity',
    [blockEdit(one, '<!--')],
    `integrity: the save disturbed 3 protected island(s) it did not replace (fence@${fence.start}, variable@${name.start}, xml_container@${note.start})`,
  ],
])('a splice is refused: %s', ([code, edits, message]) => {
  expect(() => spliceSource(TEXT, edits)).toThrow(expect.objectContaining({ name: 'SourceSpliceError', code, message }))
})

test('cuts of another text are refused, and harm is only told when the caller wants that', () => {
  // Blocks of another text are refused even when there is no edit to apply.
  expect(() => spliceSource(TEXT, [], { blocks: scanContentSource('other') })).toThrow(
    'the blocks passed in were not cut from this original text',
  )
  // With requireIntegrity off the same edit returns its report instead of throwing. 'one' becomes
  // one character longer as '<!--', so the fence is looked for at 6 instead of 5.
  const { integrity } = spliceSource(TEXT, [blockEdit(one, '<!--')], { requireIntegrity: false })
  expect([integrity.ok, integrity.disturbed[0]]).toEqual([
    false,
    { islandType: 'fence', inline: false, start: fence.start, end: fence.end, mappedStart: fence.start + 1 },
  ])
})

// The first case drops one of two equal islands, so finding the same bytes once isn't enough. The
// second keeps both islands but swaps them.
test.for([
  ['a {{x}} b {{x}} c', 'a b {{x}} c'],
  ['a {{x}} b {{y}}', '{{y}} a {{x}}'],
])('the islands of %j are not all in %j, or not in their order', ([text = '', next = '']) => {
  expect(() => spliceSource(text, [{ start: 0, end: text.length, text: next }])).toThrow(SourceSpliceError)
})

test('of several copies, the one with the same words around it counts', () => {
  const text = 'see {{x}} now'
  const { changes } = spliceSource(text, [{ start: 0, end: text.length, text: 'try {{x}}, or see {{x}} now' }])
  // The old text matches the end of the new one, from 'see' on, so the change is the 14 characters
  // put in front. Matching the first {{x}} would give other changes.
  expect(changes.map(({ newStart, newEnd }) => [newStart, newEnd])).toEqual([[0, 14]])
})

test('no change cuts through a character', () => {
  // Both faces begin with the same surrogate, so a comparison by code unit would start the change
  // at 3, inside the character. It has to start at 2, and in code points it covers 2 to 3.
  const { changes } = spliceSource('a 😀 b', [{ start: 0, end: 6, text: 'a 😁 b' }])
  expect(changes).toMatchObject([{ oldStart: 2, oldEnd: 4, oldStartCp: 2, oldEndCp: 3, newStartCp: 2, newEndCp: 3 }])
  // Here the second halves are equal, so the common end must not be cut off between them either.
  const suffix = spliceSource('\ud83c\udf00', [{ start: 0, end: 2, text: '\ud83d\udf00' }])
  expect(suffix.changes).toMatchObject([{ oldStart: 0, oldEnd: 2 }])
})

/** Walks the changes one by one. */
function plainPosition(changes: readonly SpliceChange[], pos: number, { assoc = 1, unit }: MapPositionOptions) {
  let shift = 0
  for (const change of changes) {
    const [oldStart, oldEnd, newStart, newEnd] =
      unit === 'codepoint'
        ? [change.oldStartCp, change.oldEndCp, change.newStartCp, change.newEndCp]
        : [change.oldStart, change.oldEnd, change.newStart, change.newEnd]
    // Changes stand in ascending order, so nothing further on can move this position.
    if (pos < oldStart) break
    if (pos > oldEnd) {
      // Set, not added up: the new offsets of a change already contain the shifts of those before
      // it.
      shift = newEnd - oldEnd
      continue
    }
    const side = assoc < 0 ? newStart : newEnd
    // This has to come before the test for oldStart, or text inserted at the position would ignore
    // assoc.
    if (oldStart === oldEnd) return { pos: side, deleted: false }
    if (pos === oldStart) return { pos: newStart, deleted: false }
    // Where two changes touch, the first decides. In 'one' to 'on!', position 3 ends the removed
    // 'e' and maps to 2, whatever assoc says.
    return pos === oldEnd ? { pos: newEnd, deleted: false } : { pos: side, deleted: true }
  }
  return { pos: pos + shift, deleted: false }
}

const edits = fc.array(
  fc.record({ at: fc.nat(12), count: fc.nat(3), text: textsOf(SCRAPS, 5), island: fc.boolean() }),
  {
    maxLength: 3,
  },
)

test('a splice is refused, or keeps every island outside its edits', async () => {
  let accepted = 0
  await fc.assert(
    fc.property(textsOf(SCRAPS, 14), edits, (text, wishes) => {
      const blocks = scanContentSource(text)
      const islands = sourceIslands(blocks)
      const chosen = wishes.map(({ at, count, text: words, island }) => {
        // The `|| 1` keeps the remainder a number when there are no islands; the lookup then finds
        // nothing and a block edit is made instead.
        const named = islands[at % (islands.length || 1)]
        if (island && named) return islandEdit(named, words)
        const first = at % (blocks.length || 1)
        // A count of 0 gives an empty span, which becomes an insertion where the block starts.
        const span = blocks.slice(first, first + count)
        // Most edits of a person leave the islands in.
        const kept = span.map(({ kind, raw }) => (kind === 'prose' ? raw + words : raw)).join('')
        return {
          start: blocks[first]?.start ?? 0,
          end: span.at(-1)?.end ?? blocks[first]?.start ?? 0,
          text: kept || words,
        }
      })
      try {
        const result = spliceSource(text, chosen, { blocks })
        accepted++
        // The second key puts an insertion at 3 before an edit of [3, 5), the order in which their
        // texts must appear.
        const sorted = chosen.toSorted((first, second) => first.start - second.start || first.end - second.end)
        const parts = sorted.map((edit, index) => text.slice(sorted[index - 1]?.end ?? 0, edit.start) + edit.text)
        expect(result.text).toBe(parts.join('') + text.slice(sorted.at(-1)?.end ?? 0))
        const kept = sourceIslands(scanContentSource(result.text))
        for (const { start, end, raw } of islands) {
          // Ends are exclusive, so an edit that merely touches an island doesn't excuse its loss.
          if (chosen.some((edit) => edit.start < end && start < edit.end)) continue
          // Without options the position goes behind text inserted there, which is where the
          // island now begins.
          const { pos } = plainPosition(result.changes, start, {})
          expect(kept.find((island) => island.start === pos)?.raw).toBe(raw)
        }
        const carets = Array.from({ length: text.length + 1 }, (_, pos) => pos).flatMap((pos) =>
          ([{}, { assoc: -1 }, { unit: 'codepoint' }] as const).map((options) => ({ pos, options })),
        )
        expect(carets.map(({ pos, options }) => mapSplicedPosition(result.changes, pos, options))).toEqual(
          carets.map(({ pos, options }) => plainPosition(result.changes, pos, options)),
        )
      } catch (error) {
        // Failed expectations land here too, so whatever isn't a refusal must be thrown on.
        if (!(error instanceof SourceSpliceError)) throw error
      }
    }),
    HUNT,
  )
  // A refused splice passes without being checked, so more than a quarter of the runs must be
  // accepted for the test to mean something.
  expect(accepted).toBeGreaterThan(HUNT.numRuns / 4)
})
