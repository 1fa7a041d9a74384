/*
 * Checks the transcript's logic without drawing it: changes to segments, cut places, search,
 * copied text and the context menu's items. Most cases are tables of input and expected output
 * over the three short segments a, b and c. The values double as a record of edge cases, such as
 * cuts beside an emoji or a change whose segment has become another.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { transcriptText } from './copy-dialog'
import { foundParts, matchesOf } from './search'
import { type SegmentActions, segmentMenuSection } from './segment-actions'
import { markOf, readChanges, type SegmentChange, withChange } from './segment-changes'
import { cutAt, nextCut } from './segment-cut'
import type { TranscriptSegment } from './transcript-segment'

/**
 * Leaves the speaker key out when none is given, as the code under test does for a segment without
 * one.
 */
const segment = (id: string, text: string, speaker?: string): TranscriptSegment => ({
  ...{ id, text, timecode: '0:05', seconds: 5 },
  ...(speaker && { speaker }),
})
const [a, b, c] = [segment('a', 'Hello world', 'Ann'), segment('b', 'B'), segment('c', 'C')] as const

// A split drops the space at the cut, a merge joins with one space and keeps the first speaker,
// and an edit without a speaker removes it. A merge of the last segment, or a change whose mark no
// longer fits, leaves the list as it was.
test.each<[string, SegmentChange, readonly TranscriptSegment[]]>([
  ['edited', { type: 'edit', of: markOf(a), text: 'Hi', speaker: ' ' }, [segment('a', 'Hi', ' '), b, c]],
  ['edited, without its speaker', { type: 'edit', of: markOf(a), text: 'Hi' }, [segment('a', 'Hi'), b, c]],
  [
    'split',
    { type: 'split', of: markOf(a), cut: 6, newId: 'd' },
    [segment('a', 'Hello', 'Ann'), segment('d', 'world', 'Ann'), b, c],
  ],
  [
    'split at its start',
    { type: 'split', of: markOf(b), cut: 0, newId: 'd' },
    [a, segment('b', ''), segment('d', 'B'), c],
  ],
  ['merged', { type: 'merge', of: markOf(a) }, [segment('a', 'Hello world B', 'Ann'), c]],
  ['merged, as the last one', { type: 'merge', of: markOf(c) }, [a, b, c]],
  ['deleted', { type: 'delete', of: markOf(b) }, [a, c]],
  ['deleted, but changed meanwhile', { type: 'delete', of: markOf({ ...b, text: 'Other' }) }, [a, b, c]],
])('a segment is %s', (_, change, expected) => {
  expect(withChange([a, b, c], change)).toEqual(expected)
  // Changes must survive JSON. The null and the delete without a mark are dropped, while the good
  // change beside them is kept.
  expect(readChanges(JSON.parse(JSON.stringify({ changes: [change, null, { type: 'delete' }] })))).toEqual([change])
})

const BOTH = { toWord: true, toSentence: true }
const WORD = { toWord: true, toSentence: false }
const NONE = { toWord: false, toSentence: false }

// With both switches on, the sentence end at 12 wins over the nearer word end at 5. The text's own
// start and end aren't snapped to: place 0 gives 5, and 11 gives 6. The emoji takes up places 1
// and 2, so a cut at 2 would halve it and moves to 3.
test.each([
  ['Hello world. Next part', 3, BOTH, 12],
  ['Hello world', 8, WORD, 6],
  ['ab cde fg', 4, WORD, 3],
  ['Hello world', 0, WORD, 5],
  ['Hello world', 11, WORD, 6],
  ['Hello world', 5, WORD, 5],
  ['One. Two. Three', 6, { toWord: false, toSentence: true }, 4],
  ['One. Two six. Three', 8, { toWord: false, toSentence: true }, 4],
  ['a😀b', 2, NONE, 3],
])('%j is cut for the place %d at the right one', (text, place, snapping, cut) => {
  expect(cutAt(text, place, snapping, 0)).toBe(cut)
})

test.each([
  ['One. Two. Three', BOTH, [4, 9, 15]],
  ['ab cde fg', WORD, [3, 7, 9]],
  ['a😀b', NONE, [1, 3, 4]],
])('the keyboard reaches every cut of %j, there and back', (text, snapping, cuts) => {
  // Takes as many steps as there are cuts, each from where the last one ended.
  const walk = (from: number, step: 1 | -1) =>
    cuts.map(() => {
      from = nextCut(text, from, step, snapping)
      return from
    })
  expect(walk(0, 1)).toEqual(cuts)
  // Backwards the end is the starting point, so it drops out and 0 comes last: 4, 9, 15 becomes 9,
  // 4, 0.
  expect(walk(text.length, -1)).toEqual([...cuts.slice(0, -1).reverse(), 0])
})

test('a term is taken as it was typed, in whichever case', () => {
  // An unescaped "(b" would be an invalid regular expression.
  expect(matchesOf([a, segment('d', 'a (b'), segment('e', 'A (B')], '(b')).toEqual([1, 2])
  expect(matchesOf([a], '  ')).toEqual([])
  // Lowercasing "İ" in JavaScript gives two code units, so a plain lowercase comparison would miss
  // this one.
  expect(matchesOf([a, segment('i', 'İzmir')], 'izmir')).toEqual([1])
  expect(foundParts('A (B (b', '(b')).toEqual([
    { text: 'A ', isFound: false },
    { text: '(B', isFound: true },
    { text: ' ', isFound: false },
    { text: '(b', isFound: true },
  ])
})

test.each([
  ['text-only', 'Hello world\n\nB'],
  ['with-timestamps', '[0:05] Hello world\n\n[0:05] B'],
  ['complete', '[0:05] Ann: Hello world\n\n[0:05] B'],
] as const)('copied as %s', (format, text) => expect(transcriptText([a, b], format)).toBe(text))

test.for([
  ['https:', true],
  ['orvek-own:', false],
] as const)('at an address that begins with %s, a link to a moment is offered: %j', ([protocol, isOffered]) => {
  vi.stubGlobal('window', { location: { protocol } })
  onTestFinished(() => void vi.unstubAllGlobals())
  // No action is called here, so an empty object will do. The window must be stubbed before this
  // call.
  const { items } = segmentMenuSection(a, false, {} as SegmentActions)
  expect(items.some(({ id }) => id === 'segment-timestamp-link')).toBe(isOffered)
})
