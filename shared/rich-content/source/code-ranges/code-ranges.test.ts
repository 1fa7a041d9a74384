/*
 * Holds the reading of code in text to exact answers: where fences and inline spans start, end and
 * stay open. The tables run from single lines, through whole texts, to text that is still
 * arriving. The last test has no fixed answers; it generates lists of lines and compares two ways
 * of finding a fence's close, `FenceCloses` with its index and `findFenceClose` line by line. A
 * rule about closing therefore has to change in both.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { FenceCloses } from './fence-closes'
import {
  beginsFence,
  type FenceLineSource,
  type FenceOpener,
  fenceLineRoles,
  findCodeRanges,
  findFenceClose,
  inlineCodeText,
  mapCodeRanges,
  mapInlineCodeSpans,
  openInlineCodeStart,
  parseFenceOpener,
  splitFencedCode,
} from './index'

// Backticks open a fence at any indentation but allow no further backtick on the line; tildes are
// the reverse, with at most three spaces before them.
test.for<[string, FenceOpener | null]>([
  ['```', { char: '`', ticks: 3, lang: '' }],
  ['      ```` js title=a', { char: '`', ticks: 4, lang: 'js' }],
  ['``` a`b', null],
  ['``', null],
  ['   ~~~~ a`b ~', { char: '~', ticks: 4, lang: 'a`b' }],
  ['    ~~~', null],
  ['> ```', null],
])('the opener in %j', ([line, opener]) => {
  expect(parseFenceOpener(line)).toEqual(opener)
})

test.for([
  ['  ```js', true],
  ['```js `a`', false],
  ['```a``` and b', false],
  ['~~~ a `b`', true],
  ['    ~~~', false],
  ['> > ```', true],
  ['> 1. ~~~', true],
  ['- ```', true],
  ['a ```', false],
] as const)('%j begins code: %s', ([line, begins]) => {
  expect(beginsFence(line)).toBe(begins)
  // `fenceLineRoles` gets here through the full scan, `beginsFence` by stripping marks from one
  // line, so the two must keep agreeing.
  expect(fenceLineRoles(line)[0] === 'open').toBe(begins)
})

/** Each line's role by its first letter. */
const rolesOf = (text: string) =>
  fenceLineRoles(text)
    .map((role) => role[0])
    .join('')

// Markdown that never balances is read twice: the last "```js" leaves a nested fence open, so the
// second reading ignores nesting, closes at the fourth line and lets the fifth open a new fence.
// Fences in backticks are placed first, which is why one cuts off the tildes above it.
test.for<[string, string, string]>([
  ['a closed fence', 'a\n```js\nb\n```\nc', 'pobcp'],
  ['an open one', 'a\n```\nb\n', 'pobb'],
  ['a shorter run inside', '````\n```\n````\n', 'obcp'],
  ['fences inside markdown', '```md\n```js\na\n```\n```\nb', 'obbbcp'],
  ['markdown that never balances', '```md\n```js\na\n```\n```js', 'obbco'],
  ['a run inside a text of JSON', '```json\n{"a": "```\n"}\n```', 'obbc'],
  ['a run behind the last brace of JSON', '```json\n{\n}```\na', 'obcp'],
  ['tildes up to the next backticks', '~~~\na\n```\nb\n```', 'obobc'],
  ['tildes that close', '~~~\n```\n~~~ \na', 'oobb'],
  ['a quote that ends', '> ```\n> a\nb', 'obp'],
  ['a quote in a quote', '> > ```\n> > a\n> b', 'obp'],
  ['a close in a quote', '> ```\n> a\n> ```\n> b', 'obcp'],
  ['markdown in a quote that never balances', '> ```md\n> ```js\n> ```\n> ```js\na', 'obcop'],
  ['a list item that ends', '- ~~~\n  a\n\nb', 'obbp'],
])('the lines of %s', ([, text, roles]) => {
  expect(rolesOf(text)).toBe(roles)
})

const rangesOf = (text: string) => findCodeRanges(text).map(({ start, end }) => text.slice(start, end))

test.for<[string, string[]]>([
  ['a `b` ``c ` d`` e', ['`b`', '``c ` d``']],
  ['\\`a` b`', ['` b`']],
  ['`a\n\nb`', []],
  ['`a\nb`\r\n```\r\nc\r\n```\r\n`d`', ['`a\nb`', '```\r\nc\r\n```', '`d`']],
  ['> `a`\n> ```\n> `b`\n`c`', ['`a`', '> ```\n> `b`', '`c`']],
  ['``` `a` b', ['`a`']],
])('the code in %j', ([text, code]) => {
  expect(rangesOf(text)).toEqual(code)
})

