/*
 * Checks how the text of a fence is recognised when its language says little, and how blank lines
 * are taken off and put back. Tables and formulas are tried beside prose that merely resembles
 * them.
 */
import { expect, test } from 'vitest'
import { delimiterOf, sniffCode, withoutBlankLines } from './code-texts'

const ROWS = 'day,high\nMonday,4.1\nTuesday,3.9\nWednesday,4.0\n'

test.for([
  ['text', ROWS, 'csv'],
  ['python', ROWS, undefined],
  ['text', 'One, two,\nthree, four,\nfive, six,', undefined],
  ['txt', '$$ h = a $$', 'math'],
  ['plain', '$$ h $$ and $$ a $$', undefined],
] as const)('in a fence called %s, %o is %s', ([language, code, found]) => {
  expect(sniffCode(code, language)).toBe(found)
})

// In the first text the title has neither sign, so 'Day;Amount' decides. Semicolons inside a later
// cell don't count.
test.for([
  ['Statement\n\nDay;Amount\n02.01.2027;-45,00', ';'],
  ['Day,Amount\nMonday,"1;2;3"', ','],
  ['Day', ','],
] as const)('the cells of %o are parted by "%s"', ([text, sign]) => expect(delimiterOf(text)).toBe(sign))

test('rows that arrive stay a table from the third on', () => {
  const found = Array.from(ROWS, (_, length) => sniffCode(ROWS.slice(0, length + 1), 'text', true))
  // This index is the line break after Tuesday, which completes the third row.
  expect(found.indexOf('csv')).toBe(ROWS.indexOf('Wednesday') - 1)
  expect(found.slice(found.indexOf('csv')).every((each) => each === 'csv')).toBe(true)
})

test.for([
  ['\n\n    if tide:\n        sail()\n\n', '    if tide:\n        sail()'],
  [' \t\r\n  one  \r\n\r\n', '  one  '],
  ['one', 'one'],
] as const)('%o without the blank lines around it', ([text, code]) => {
  const rest = withoutBlankLines(text)
  expect([rest.code, rest.withAround(rest.code)]).toEqual([code, text])
})
