/*
 * Renders the diff components to static markup and checks what a reader would see. The layout
 * cases go through `read`, which reduces the markup to short text lines, so that they need not
 * name classes or wrappers. The last cases look at the markup itself, where an element or a class
 * is the point. With a static render no effects or clicks run, so this is the first state of each
 * view.
 */
import type { ReactElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { DiffSurface, DiffView, type DiffViewProps, InlineTextDiff } from '../react'

/**
 * Against the second text this has one changed line, one removed line and one added line, with
 * equal lines around them.
 */
const TIDES = ['High water', 'at **four**', 'low', 'end'].join('\n')
const NEW_TIDES = ['High water', 'at **five**', 'end', 'more'].join('\n')

/** What is drawn, a line for each row or block: numbers and texts between bars, removed and added ones in brackets. */
function read(element: ReactElement): string[] {
  // Rows, cells and marks must be replaced before the step that strips all tags, or their borders
  // would be lost. A row with the cells "3" and a deleted "low" becomes "|3|[-low]".
  return renderToStaticMarkup(element)
    .replace(/<(tr|thead|div)\b/g, '\n<$1')
    .replace(/<td\b/g, '|<td')
    .replace(/<del[^>]*>/g, '[-')
    .replace(/<ins[^>]*>/g, '[+')
    .replace(/<\/(del|ins)>/g, ']')
    .replace(/<[^>]+>/g, '')
    .split(/\n+/)
    .filter((line) => line !== '')
}

/**
 * The props come last, so a case can replace even the texts, as the equal ones do with `modified`.
 */
const view = (props: Partial<DiffViewProps>) => (
  <DiffView original={TIDES} modified={NEW_TIDES} showToolbar={false} {...props} />
)

// In the expected lines an outer bracket is the whole changed line and an inner one the changed
// words in it. An empty cell leaves just its bar: "|3|[-low]||" has neither number nor text on the
// right.
test.for<[name: string, props: Partial<DiffViewProps>, lines: string[]]>([
  [
    'side by side',
    {},
    [
      'OriginalModified',
      '|1|High water|1|High water',
      '|2|[-at [-**four**]]|2|[+at [+**five**]]',
      '|3|[-low]||',
      '|4|end|3|end',
      '|||4|[+more]',
    ],
  ],
  [
    'in one list, without numbers',
    { view: 'inline', showLineNumbers: false },
    [' ', 'High water', '-', '[-at [-**four**]]', '+', '[+at [+**five**]]', '-', '[-low]', ' ', 'end', '+', '[+more]'],
  ],
  ['as it reads', { view: 'highlight' }, ['High water', 'at [+**five**]', '[-low]', 'end', '[+more]']],
  [
    'as it reads, drawn as markdown',
    { view: 'highlight', renderMarkdown: true },
    ['High water', 'at [+five]', '[-low]', 'end', '[+more]'],
  ],
  ['equal texts under one fold', { modified: TIDES }, ['OriginalModified', '|Expand 4 unchanged lines']],
  ['a fold that only counts', { modified: TIDES, view: 'inline', foldStyle: 'summary' }, ['4 unchanged lines']],
])('%s', ([, props, lines]) => {
  expect(read(view(props))).toEqual(lines)
})

test('without controls, equal texts are shown once', () => {
  expect(read(<InlineTextDiff original="" modified="" />)).toEqual(['—'])
  expect(read(<InlineTextDiff original="a b" modified="a c" />)).toEqual(['|[-a [-b]]|[+a [+c]]'])
})

// Every line differs, so a full split or inline drawing would need at least 2000 rows. Staying
// under 500 proves that the rest is held back.
test('of two large texts, only the first lines are drawn at once', () => {
  const lines = Array.from({ length: 2000 }, (_, k) => `a${k}`)
  const large = { original: lines.join('\n'), modified: lines.join('\n').replaceAll('a', 'b') }
  for (const mode of ['split', 'inline', 'highlight'] as const) {
    expect(read(view({ ...large, view: mode })).length).toBeLessThan(500)
  }
})

// U+202E turns the direction of the text after it, so its `bdi` must close before "abc". U+200B
// takes no space, and without padding its mark could not be seen.
test('control characters of writing direction are shut in, and a mark without a width has room', () => {
  const html = renderToStaticMarkup(<InlineTextDiff original={'pay \u202eabc'} modified={'pay abc\u200b'} />)
  expect(html).toContain('>\u202e</bdi>abc')
  expect(
    renderToStaticMarkup(view({ original: 'ab', modified: 'a\u200bb', diffOptions: { granularity: 'character' } })),
  ).toMatch(/<ins class="[^"]*px-0\.5[^"]*">\u200b</)
})

test('a surface that asks for a code editor says that there is none', () => {
  expect(renderToStaticMarkup(<DiffSurface original="a" modified="b" engine="code-editor" />)).toContain(
    'code view unavailable — showing text diff',
  )
})
