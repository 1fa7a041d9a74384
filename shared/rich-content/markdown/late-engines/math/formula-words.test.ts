import { expect, test } from 'vitest'
import typesetter from './typesetter'

test.each([
  ['x^2+1', 'x squared plus 1'],
  ['\\frac{a}{b} = \\sqrt[4]{c}', 'a over b equals root 4 of c'],
  ['\\frac{a+1}{b}', 'fraction a plus 1, over b, end fraction'],
  [
    '\\sum_{i=1}^n a_i \\le \\sqrt{x+1}',
    'sum from i equals 1 to n of a sub i is at most square root of x plus 1, end root',
  ],
  [
    '\\begin{pmatrix}1&0\\\\0&1\\end{pmatrix}',
    'open parenthesis row 1: 1, 0; row 2: 0, 1; end rows, close parenthesis',
  ],
  [
    '\\lim_{x\\to 0} \\vec{v} \\neq e^{n+1}',
    'lim as x to 0 of v vector does not equal e to the power of n plus 1, end power',
  ],
  ['\\binom{n}{k}', 'open parenthesis n choose k close parenthesis'],
  ["f'(x), 90^\\circ \\text{ or less}", 'f prime open parenthesis x close parenthesis, 90 degrees or less'],
])('a screen reader says of %s: %s', (tex, words) => {
  for (const display of [false, true]) {
    const [, label = ''] = /"role":"img","ariaLabel":("[^"]*")/.exec(JSON.stringify(typesetter(tex, { display }))) ?? []
    expect(label).toBe(JSON.stringify(words))
  }
})
