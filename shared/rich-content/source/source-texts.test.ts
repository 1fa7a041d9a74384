/*
 * Feeds literal inputs to the text readers of this folder and compares exact results, so that a
 * row fixes what a reader accepts, refuses or normalises. The readers are called directly, and the
 * tests share no state. Link definitions take two steps: they are read from one text, then handed
 * to the function that inlines references in another. Tables often set close neighbours of a valid
 * form beside it, so a loosened pattern shows up as a failing row.
 */
import { expect, test } from 'vitest'
import { languageFileExtension } from './code-languages'
import { type FenceMeta, parseFenceMeta } from './fence-meta'
import { parseSoleFence, unwrapInlineCodeSpans } from './fenced-texts'
import { inlineReferenceLinks, linkDefinitionLines, readLinkDefinitions } from './link-definitions'
import {
  isBibliographyMarker,
  isPageBreakLine,
  isTocMarker,
  parseSectionBreak,
  type SectionBreak,
  splitAtPageBreaks,
} from './page-breaks'
import { isSnakeSlug } from './snake-slug'

// A definition can't interrupt a paragraph: `[e]` right under `words` doesn't count, while `[g]`
// behind a blank line does. A footnote isn't one either, and the line below belongs to it. Four
// spaces of indent or a stray word behind the address also rule a line out.
test.for<[string, number[]]>([
  ['[a]: b\n[c]: d\nwords\n[e]: f\n\n[g]: h', [0, 1, 5]],
  ['# a\n[b]: c\n---\n[d]: e', [1, 3]],
  ['```\n[a]: b\n```\n[c]: d', [3]],
  ['[^a]: b\n[c]: d', []],
  ['[a\\]b]: c\r\n\r\n    [d]: e\n[f]: g h', [0]],
])('the definitions of %j stand on the lines %j', ([text, lines]) => {
  expect(linkDefinitionLines(text)).toEqual(lines)
})

test('the first definition of a label counts, however it is written', () => {
  // Labels are compared without regard to case or runs of white space, so `[a B]` repeats `[A  b]`
  // and loses. A blank label is dropped, and `__proto__` has to survive as an ordinary key.
  const text = `[A  b]: <u v> "t"\n[a B]: x\n[__proto__]: y 'it"s'\n[c]: z (p)\n[ ]: w`
  expect([...readLinkDefinitions(text)]).toEqual([
    ['a b', { url: 'u v', title: 't' }],
    ['__proto__', { url: 'y', title: 'it"s' }],
    ['c', { url: 'z', title: 'p' }],
  ])
})

// References without a definition stay as written, as do escapes, code and footnotes. The `$&` in
// an address must come out literally, which a plain replacement string would expand. The
// private-use characters around `0` look like a placeholder of `SetAside` and must not be taken
// for one.
test.for([
  ['[x][a] [x][] [a][] ![A]', '[x](/a "t") [x][] [a](/a "t") ![A](/a "t")'],
  ['\\[a] [a](b) [a]: b `[a]` [^a]', '\\[a] [a](b) [a]: b `[a]` [^a]'],
  ['[b] and [`c`]', '[b](<u (v)>) and [`c`](/$&)'],
  ['\ue0110\ue011 [b]', '\ue0110\ue011 [b](<u (v)>)'],
  ['[constructor]', '[constructor]'],
])('the references of %j', ([text = '', inlined]) => {
  const definitions = readLinkDefinitions('[a]: /a "t"\n[b]: <u (v)>\n[`c`]: /$&')
  expect(inlineReferenceLinks(text, definitions)).toBe(inlined)
})

test.for([
  ...['<!-- pagebreak -->', '<!--New-Page-->', '   \\newpage', '\\clearpage {} ', '<div class="a Page-Break"></div>'],
  ...['<div style="page-break-after: always"> </div>', "<div class='pagebreak'/>", '<div style="break-before:page" />'],
])('%j breaks the page', (line) => {
  expect(isPageBreakLine(line)).toBe(true)
})

// Four columns of indent, by tab or spaces, are too many, and a class must match as a whole word.
// The words count in a `style` attribute, not in the content of the `div`.
test.for([
  ...['\t\\newpage', '    \\newpage', '<!-- page  break -->', '<div class="page-breaks"></div>', '\\newpage x', ''],
  ...['<div>page-break-after: always</div>', `<div class="pagebreak" id="${'x'.repeat(200)}"></div>`],
])('%j breaks no page', (line) => {
  expect(isPageBreakLine(line)).toBe(false)
})

