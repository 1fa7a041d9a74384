/*
 * Checks what `firstLines` shows of a text that nobody has read yet: JSON laid out, anything else
 * unchanged, and never more than the beginning.
 */
import { expect, test } from 'vitest'
import { JsonDocument, READ_AT_ONCE_CHARS } from './document'
import { BEGINNING_CHARS } from './lines'

const long = 'x '.repeat(READ_AT_ONCE_CHARS)

test.for<[string, string, string]>([
  ['JSON is laid out', `{"a":[1],"b":"${long}"}`, '{\n  "a": ['],
  ['other text is left as it is', `42 rows follow\n${long}`, '42 rows follow\nx x'],
  ['also if it begins with a bracket', `[12:30] started\n${long}`, '[12:30] started'],
])('of a long text the first lines show before it is read: %s', ([, text, beginning]) => {
  expect(new JsonDocument(text).firstLines(3).slice(0, beginning.length)).toBe(beginning)
})

test('of a text that is one line no more shows before it is read than can be drawn at once', () => {
  // The opening quote takes one unit and each emoji two, so a cut at BEGINNING_CHARS would split a
  // pair and falls one unit earlier.
  expect(new JsonDocument(JSON.stringify('😀'.repeat(READ_AT_ONCE_CHARS))).firstLines(3)).toHaveLength(
    BEGINNING_CHARS - 1,
  )
})