// With the pair at 0 and 2 refused, the run at 2 is free to open a span with the one at 4, which
// ends at 5.
test('a rejected pairing leaves its first run as text', () => {
  const vetoSpan = (_text: string, start: number) => start === 0
  expect(findCodeRanges('`a`b`', { vetoSpan })).toEqual([{ start: 2, end: 5, kind: 'span' }])
})

test('code is rewritten where it stands, and an answer is taken as it is', () => {
  const text = 'a `b` \\`c`\n\n`d`\n```\n`e`\n```'
  // The `$$` must come out unchanged, which a replacement string given to `String.replace` would
  // not allow. The backtick behind "c" finds no partner, as the blank line ends its paragraph.
  expect(mapCodeRanges(text, ({ kind }, raw) => `<${kind} $$ ${raw.length}>`)).toBe(
    'a <span $$ 3> \\`c`\n\n<span $$ 3>\n<fence $$ 11>',
  )
  expect(mapInlineCodeSpans('`a\n\nb` c', (_, raw) => inlineCodeText(raw))).toBe('a\n\nb c')
})

test.for([
  ['`a`', 'a'],
  ['`` ` ``', '`'],
  ['`  `', '  '],
  ['` a`', ' a'],
  ['`  a `', ' a'],
])('the code inside %j', ([raw = '', code]) => {
  expect(inlineCodeText(raw)).toBe(code)
})

// Only as many quote marks go as the opener has, so "> > > a" keeps one, and a list item's
// indentation stays in the body. Text glued before the closing run stays too.
test.for<[string, ReturnType<typeof splitFencedCode>]>([
  ['```js x\na\n\nb\n```', { opener: { char: '`', ticks: 3, lang: 'js' }, body: 'a\n\nb', closed: true }],
  ['~~~\r\na\r\n```', { opener: { char: '~', ticks: 3, lang: '' }, body: 'a\n```', closed: false }],
  ['```json\n{\n}```', { opener: { char: '`', ticks: 3, lang: 'json' }, body: '{\n}', closed: true }],
  ['> > ```\n> > > a\n> > ```', { opener: { char: '`', ticks: 3, lang: '' }, body: '> a', closed: true }],
  ['- ```\n  a\n  ```', { opener: { char: '`', ticks: 3, lang: '' }, body: '  a', closed: true }],
  ['```', { opener: { char: '`', ticks: 3, lang: '' }, body: '', closed: false }],
  ['a\n```', null],
])('the parts of %j', ([text, parts]) => {
  expect(splitFencedCode(text)).toEqual(parts)
})

// A closing run at the very end may still grow, so "see `foo`" counts as open until another
// character follows.
test.for<[string, number]>([
  ['see `foo', 4],
  ['see `foo` and ``', 14],
  ['see `foo` and `b', 14],
  ['see `foo`', 4],
  ['see `foo` ', -1],
  ['see `foo\n', 4],
  ['see `foo\n> ', 4],
  ['see `foo\n\n', -1],
  ['see `foo\n \t', 4],
  ['see `foo\r\n\r\n', -1],
  ['```\nsee `foo', -1],
  ['> see `foo\n> ', 6],
  ['', -1],
])('the inline code that %j leaves open starts at %i', ([text, start]) => {
  expect(openInlineCodeStart(text)).toBe(start)
})

/**
 * A null is a line outside the fence's container, where reading stops.
 */
const LINES = ['```', '````', '```md', '```js', '````md', 'a```', '"```', '```json', '``` a`', '~~~', '~~~~', 'a', null]

test('many fences close where each of them would alone', async () => {
  const source = fc.record({
    lines: fc.array(fc.constantFrom(...LINES), { minLength: 1, maxLength: 14 }),
    streaming: fc.boolean(),
    hasOpenTail: fc.boolean(),
  })
  await fc.assert(
    fc.property(source, ({ lines, streaming, hasOpenTail }) => {
      const given: FenceLineSource = {
        count: lines.length,
        line: (index) => lines[index] ?? null,
        openTail: (index) => hasOpenTail && index === lines.length - 1,
        streaming,
      }
      const closes = new FenceCloses(given)
      // Lines from the first null on are not indexed, so only openers before `end` can be
      // compared.
      for (const [index, line] of lines.slice(0, closes.end).entries()) {
        const opener = parseFenceOpener(line ?? '')
        if (opener) expect(closes.closeOf(index, opener)).toEqual(findFenceClose(given, index, opener))
      }
    }),
    { seed: 1, numRuns: 2000 },
  )
})
