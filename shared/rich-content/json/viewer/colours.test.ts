/*
 * Checks how a text is coloured, cut into lines and searched, mostly with tables of inputs and
 * expected pieces. The colours are also compared between a text taken in steps and the same text
 * taken at once, over generated inputs.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { findPattern, GrowingColours, highlightJsonTokens, splitPieceLines } from './colours'
import { firstLines, hasLongLine } from './lines'

const shown = (text: string) =>
  highlightJsonTokens(text).map((piece) => (piece.kind ? `${piece.kind}:${piece.text}` : piece.text))

// A string without an end is coloured up to the end of the text, and the `true` in `untrue` stays
// plain because a literal needs a word boundary.
test.for<[string, string[]]>([
  ['{"a": 1}', ['{', 'key:"a"', ':', ' ', 'literal:1', '}']],
  ['["a: b", true]', ['[', 'string:"a: b"', ', ', 'literal:true', ']']],
  ['{"a\\"b" : -1.5e+3}', ['{', 'key:"a\\"b"', ' :', ' ', 'literal:-1.5e+3', '}']],
  ['untrue null', ['untrue ', 'literal:null']],
  ['["open \\" and on: 12', ['[', 'string:"open \\" and on: 12']],
  ['"end\\', ['string:"end\\']],
  ['', []],
])('the colours of %j', ([text, pieces]) => {
  expect(shown(text)).toEqual(pieces)
})

// The parts are chosen so that a cut can fall after a backslash, inside a number or within `true`.
// The fixed seed repeats the same cases on each run.
test('a text that arrives piece by piece gets the same colours as a whole one', async () => {
  const text = fc
    .array(fc.constantFrom('"', '\\', 'a', ':', ' ', '\n', '1', '.', 'e', 'true', '{', '}'))
    .map((parts) => parts.join(''))
  await fc.assert(
    fc.property(text, fc.array(fc.nat(8)), (whole, sizes) => {
      const colours = new GrowingColours()
      let length = 0
      // A size of 0 hands over the same text again, and a sum past the end hands over the whole.
      for (const size of sizes) {
        length += size
        colours.take(whole.slice(0, length))
      }
      colours.take(whole)
      expect(colours.runs().flat()).toEqual(highlightJsonTokens(whole))
    }),
    { seed: 4711 },
  )
})

test('lines are cut in plain pieces alone, and an empty one stays', () => {
  const lines = splitPieceLines(highlightJsonTokens('[\n\n1]\n'))
  expect(lines.map((pieces) => pieces.map(({ text }) => text).join(''))).toEqual(['[', '', '1]', ''])
})

// The dot is matched literally, so `aXb` is not found.
test.for<[string, string, string[]]>([
  ['Ada, ADA', 'ada', ['Ada', 'ADA']],
  ['İİ a.b aXb', 'a.b', ['a.b']],
  ['IŞIK, İzmir', 'ışık', ['IŞIK']],
  ['text', '', []],
])('in %j, %j finds %j', ([text, find, matches]) => {
  const pattern = findPattern(find)
  expect(pattern ? [...text.matchAll(pattern)].map(([found]) => found) : []).toEqual(matches)
})

// The limit is 10,000 characters: a line of that length may stand unwrapped, one more may not.
test('the first lines, and whether one is too long to stand unwrapped', () => {
  expect(['a\nb\nc', 'a\nb', 'a'].map((text) => firstLines(text, 2))).toEqual(['a\nb', 'a\nb', 'a'])
  const long = 'x'.repeat(10_001)
  expect([`a\n${long}`, `${long}\na`, `a\n${long.slice(1)}\nb`].map(hasLongLine)).toEqual([true, true, false])
})
