/*
 * Checks how a kind is noticed, first by the patterns for its key, then in whole texts and values.
 * The tables pair an input with its verdict or offset, and their texts use real invisible
 * characters and raw backslashes. The only state that is shared is the probe for known kinds,
 * which the last test sets.
 */
import { afterEach, expect, test } from 'vitest'
import { hasKindKey, mentionsKind, mentionsKindKeyInAnyForm } from './key-forms'
import {
  frontMatterEnd,
  isKindPayloadText,
  looksLikeKindAnswer,
  readDeclaredKind,
  stripLeadingComments,
  valueHasLiveKind,
} from './kind-signals'
import { setKindStateProbe } from './known-kinds'

// Puts back a probe that answers null, so that no test runs with another's verdicts.
afterEach(() => setKindStateProbe(() => null))

const FORMS = ['json5', 'markdown', 'escaped', 'python', 'smart', 'entity', 'js'] as const

test.for([
  ['{"__kind" : "a"}', 'plain'],
  ['{"__kind": null}', 'plain'],
  ['{"__kind":', 'plain'],
  [String.raw`{"\u005f_\u006bind": "a"}`, 'plain'],
  ['{"__kind\u200b": "a"}', 'plain'],
  ['{"__kind":  {', ''],
  ['{"__kind":  [', ''],
  ['{"__kind":  1', ''],
  ['{"__kind":  -1', ''],
  ['{"__kind":  true', ''],
  ['{"__kind":  false', ''],
  ['{ __kind: null}', 'json5'],
  ["a\n  '__kind': b", 'json5'],
  ["{'__kind': 'a'}", 'json5 python'],
  ['{a: 1, __kind: "a"}', 'json5 js'],
  ['my__kind: "a"', ''],
  [String.raw`{"\_\_kind": "a"}`, 'markdown'],
  [String.raw`{\"__kind\": \"a\"}`, 'escaped'],
  ['{“__kind”: “a”}', 'smart'],
  ['{&QUOT;__kind&#x022;: &quot;a', 'entity'],
  ['{&quot;__kind&#34;: 1', ''],
] as const)('%j has a key in the forms "%s"', ([text, forms]) => {
  // The plain form is tried whatever the options say, so a plain key would show up under each
  // form. The forms are therefore asked one by one only when plain JSON fails.
  const taken = hasKindKey(text) ? ['plain'] : FORMS.filter((form) => hasKindKey(text, { [form]: true }))
  expect(taken.join(' ')).toBe(forms)
})

test('a key may mix the forms', () => {
  // `&lowbar;` fits none of the single forms, so this reaches `findAnyFormKey`, which needs all
  // four of its options set.
  expect(mentionsKindKeyInAnyForm(String.raw`{\"&lowbar;\u200b_kind\": \"a\"}`.replace('\\u200b', '\u200b'))).toBe(true)
  expect(mentionsKind('_\u200b')).toBe(true)
})

test.for<[string, boolean]>([
  ['An answer {"__kind":"a"}', true],
  ['```json\n{"__kind":"a"}\n```', true],
  ['> ~~~\n> {"__kind":"a"}\n> ~~~', true],
  ['```js\n{"__kind":"a"}\n```', false],
  ['`{"__kind":"a"}`', false],
  ['a {"__kind":"a","b":"`"} ` c', true],
  ['---\n__kind: a\n...\n{"a":1}', false],
])('%j is an answer with kinds: %s', ([text, isOne]) => {
  expect(looksLikeKindAnswer(text)).toBe(isOne)
})

test.for([
  ['---\r\na\n---\r\nb', 11],
  ['\uFEFF+++\n...\n+++', 12],
  ['--- \na\n---', 0],
  ['---\na', 0],
] as const)('the front matter of %j ends at %d', ([text, end]) => {
  // The offset is that of the line feed, so a carriage return before it is counted: 11, not 10.
  expect(frontMatterEnd(text)).toBe(end)
})

test.for([
  [' // a\n /* b */ c', 'c'],
  [' // a', ''],
  ['/* b', ''],
  ['a', 'a'],
] as const)('%j without its first comments is %j', ([text, rest]) => {
  expect(stripLeadingComments(text)).toBe(rest)
})

test('a value has a kind wherever it is named, unless that is known to be gone', () => {
  setKindStateProbe((kind) => (kind === 'gone' ? 'absent' : 'loaded'))
  const nested = (depth: number): unknown => (depth === 0 ? { __kind: 'a' } : { a: nested(depth - 1) })
  const circle: Record<string, unknown> = {}
  circle.self = circle
  const values = [{ __kind: ' gone ' }, circle, nested(64), nested(65), ['x', '{"__kind":"a"}'], { __kind: ' ' }]
  // The innermost object of `nested(64)` lies at depth 64, which is still searched; one level more
  // is not. The circle ends because objects already seen are skipped.
  expect(values.map(valueHasLiveKind)).toEqual([false, false, true, false, true, false])
  expect(isKindPayloadText(String.raw`{"a":"{\"__kind\":\"b\"}"}`)).toBe(true)
  expect([{ __kind: ' a' }, { __kind: ' ' }, [], null].map(readDeclaredKind)).toEqual([' a', null, null, null])
})
