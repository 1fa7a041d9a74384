/*
 * Runs `diffText` on whole texts and compares its rows, unified list and counts with expected
 * ones. `written` shortens rows to strings so that a case fits on a line. The later tests go past
 * the limits on table size, by large texts or a small `maxLcsCells`, to see where lines are cut
 * into pieces, shown whole or given up.
 */
import { expect, test, vi } from 'vitest'
import { type DiffOptions, diffText, summarizeDiffStats, type TextDiff } from '..'

/** A row as "12=12 same", "3~3 a[-old-] | a[+new+]", "4-", "+4"; marks stand only where the row carries them. */
function written({ rows }: TextDiff): string[] {
  // `?.` ends the whole chain when there are no segments, so `??` then falls back to the plain
  // text.
  const side = (cell: TextDiff['rows'][number]['left']) =>
    cell.segments
      ?.map(({ type, value }) => (type === 'unchanged' ? value : type === 'removed' ? `[-${value}-]` : `[+${value}+]`))
      .join('') ?? cell.content
  return rows.map(({ type, left, right }) => {
    if (type === 'removed') return `- ${side(left)}`
    if (type === 'added') return `+ ${side(right)}`
    return type === 'unchanged' ? `= ${side(left)}` : `~ ${side(left)} | ${side(right)}`
  })
}

const lines = (count: number, write: (line: number) => string) => Array.from({ length: count }, (_, k) => write(k))

// Splitting an empty text gives one empty line, hence a row even for two empty texts. Similarity
// is measured on the old line: of `a` nothing is kept, so it has no marks, while an empty old line
// counts as fully kept. In `keep one two`, 9 of 12 characters stay, so it pairs with the second
// new line. The two emoji share their first UTF-16 half, and would get marks if cut there.
test.for<[name: string, old: string, now: string, rows: string[], summary: string, options?: DiffOptions]>([
  ['two empty texts', '', '', ['= '], 'No changes'],
  ['a letter that goes', 'a', '', ['~ a | '], '~1'],
  ['a letter that comes', '', 'a', ['~  | [+a+]'], '~1'],
  ['a last line feed that goes', 'a\n', 'a', ['= a', '- '], '-1'],
  ['a changed word', 'the red fox', 'the blue fox', ['~ the [-red-] fox | the [+blue+] fox'], '~1'],
  ['nothing in common', 'red', 'blue', ['~ red | blue'], '~1'],
  ['characters', 'cat', 'cut', ['~ c[-a-]t | c[+u+]t'], '~1', { granularity: 'character' }],
  ['a character of two halves', '😀', '😁', ['~ 😀 | 😁'], '~1', { granularity: 'character' }],
  [
    'only the first removed and the last added line are alike',
    'keep one two\nxyz',
    'abc\nkeep one three',
    ['+ abc', '~ keep one [-two-] | keep one [+three+]', '- xyz'],
    '+1 -1 ~1',
  ],
  [
    'by position, without marks',
    'keep one two\nxyz',
    'abc\nkeep one three',
    ['~ keep one two | abc', '~ xyz | keep one three'],
    '~2',
    { wordLevel: false },
  ],
  ['blanks at the ends of lines', 'a \nb', 'a\nb\t', ['= a ', '= b'], 'No changes', { ignoreTrailingWhitespace: true }],
  ['a Windows line end', 'a\r\nb', 'a\nb', ['~ a[-\r-] | a', '= b'], '~1'],
])('%s', ([, old, now, rows, summary, options]) => {
  const diff = diffText(old, now, options)
  expect(written(diff)).toEqual(rows)
  expect(summarizeDiffStats(diff.stats)).toBe(summary)
  expect(diff.hasChanges).toBe(summary !== 'No changes')
})

test('a modified pair stands in the unified list as its removed and then its added line', () => {
  expect(diffText('same\nthe red fox', 'same\nthe blue fox').inline).toEqual([
    { type: 'unchanged', content: 'same', oldLineNumber: 1, newLineNumber: 1 },
    {
      type: 'removed',
      content: 'the red fox',
      oldLineNumber: 2,
      newLineNumber: null,
      segments: [
        { type: 'unchanged', value: 'the ' },
        { type: 'removed', value: 'red' },
        { type: 'unchanged', value: ' fox' },
      ],
    },
    {
      type: 'added',
      content: 'the blue fox',
      oldLineNumber: null,
      newLineNumber: 2,
      segments: [
        { type: 'unchanged', value: 'the ' },
        { type: 'added', value: 'blue' },
        { type: 'unchanged', value: ' fox' },
      ],
    },
  ])
})

