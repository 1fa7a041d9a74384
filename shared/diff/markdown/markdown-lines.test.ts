/*
 * Checks the two readers of markdown lines without drawing anything: one cuts a line into styled
 * spans, the other names the block of each line in a list. A table pairs lines with the texts and
 * style bits expected of them. The tests after it cover how tints spread and how an open fence
 * carries over from line to line.
 */
import { expect, test } from 'vitest'
import { inlineSpans, STYLE } from './inline-spans'
import { lineBlocks } from './line-blocks'

const { bold, italic, code, strike, link } = STYLE

// Some lines must stay plain text: underscores within a word, stars with spaces beside them, a
// marker without a partner. The last line has 5 + 2000 characters, above the limit of 2000, so its
// stars stay visible.
test.for<[line: string, spans: [text: string, style: number][]]>([
  [
    'a **b** c',
    [
      ['a ', 0],
      ['b', bold],
      [' c', 0],
    ],
  ],
  [
    '*a* _b_ ~~c~~',
    [
      ['a', italic],
      [' ', 0],
      ['b', italic],
      [' ', 0],
      ['c', strike],
    ],
  ],
  ['***a***', [['a', bold | italic]]],
  [
    '**a *b* c**',
    [
      ['a ', bold],
      ['b', bold | italic],
      [' c', bold],
    ],
  ],
  ['snake_case_name', [['snake_case_name', 0]]],
  ['2 * 3 * 4', [['2 * 3 * 4', 0]]],
  ['\\*a*', [['*a*', 0]]],
  [
    '`a\\*b` ``c`d``',
    [
      ['a\\*b', code],
      [' ', 0],
      ['c`d', code],
    ],
  ],
  [
    '[the **tide**](https://a.example "High")',
    [
      ['the ', link],
      ['tide', link | bold],
    ],
  ],
  ['![A boat](boat.png)', [['A boat', 0]]],
  ['**open', [['**open', 0]]],
  [`**a**${'.'.repeat(2000)}`, [[`**a**${'.'.repeat(2000)}`, 0]]],
])('%s', ([line, spans]) => {
  expect(inlineSpans(line, 0, []).map(({ text, style }) => [text, style])).toEqual(spans)
})

test('a changed marker tints what it marks', () => {
  // Only the stars at 2 and 4 are tinted, yet `b` at 3 must come out tinted. Each `start` counts
  // hidden markers too, so the last span begins at 5.
  const tinted = [...'a *b* c'].map((character) => character === '*')
  expect(inlineSpans('a *b* c', 0, tinted)).toEqual([
    { start: 0, text: 'a ', style: 0, isTinted: false },
    { start: 3, text: 'b', style: italic, isTinted: true },
    { start: 5, text: ' c', style: 0, isTinted: false },
  ])
})

test('each line is the block that it starts', () => {
  const lines = [
    '## Tides',
    '  - high',
    '3) low',
    '> sea',
    '* * *',
    '',
    'text',
    '#tag',
    '```ts',
    '# code',
    '~~~',
    '````',
    '1234567890. x',
  ]
  // Inside the fence, `# code` is no heading, and `~~~` can't close what backticks opened. Four
  // backticks can close three. Ten digits are one too many for a list number.
  expect(lineBlocks(lines)).toEqual([
    { kind: 'heading', level: 2, prefix: 3 },
    { kind: 'bullet', indent: 2, prefix: 4 },
    { kind: 'ordered', indent: 0, marker: '3.', prefix: 3 },
    { kind: 'quote', prefix: 2 },
    { kind: 'rule' },
    { kind: 'blank' },
    { kind: 'paragraph', prefix: 0 },
    { kind: 'paragraph', prefix: 0 },
    { kind: 'fence-start' },
    { kind: 'code' },
    { kind: 'code' },
    { kind: 'fence-end' },
    { kind: 'paragraph', prefix: 0 },
  ])
})
