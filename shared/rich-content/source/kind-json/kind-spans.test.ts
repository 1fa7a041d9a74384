/*
 * Checks the way from a text to the JSON of the kinds in it: spans are found, then decoded or
 * repaired, and normalizing puts the results back into the text. The converters for object
 * literals and dictionaries, which decoding falls back on, are also tested alone. The last tables
 * read a kind's name and judge a text that is still arriving by its beginning.
 */
import { afterEach, expect, test } from 'vitest'
import {
  decodeKindSpan,
  findKindJsonSpans,
  hasKindJsonSpans,
  normalizeKindJsonText,
  repairKindSpan,
} from './kind-spans'
import { setKindStateProbe } from './known-kinds'
import { dictReprToJson, objectLiteralToJson } from './object-texts'
import { classifyKindJsonStart, kindJsonProseCut, readKindFromText } from './read-kind'

// The table of starts sets a probe that calls one kind absent; this keeps it from the tests that
// follow.
afterEach(() => setKindStateProbe(() => null))

/**
 * Encoded twice, so three backslashes stand before each inner quote. `slice(3, -3)` takes off what
 * the two encodings put around the object, leaving it from brace to brace.
 */
const twice = JSON.stringify(JSON.stringify('{"__kind":"a","b":"c\\nd"}'))
/** Family, status and what stands in the text, then the object as JSON. */
test.for<[string, string[], string[]?]>([
  ['a {"__kind":"a"} b', ['lifted complete {"__kind":"a"}', '{"__kind":"a"}']],
  ['{"x":{}} "__kind":"a"', []],
  ['{"b":[{"c":1},{"__kind":"a"}]}', ['lifted complete {"__kind":"a"}', '{"__kind":"a"}']],
  [String.raw`{"\_\_kind":"a"}`, [String.raw`lifted complete {"\_\_kind":"a"}`, '{"__kind":"a"}']],
  [String.raw`{"\__kind":"a"}`, [String.raw`markdown complete {"\__kind":"a"}`, '{"__kind":"a"}']],
  ['{"__kind":"a","b":[1,', ['lifted prefix {"__kind":"a","b":[1,', '{"__kind":"a","b":[1]}']],
  ['{"__kind":"a","b":1, and so on', ['lifted broken {"__kind":"a","b":1,', '{"__kind":"a","b":1}']],
  ['{"__kind":"a","b":[1,],} c', ['lifted complete {"__kind":"a","b":[1,],}', 'null']],
  [twice, [], [`escaped complete ${twice.slice(3, -3)}`, '{"__kind":"a","b":"c\\nd"}']],
  [String.raw`{\"__kind\":\"a\",\"b\":\"c\\`, [], [String.raw`escaped prefix {\"__kind\":\"a\",\"b\":\"c\\`, 'null']],
  ["{'__kind': 'it''s'}", [], ["python complete {'__kind': 'it''s'}", 'null']],
  ['{“__kind”: “a”}', [], ['smart complete {“__kind”: “a”}', '{"__kind": "a"}']],
  ['{&quot;__kind&quot;:&quot;a&quot;,&qu', [], ['entity prefix {&quot;__kind&quot;:&quot;a&quot;,&qu', 'null']],
  ["{__kind: 'it\\'s', b: [1,]}", [], ["js complete {__kind: 'it\\'s', b: [1,]}", '{"__kind": "it\'s", "b": [1]}']],
  ['`{"__kind":"a"}`', []],
])('the kinds in %j', ([text, plain, all = plain]) => {
  // A complete span is decoded as it stands, any other is repaired first. `{"__kind":"a","b":[1,`
  // loses its last comma and gains `]}`. The text `null` means that no JSON came out, as for a
  // string left open or a trailing comma in plain JSON.
  const described = (families?: 'all') =>
    findKindJsonSpans(text, families ? { families } : {}).flatMap((span) => [
      `${span.family} ${span.status} ${text.slice(span.start, span.end)}`,
      String(span.status === 'complete' ? decodeKindSpan(span) : repairKindSpan(span)),
    ])
  // Without `families`, just the lifted and markdown spans are returned. A row with no third entry
  // expects the same spans both times.
  expect(described()).toEqual(plain)
  expect(described('all')).toEqual(all)
})

test('an object is found whole, however long it is', () => {
  const long = JSON.stringify({ __kind: 'a', list: Array.from({ length: 2000 }, (_, index) => `"${index}"`) })
  // The object is far longer than the first window of 128 characters, so it is read again in
  // windows four times as large until its end is in sight. The second search has to go on behind
  // the first object.
  const spans = findKindJsonSpans(`a ${long} b ${long}`)
  expect(spans.map(({ start, end }) => [start, end])).toEqual([
    [2, long.length + 2],
    [long.length + 5, 2 * long.length + 5],
  ])
})

