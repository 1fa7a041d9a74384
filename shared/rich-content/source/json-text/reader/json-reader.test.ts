/*
 * Checks how far a JSON value reaches in three ways. Fixed cases pin the exact offsets for each
 * notation, random mixtures of scraps are held against what JSON.parse accepts, and the same
 * mixtures are read whole and in pieces, which must give the same tokens and the same final state.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { HUNT, textsOf } from '../../../testing/scraps'
import { JsonReader } from './json-reader'
import { JsonValues, scanJsonValue } from './json-values'
import { NOTATIONS, type Notation } from './rules'

// In the case with a raw line break, the string stops at offset 7, but `cut` stays 1: a key and
// its colon don't move it, only an opener, a closer or a finished value does. "12" at the end is a
// prefix, since more digits may follow.
test.for<[string, Notation, object]>([
  ['{"a":[1,-2e3,true,null,{}]} b', 'json', { status: 'complete', end: 27 }],
  ['[1,]', 'json', { status: 'broken', at: 3, cut: 3, prose: false }],
  ['[1,]', 'python', { status: 'complete', end: 4 }],
  ["{'a': None}", 'python', { status: 'complete', end: 11 }],
  ['{a: undefined,}', 'js', { status: 'complete', end: 15 }],
  ['{"a":"b" and', 'json', { status: 'broken', at: 9, cut: 8, prose: true }],
  ['{"a":"b\nc"}', 'json', { status: 'broken', at: 7, cut: 1, prose: true }],
  ['{"a":tr', 'json', { status: 'prefix' }],
  ['{"a":trx', 'json', { status: 'broken', at: 5, cut: 1, prose: true }],
  ['{"a":12', 'json', { status: 'prefix' }],
  ['[}', 'json', { status: 'broken', at: 1, cut: 1, prose: false }],
])('the value of %j in %s', ([text, notation, scan]) => {
  expect(scanJsonValue(text, notation)).toEqual(scan)
})

// biome-ignore format: a list of scraps reads better in rows
const SCRAPS = [
  '{', '}', '[', ']', '"', '\\', ',', ':', ' ', '\n', '-1.5e3', '01', '"a"', '"a":', '{"a":', '"__kind":', '"\\u005f_kind":',
  'true', 'tr', '\\"', '\\\\"', '\\u00', "'a'", 'a:', '{"__kind":"b"}',
]

/** Tries every end. */
function plainObject(text: string, start: number) {
  for (let end = start + 1; end <= text.length; end++) {
    if (text[end - 1] !== '}') continue
    try {
      // Of two equal keys the last one counts, so a later kind that is no text removes an earlier
      // one.
      const { __kind: kind } = JSON.parse(text.slice(start, end))
      return { status: 'complete', end, ...(typeof kind === 'string' && { kind }) }
    } catch {
      // It goes on, or is none.
    }
  }
  return undefined
}

test('objects are those that a whole reading would find', async () => {
  await fc.assert(
    fc.property(textsOf(SCRAPS, 12), (text) => {
      // One instance answers for all the braces, so that what it remembers from outer objects is
      // tested, too.
      const objects = new JsonValues(text)
      for (const { index } of text.matchAll(/\{/g)) expect(objects.objectAt(index)).toEqual(plainObject(text, index))
    }),
    HUNT,
  )
})

/** What a reader meets in a text that comes in pieces of this length, up to the first fault. */
function tokensIn(text: string, notation: Notation, length: number) {
  const json = new JsonReader(NOTATIONS[notation])
  const tokens: string[] = []
  for (let start = 0; start < text.length; start += length) {
    const piece = text.slice(start, start + length)
    for (let at = 0; at < piece.length && json.status !== 'broken'; ) {
      at = json.read(piece, at)
      // After a bracket, colon or comma `raw` still holds an older token, so it is left out.
      if (json.token) tokens.push(`${json.token} ${/^(?:key|string|scalar)$/.test(json.token) ? json.raw : ''}`)
    }
  }
  return [...tokens, json.status, json.begun]
}

test('a value is read alike in whatever pieces it comes', async () => {
  const given = fc.record({ text: textsOf(SCRAPS, 12), notation: fc.constantFrom<Notation>('json', 'python', 'js') })
  await fc.assert(
    fc.property(given, ({ text, notation }) => {
      const whole = tokensIn(text, notation, text.length)
      for (const length of [1, 2, 5]) expect(tokensIn(text, notation, length)).toEqual(whole)
    }),
    HUNT,
  )
})
