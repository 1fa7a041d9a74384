/*
 * Pins down which texts are shown as code and what is read from the others, with one row for each
 * text and its result.
 */
import { expect, test } from 'vitest'
import { isPatch, parseDiffSpec } from './diff-spec'

test.for([
  ['--- a.txt\n+++ b.txt', true],
  ['@@ -1 +1 @@\n-a\n+b', true],
  ['["a"]', true],
  ['```js\n{"old": "a"}\n```', true],
  ['```json\n{"old": "a"}\n```', false],
  ['{"old": "- a\\n+ b"}', false],
  ['{\n- broken', false],
  ['  ', false],
] as const)('%j is shown as code: %s', ([text, isCode]) => {
  expect(isPatch(text)).toBe(isCode)
})

/**
 * A text without `split` is shown side by side, but this doesn't count as the answer's own
 * decision. The third row below gives `split` itself, so it doesn't use these defaults.
 */
const SPLIT = { split: true, isSplitGiven: false }

test.for([
  ['{"before": "a", "after": "b"}', { old: 'a', new: 'b', ...SPLIT }],
  ['```json\n{"old": "a", "new": 2,}\n```', { old: 'a', new: '2', ...SPLIT }],
  [
    '{"title": "T", "new": {"a": 1}, "split": false}',
    { title: 'T', old: '', new: '{\n  "a": 1\n}', split: false, isSplitGiven: true },
  ],
  ['{"old": "", "new": ""}', { error: 'Diff needs at least one of `old` / `new`.' }],
  ['{"old": "a', { error: 'Diff needs a JSON object with `old` and `new` strings.' }],
  ['[1]', { error: 'Diff needs a JSON object with `old` and `new`.' }],
] as const)('%s', ([text, spec]) => {
  expect(parseDiffSpec(text)).toEqual(spec)
})