test.for([
  ['{a: "x, ]", b: 1,}', '{"a": "x, ]", "b": 1}'],
  ["{a: 'say \"b\"', /* it's */ c: 1}", '{"a": "say \\"b\\"",   "c": 1}'],
  ['{a: 1e5, b: 1 2}', null],
  ['{a: "b', null],
] as const)('the object literal %j is %j', ([text, json]) => {
  // A comment becomes one blank, which with those around it makes the three before `"c"`. Its
  // apostrophe opens no string, and the comma inside `"x, ]"` stays while the one before the brace
  // goes.
  expect(objectLiteralToJson(text)).toBe(json)
})

test.for([
  [`{'a': True, "b": None, 'c': 'it\\'s "True"'}`, `{"a": true, "b": null, "c": "it's \\"True\\""}`],
  ["{'a", null],
] as const)('the dictionary %j is %j', ([text, json]) => {
  // `True` turns into `true` only outside of strings.
  expect(dictReprToJson(text)).toBe(json)
})

test.for([
  ['{"__kind\u200b": "a\u200b"}', '{"__kind": "a\u200b"}'],
  ['See {"__kind\u200b": "a\u200b"}', 'See {"__kind": "a\u200b"}'],
  [String.raw`See {"\_\_kind": "a", "b": "$$"} x`, 'See {"__kind": "a", "b": "$$"} x'],
  [String.raw`See {"\_\_kind": "a", "b": 1, x`, 'See {"__kind":"a","b":1} x'],
  ['a kind', 'a kind'],
] as const)('%j is plainly %j', ([text, plain]) => {
  // Only the key loses its invisible characters; the value keeps them. `$$` must come through as
  // two signs, which a replacement string would make one. The broken object loses its blanks,
  // since repairing joins its tokens without them.
  expect(normalizeKindJsonText(text)).toBe(plain)
})

test.for<[string, object, string | null]>([
  ['{"__kind":"a.b-c:1"}', {}, 'a.b-c:1'],
  ['{"__kind":"a b"}', {}, null],
  [String.raw`{"__kind":"\u0061"}`, {}, 'a'],
  ["{__kind: 'a'}", {}, null],
  ["{__kind: 'a'}", { json5: true }, 'a'],
  [String.raw`{\"__kind\": \"a\"}`, { escaped: true }, 'a'],
  ["{'__kind': 'a'}", { python: true }, 'a'],
  [String.raw`{"\_\_kind": "a"}`, { markdown: true }, 'a'],
])('%j names, with %j, the kind %s', ([text, forms, kind]) => {
  expect(readKindFromText(text, forms)).toBe(kind)
})

test.for([
  ['', 'undecided'],
  ['// a', 'undecided'],
  ['{', 'undecided'],
  ['[ {"', 'undecided'],
  ['{"__k', 'undecided'],
  ['{"__kind"', 'kind'],
  ['{"__kind":"a', 'kind'],
  ['{"__kind":"gone"}', 'not_kind'],
  ['{"__kind":1', 'not_kind'],
  ['{"a":1', 'not_kind'],
  ['{"a":1,"__ki', 'undecided'],
  ['{"a":1,"__kind" ', 'undecided'],
  ['{"a":",\\"__ki', 'not_kind'],
  ['["__ki', 'not_kind'],
  [`{"${'a'.repeat(2000)}`, 'not_kind'],
  ['Hello', 'not_kind'],
] as const)('%j starts as %s', ([text, start]) => {
  setKindStateProbe((kind) => (kind === 'gone' ? 'absent' : null))
  // While more text could still bring a kind, the answer stays `undecided`. A quote escaped inside
  // a value begins no key, and a first key of 2000 letters ends the waiting.
  expect(classifyKindJsonStart(text)).toBe(start)
})

test('a kind may break off into ordinary text', () => {
  const texts = ['{"__kind":"a","b":1 and more', '{"__kind":"a","b":1}', '{"a":1 "__kind":"a"']
  // 19 is the place right behind the `1`, where the prose begins. The last text has no comma
  // before its key, yet gives no cut either.
  expect(texts.map(kindJsonProseCut)).toEqual([19, null, null])
  // The second text has the key but no brace before it, so there is no object to find.
  expect(['{"__kind":"a"', 'a "__kind":"a"'].map(hasKindJsonSpans)).toEqual([true, false])
})
