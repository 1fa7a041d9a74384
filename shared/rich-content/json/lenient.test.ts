import { expect, test } from 'vitest'
import { parseJsonLenient } from './lenient'

test.for([
  // Texts that strict JSON refuses.
  [String.raw`{"q": "\alpha + \beta"}`, { q: String.raw`\alpha + \beta` }],
  [String.raw`{"\alpha": "\\alpha \sqrt{2}"}`, { '\\alpha': String.raw`\alpha \sqrt{2}` }],
  [String.raw`["\alphabet", "\\\gamma"]`, ['\\alphabet', String.raw`\\gamma`]],
  // Texts that strict JSON reads, though not as they were meant.
  [String.raw`"\frac{1}{2}"`, String.raw`\frac{1}{2}`],
  [String.raw`"\theta, \nabla f, \times 2, \begin{x}, \rho"`, String.raw`\theta, \nabla f, \times 2, \begin{x}, \rho`],
  [String.raw`"one\nu and\tan apple\textra\rhome\\frac"`, 'one\nu and\tan apple\textra\rhome\\frac'],
  ['5', 5],
  [5, 5],
  ['{"a": 1', null],
  [undefined, null],
])('%j is read as %j', ([text, value]) => {
  expect(parseJsonLenient(text)).toEqual(value)
})
