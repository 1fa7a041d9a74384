import { expect, test } from 'vitest'
import { parseJsonLenient } from './lenient'

test.for([
  // Texts that strict JSON refuses.
  [String.raw`{"q": "\alpha + \beta"}`, { q: String.raw`\alpha + \beta` }],
  [String.raw`{"\alpha": "\\alpha \sqrt{2}"}`, { '\\alpha': String.raw`\alpha \sqrt{2}` }],
  [String.raw`["\alphabet", "\\\gamma"]`, ['\\alphabet', String.raw`\\gamma`]],
  [String.raw`"\(x\), \{1,\,2\}, \Vert, \unlhd \u0041 \top"`, String.raw`\(x\), \{1,\,2\}, \Vert, \unlhd A \top`],
  [
    String.raw`"\alpha\nother\nelse\nmiddle \nu, \not= \textup{x}"`,
    '\\alpha\nother\nelse\nmiddle \\nu, \\not= \\textup{x}',
  ],
  // Texts that strict JSON reads, though not as they were meant.
  [String.raw`"\frac{1}{2}"`, String.raw`\frac{1}{2}`],
  [String.raw`"\theta, \nabla f, \times 2, \begin{x}, \rho"`, String.raw`\theta, \nabla f, \times 2, \begin{x}, \rho`],
  [String.raw`"one\nu and\tan apple\textra\rhome\\frac"`, 'one\nu and\tan apple\textra\rhome\\frac'],
  [String.raw`"\bigcup_i A_i \backslash B\nmid"`, '\\bigcup_i A_i \\backslash B\nmid'],
  ['\ufeff5\n', 5],
  [5, 5],
  ['{"a": 1', null],
  [undefined, null],
])('%j is read as %j', ([text, value]) => {
  expect(parseJsonLenient(text)).toEqual(value)
})

test('strings of many megabytes are read', () => {
  const formula = `${'x'.repeat(12_000_000)}\\frac12`
  expect(parseJsonLenient(`"${formula}"`)).toBe(formula)
})