// Equal texts give false, as there must be a change for it to be one of blanks.
test.for([
  ['a  b', 'a b', true],
  ['a b', 'ab', true],
  ['a b', 'a c', false],
  ['a b', 'a b', false],
] as const)('"%s" and "%s" differ only in blanks: %s', ([old, now, only]) => {
  expect(diffText(old, now).whitespaceOnly).toBe(only)
})

test('a pair of lines with too many words is marked whole', () => {
  // 600 words and 599 blanks make 1199 tokens a side, and 1199 × 1199 is over the 1,000,000 cells
  // allowed. The line then counts as removed whole, so its likeness is 0 and the cells carry no
  // segments.
  const old = lines(600, (k) => `a${k}`).join(' ')
  const { rows } = diffText(`\n${old}`, `\n${old.replaceAll('a', 'b')}`)
  expect(rows[1]).toEqual({
    type: 'modified',
    left: { lineNumber: 2, content: old },
    right: { lineNumber: 2, content: old.replaceAll('a', 'b') },
  })
})

test('two changed lines far apart are found in a text too large for one table', () => {
  // After the common first line, 4999 × 4999 cells remain, above the 8,000,000 allowed. The empty
  // lines repeat and can't serve as cuts; the numbered ones can.
  const old = lines(5000, (k) => (k % 3 ? `line ${k}` : ''))
  const now = old.with(1, 'line one').with(4999, 'line last')
  const { stats, rows } = diffText(old.join('\n'), now.join('\n'))
  expect(stats).toEqual({ additions: 0, deletions: 0, modifications: 2, unchanged: 4998 })
  expect(rows.flatMap(({ type, left }) => (type === 'modified' ? [left.lineNumber] : []))).toEqual([2, 5000])
})

test('lines that moved are no reason to give up', () => {
  const old = lines(40, (k) => `line ${k}`)
  const now = [...old.slice(30), ...old.slice(0, 30)]
  const { stats } = diffText(old.join('\n'), now.join('\n'), { maxLcsCells: 100 })
  expect(stats).toEqual({ additions: 10, deletions: 10, modifications: 0, unchanged: 30 })
})

test('a piece without a line to cut at is shown whole, and all around it is compared', () => {
  // Two lines take turns, so neither stands once, and 20 × 20 cells exceed the 100 allowed.
  // `middle` and `end` still serve as cuts around the piece.
  const piece = (letter: string) => lines(20, (k) => `${letter}${k % 2}`)
  const old = ['one two', 'middle', ...piece('a'), 'end', 'x']
  const now = ['one three', 'middle', ...piece('b'), 'end', 'y']
  expect(written(diffText(old.join('\n'), now.join('\n'), { maxLcsCells: 100 }))).toEqual([
    '~ one [-two-] | one [+three+]',
    '= middle',
    ...piece('a').map((line) => `- ${line}`),
    ...piece('b').map((line) => `+ ${line}`),
    '= end',
    '~ x | y',
  ])
})

test('where no line serves, the whole texts are removed and added', () => {
  // 3000 × 3000 is above 8,000,000 and no line is shared past `start`. With nothing to cut at,
  // `editLines` returns undefined, and even the common first line is removed and added.
  const old = ['start', ...lines(3000, (k) => `a${k}`)]
  const now = ['start', ...lines(3000, (k) => `b${k}`)]
  const diff = diffText(old.join('\n'), now.join('\n'))
  expect(diff.stats).toEqual({ additions: 3001, deletions: 3001, modifications: 0, unchanged: 0 })
  expect(diff.rows[0]).toEqual({
    type: 'removed',
    left: { lineNumber: 1, content: 'start' },
    right: { lineNumber: null, content: null },
  })
})

test('two large texts with one change build no table larger than the change', () => {
  const old = lines(100_000, (k) => `line ${k}`)
  const built: number[] = []
  const Real = Int32Array
  vi.stubGlobal(
    'Int32Array',
    class extends Real {
      /**
       * `Int32Array.from` calls this constructor with a length as well, so the lists of numbers
       * are recorded along with the tables.
       */
      constructor(length: number) {
        super(length)
        built.push(length)
      }
    },
  )
  const { stats } = diffText(old.join('\n'), old.with(50_000, 'changed').join('\n'))
  vi.unstubAllGlobals()
  expect(stats.modifications).toBe(1)
  // The changed line makes a table of 2 × 2 cells; its words, three tokens against one, make 4 × 2
  // = 8.
  expect(Math.max(...built)).toBeLessThan(20)
})