// Column counts are clamped to 1 through 3: 5 becomes 3, and 0 becomes 1.
test.for<[string, SectionBreak | null]>([
  ['<!-- section -->', {}],
  ['<!-- Section-Break: landscape, columns = 5 -->', { orientation: 'landscape', columns: 3 }],
  ['<!--section portrait 2-column-->', { orientation: 'portrait', columns: 2 }],
  ['<!-- section cols:0 -->', { columns: 1 }],
  ['<!-- sections -->', null],
  ['<!-- section --> a -->', null],
])('the section that %j begins', ([line, section]) => {
  expect(parseSectionBreak(line)).toEqual(section)
})

test('lines that stand for a table of contents or a bibliography', () => {
  const lines = ['[[ TOC ]]', '[toc]', `\${toc}`, '<!--toc-->', '\\tableofcontents', 'toc', '[[References]]']
  expect(lines.map(isTocMarker)).toEqual([true, true, true, true, true, false, false])
  const others = [
    '[[References]]',
    '<!-- bibliography -->',
    '\\printbibliography',
    '\\bibliography{a.bib}',
    '[references]',
  ]
  expect(others.map(isBibliographyMarker)).toEqual([true, true, true, true, false])
})

// Sections that hold only white space are dropped, yet an empty text still gives one empty
// section. Three tildes don't close a fence of four, so the breaks inside it remain code.
test.for<[string, string[]]>([
  ['a\r\n\\newpage\r\nb\n<!-- section -->\n \n\\newpage', ['a', 'b']],
  ['~~~~\n\\newpage\n~~~\n\\newpage\n~~~~\n\\newpage\na', ['~~~~\n\\newpage\n~~~\n\\newpage\n~~~~', 'a']],
  ['', ['']],
])('%j falls into sections', ([text, sections]) => {
  expect(splitAtPageBreaks(text)).toEqual(sections)
})

test('a text that is one fence', () => {
  expect(parseSoleFence(' \n~~~ a b\nc\n~~~\n')).toEqual({ lang: 'a', body: 'c', closed: true })
  // The arrow function keeps the index that `map` passes from arriving as the options argument.
  expect(['a\n```\n```', '```\na', '```\n```\n```\n```', '`a`'].map((text) => parseSoleFence(text))).toEqual([
    null,
    null,
    null,
    null,
  ])
  expect(parseSoleFence('```\na', { allowUnclosed: true })).toEqual({ lang: '', body: 'a', closed: false })
  expect(unwrapInlineCodeSpans('`a` `` ` ``\n```\n`b`\n```')).toBe('a `\n```\n`b`\n```')
})

// One malformed entry such as `x` voids the whole list, whereas `0` and the reversed `5-4` are
// merely skipped. Lines come out sorted and without duplicates, and `title` wins over `file`.
// Numbers from 2^53 on are ignored: adding one no longer changes them reliably, so counting
// through such a range might not end.
test.for<[string, FenceMeta]>([
  ['', { highlightLines: [] }],
  ['{3, 1-2,2,0, x} Title="a b" file=c', { highlightLines: [], title: 'a b' }],
  [
    '{3, 1-2,2,0,5-4} file=c showLineNumbers{7}',
    { highlightLines: [1, 2, 3], title: 'c', showLineNumbers: true, startLine: 7 },
  ],
  ['showLineNumbers{0} title=" "', { highlightLines: [], showLineNumbers: true }],
  ['xshowLineNumbers showLineNumbersy', { highlightLines: [] }],
  ['{9007199254740992-9007199254740999,9007199254740993,4}', { highlightLines: [4] }],
])('what stands behind a language: %j', ([info, meta]) => {
  expect(parseFenceMeta(info)).toEqual(meta)
})

test('a range highlights at most ten thousand lines', () => {
  // The upper bound is the largest safe integer, so it passes as a number and only the cap limits
  // the list.
  const { highlightLines } = parseFenceMeta('{1-9007199254740991}')
  expect([highlightLines.length, highlightLines.at(-1)]).toEqual([10_000, 10_000])
})

// Unknown and empty names fall back to `txt`; `constructor` checks that inherited object
// properties aren't mistaken for languages.
test.for([
  ...[
    ['Objective-C', 'c'],
    [' TS ', 'ts'],
    ['C++', 'cpp'],
    ['hpp', 'cpp'],
    ['markdown', 'md'],
    ['plain text', 'txt'],
  ],
  ...[
    ['constructor', 'txt'],
    ['', 'txt'],
    ['bash', 'sh'],
  ],
])('a file in %j ends in %s', ([language = '', ending]) => {
  expect(languageFileExtension(language)).toBe(ending)
})

test('names that need no rewriting', () => {
  expect(['first_name', 'a1', 'First', 'a__b', '_a', 'a b', ''].map(isSnakeSlug)).toEqual([
    true,
    true,
    ...Array(5).fill(false),
  ])
})
