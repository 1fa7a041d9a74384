import { expect, test } from 'vitest'
import {
  displayMathPairs,
  findInlineMathClose,
  looksLikeDisplayMath,
  looksLikeInlineTex,
  looksLikeMathToken,
  provisionalMathStart,
} from './math-delimiters'

const WORDS = 'one two three four five six'

test.for<[string, string[]]>([
  ['$$...$$ and $$x$$', ['x']],
  ['$$ \\frac{a}{b} $$', [' \\frac{a}{b} ']],
  [`$$${WORDS}$$x$$`, ['x']],
  ['`$$` a $$x$$', ['x']],
  ['$$a\n\nb$$', []],
  ['  $$ \na\n\nb\n$$', [' \na\n\nb\n']],
  ['$$a$$$$b$$', ['a', 'b']],
  [`$$${'x'.repeat(601)}$$`, []],
  ['$$- a$$', []],
  ['$$\na\n- b\n+ c\n$$', ['\na\n- b\n+ c\n']],
  ['$$\\alpha [a](b)$$', []],
])('display math in %j', ([text, bodies]) => {
  expect([...displayMathPairs(text)].map(([opener, closer]) => text.slice(opener + 2, closer))).toEqual(bodies)
})

test('a TeX command lets display math hold more words, and names of environments are none', () => {
  expect(looksLikeDisplayMath(`\\text{${WORDS} seven}`)).toBe(true)
  expect(looksLikeDisplayMath(`\\text{${WORDS} ${WORDS} ${WORDS}}`)).toBe(false)
  expect(looksLikeDisplayMath('{cases}{align*} one two three four five')).toBe(true)
})

test.for<[string, number]>([
  ['a\n$$\nx = 1\n', 2],
  ['a $$x\n', 2],
  ['a $$x\n\nb', -1],
  ['$$x$$ $$', 6],
  [`$$${' '.repeat(700)}`, 0],
  [`$$ ${'x'.repeat(600)} `, 0],
  [`$$ ${'x'.repeat(601)}`, -1],
  ['$$ see [a](b', -1],
  ['`$$`', -1],
])('the math that %j may still open starts at %i', ([text, start]) => {
  expect(provisionalMathStart(text)).toBe(start)
})

test.for<[string, string | undefined]>([
  ['$x^2$', 'x^2'],
  ['$n$th', 'n'],
  ['$n$s', 'n'],
  ['$foo$bar', undefined],
  ['$5 and $6', undefined],
  ['$5 and $', undefined],
  ['$5$x', undefined],
  ['$10%$', undefined],
  ['$10\\%$', '10\\%'],
  ['$e.g. a$', undefined],
  ["$it's$", undefined],
  ['$HOME/x$', 'HOME/x'],
  ['$HOME/$', undefined],
  [`\${a.b}$`, undefined],
  [`$a\${b}`, undefined],
  ['$a$$', undefined],
  ['$a\nb$', undefined],
  ['$a\\$b$', 'a\\$b'],
  ['$sin over cos$', 'sin over cos'],
  ['$one two$', undefined],
  ['$...$', undefined],
  [`$${'x'.repeat(400)}$`, 'x'.repeat(400)],
  [`$${'x'.repeat(401)}$`, undefined],
  ['$D = ]0, 1[$ and', 'D = ]0, 1['],
  ['$a[$ and', undefined],
])('the inline math that %j begins with', ([text, body]) => {
  const end = findInlineMathClose(text, 0)
  expect(end === -1 ? undefined : text.slice(1, end - 1)).toBe(body)
})

test.for([
  ...[
    'Дрон — 500$, батарея — 80$.',
    'від 500$–800$',
    '**500$**, батарея **80$**',
    'It costs 500$, or 80$.',
    '|500$|80$|',
    '500$=20 750 грн, 80$=3 320 грн',
  ],
  ...['Бюджет: $ціна одного дрона$', 'Кафе: $один, два$'],
])('%j has no formula', (text) => {
  expect(
    [...text.matchAll(/\$/g)].map(({ index }) => findInlineMathClose(text, index)).filter((end) => end > 0),
  ).toEqual([])
})

test.for<[string, string, boolean]>([
  ['x_1', '', true],
  ['a, b', '', false],
  ['x = 1', 'a', false],
  ['x = 1', ' ', true],
  ['foo_bar', ' ', false],
  [' ', ' ', false],
])('%j in brackets behind %j is math: %s', ([body, before, isMath]) => {
  expect(looksLikeInlineTex(body, before)).toBe(isMath)
})

test.for([
  ...["x'", 'x2', 'f(x)', '2^n', 'sin(x)', 'a b', '(n - 1)', '\\pi', "f'(x)"].map((text) => [text, true] as const),
  ...['2024', 'is it', 'e.g. a', 'x ', '', 'ab', "a'b(c)", 'a, b'].map((text) => [text, false] as const),
])('%j reads as math by itself: %s', ([text, isMath]) => {
  expect(looksLikeMathToken(text)).toBe(isMath)
})
