/*
 * Checks the way from written settings to resolved ones, mostly with tables of short YAML texts
 * and the part of the result that each must give. The helper `read` runs `splitFrontmatter` and
 * `resolveSettings` one after the other with one shared list of notices, so a case covers parsing,
 * defaults and messages at once. The remaining tests look at splitting, page sizes by region,
 * templates and citation names on their own.
 */
import { setComputerFormats } from '@quendal/kit/format-time/display-settings'
import { afterEach, expect, test } from 'vitest'
import { cslLocaleTag, cslStyleId } from './citation-names'
import type { DocumentNotice } from './document-notice'
import { splitFrontmatter } from './front-matter'
import { fillTemplate, templateParts } from './header-footer'
import { resolveSettings } from './resolve-settings'

const read = (settings: string, options = {}) => {
  const notices: DocumentNotice[] = []
  const { data } = splitFrontmatter(`---\n${settings}\n---\nText`, notices)
  const resolved = resolveSettings(data, notices, options)
  // A missing footer becomes null so that a case can ask for its absence by name, and notices are
  // cut down to their messages to keep the tables short.
  return { ...resolved, footer: resolved.footer ?? null, notices: notices.map(({ message }) => message) }
}

// The formats are state shared by the whole module. Without this reset, the region set in one test
// would decide the default paper of the next.
afterEach(() => setComputerFormats({}))

const ignored = (setting: string) => `The setting "${setting}" was not understood, so the default is used.`

// The pairs fix the edges of a block: a byte order mark and CRLF are accepted, an indented or
// unclosed rule opens nothing, and words or a lone heading between rules stay in the body. When
// nothing is cut, the body is the text as it was.
test.for([
  ['\ufeff---\r\na: 1\r\n---\r\nB\r\nC', { data: { a: 1 }, body: 'B\nC', raw: 'a: 1' }],
  ['---\na: 1\n...  \nB', { data: { a: 1 }, body: 'B', raw: 'a: 1' }],
  [' ---\na: 1\n---\nB', { data: {}, body: ' ---\na: 1\n---\nB' }],
  ['---\na: 1', { data: {}, body: '---\na: 1' }],
  ['---\n\nWords between rules.\n\n---\nMore', { data: {}, body: '---\n\nWords between rules.\n\n---\nMore' }],
  ['---\n\n# Title\n\n---\nMore', { data: {}, body: '---\n\n# Title\n\n---\nMore' }],
  ['---\n# Ours\na: 1\n---\nB', { data: { a: 1 }, body: 'B', raw: '# Ours\na: 1' }],
] as const)('%j is cut into settings and text', ([text, split]) => {
  expect(splitFrontmatter(text)).toEqual(split)
})

// A broken block is still removed from the body. The first pattern allows no line break, as YAML
// errors can run over several lines and only the first is shown.
test.for([
  ['a: [', /^The document settings at the top could not be read: [^\n]+$/],
  ['- a', /^The document settings at the top are not a list of `name: value` settings\.$/],
] as const)('settings that are none are told: %j', ([yaml, message]) => {
  const notices: DocumentNotice[] = []
  expect(splitFrontmatter(`---\n${yaml}\n---\nB`, notices)).toMatchObject({ data: {}, body: 'B' })
  expect(notices).toEqual([
    expect.objectContaining({ code: 'frontmatter-invalid', message: expect.stringMatching(message) }),
  ])
})

/**
 * The defaults repeat the CSS order, so `margins(72)` means four equal sides and `margins(36, 9,
 * cm)` has 9 on the right and the left.
 */
const margins = (top: number, right = top, bottom = top, left = right) => ({
  page: { margins: { top, right, bottom, left } },
})
const cm = 72 / 2.54

// These cases also fix which setting wins: `size` outside beats the one in `page`, but the one in
// `layout` beats both.
test.for([
  [
    '',
    { lang: 'en', columns: 1, fontSize: 11, footer: { center: 'Page {page} of {pages}' }, page: { size: 'letter' } },
  ],
  ['page:\n  size: a4\n  orientation: Landscape', { page: { size: 'a4', orientation: 'landscape', width: 595.28 } }],
  ['size: letter\npage:\n  size: a4', { page: { size: 'letter' } }],
  ['size: letter\nlayout:\n  size: a4', { page: { size: 'a4' } }],
  ['Page Size: a4 paper', { page: { size: 'a4', orientation: 'portrait' } }],
  ['paper: a4 landscape', { page: { size: 'a4', orientation: 'landscape' } }],
  ['margin: 1', margins(72)],
  ['margin: 1in 2cm', margins(72, 2 * cm)],
  ['margin: {all: 1cm, x: 12px, top: 36pt}', margins(36, 9, cm)],
  ['geometry: margin=2cm, left=3cm', margins(2 * cm, 2 * cm, 2 * cm, 3 * cm)],
  ['margin: 1cm\nleft-margin: 2cm', margins(cm, cm, cm, 2 * cm)],
  ['footer: false', { footer: null }],
  ['pageNumbers: false', { footer: null }],
  ['pageNumbers: false\nfooter: Ours', { footer: { center: 'Ours' } }],
  ['header: "{title} | | {date}"', { header: { left: '{title}', right: '{date}' } }],
  ['toc: {depth: 9, title: Inside}', { toc: { enabled: true, depth: 6, title: 'Inside' } }],
  ['toc: yes\ntocdepth: 0.4', { toc: { enabled: true, depth: 1, title: 'Contents' } }],
  ['csl: MLA', { citationStyle: 'modern-language-association', bibliographyTitle: 'Works Cited' }],
  ['csl: https://a.example/X.csl', { citationStyle: 'https://a.example/X.csl' }],
  ['fontsize: 12pt', { fontSize: 12 }],
  ['lang: pt_BR', { lang: 'pt-BR' }],
  ['lang: "<b>"', { lang: 'en' }],
  ['lang: zh-hant-tw-x-ada-earns-5200', { lang: 'zh-Hant-TW' }],
  ['date: today', { date: 'March 5, 2026' }],
  ['date: 2026-03-05', { date: '2026-03-05' }],
  ['title: 1.10\nsubtitle: "a\\u000bb\\uffff\\ue1000\\ue101"', { title: '1.10', subtitle: 'a b0' }],
  ['author: [Ada, {name: Ben}]', { author: 'Ada, Ben' }],
  ['title: A\ncover: {}', { cover: true, differentFirstPage: true }],
  ['references: refs.bib', { references: [] }],
] as const)('%j is understood', ([settings, expected]) => {
  // Months count from zero, so this is March 5. It is built in local time, as `date: today` is
  // formatted, and gives the same day in every time zone.
  const result = read(settings, { now: new Date(2026, 2, 5) })
  expect(result).toMatchObject(expected)
  // Being understood includes silence: a case with the right values fails too if it leaves a
  // notice.
  expect(result.notices).toEqual([])
})

// Each case expects exactly one message. `[1.0, 2]` is quoted as `[1,2]`, because a wrapped number
// inside a list is written as its value.
test.for([
  ['paper: US Letter', { page: { size: 'letter' } }, ignored('page size: US Letter')],
  ['margin: [1.0, 2]', margins(72), ignored('margins: [1,2]')],
  ['footer: true', { footer: { center: 'Page {page} of {pages}' } }, ignored('footer: true')],
  ['columns: 4', { columns: 1 }, ignored('columns: 4')],
  ['fontsize: 5', { fontSize: 11 }, ignored('fontSize: 5')],
  ['fontsize: "12"', { fontSize: 11 }, ignored('fontSize: 12')],
  ['references: 3', { references: [] }, ignored('references: 3')],
  [
    'title:\ncover: true',
    { cover: false, differentFirstPage: true },
    'A cover page was asked for, but the document has no title.',
  ],
] as const)('%j keeps the default, and is told', ([settings, expected, message]) => {
  const result = read(settings)
  expect(result).toMatchObject(expected)
  expect(result.notices).toEqual([message])
})

test('references are read from either form, as they were typed', () => {
  const list = `references:
- key: smith
  author: Smith, John and Jane Doe
  volume: 007
  journal: J
  year: 2020
- id: __proto__
  issued: {date-parts: [[1999, 2]]}
- id: smith
  author: [{last: Smith}, Plato]
  date: 2020-03`
  // The second `smith` replaces the first whole, so volume and journal are gone, yet it keeps the
  // first place. `__proto__` must come through as an ordinary id.
  expect(read(list).references).toEqual([
    { id: 'smith', author: [{ family: 'Smith' }, { family: 'Plato' }], issued: { 'date-parts': [[2020, 3]] } },
    { id: '__proto__', issued: { 'date-parts': [[1999, 2]] } },
  ])
  const records = 'references:\n  smith:\n    author: Smith, John and Jane Doe\n    volume: 007\n    year: in print'
  // The reference from the options stands first. `007` keeps its zeros, and a year without digits
  // becomes a literal date.
  expect(read(records, { references: [{ id: 'own' }] }).references).toEqual([
    { id: 'own' },
    {
      id: 'smith',
      author: [
        { family: 'Smith', given: 'John' },
        { family: 'Doe', given: 'Jane' },
      ],
      volume: '007',
      issued: { literal: 'in print' },
    },
  ])
})

// `de` names no region, so its most likely one has to be worked out before the paper can be
// chosen.
test.for([
  ['nl-NL', 'a4'],
  ['en-GB', 'a4'],
  ['de', 'a4'],
  ['es-MX', 'letter'],
  ['en-US', 'letter'],
])('on a computer of %s, what names no paper is for %s', ([days, size]) => {
  setComputerFormats({ days })
  expect(read('title: T').page.size).toBe(size)
})

test('templates are filled, but for the numbers that the layout knows', () => {
  const settings = { title: 'T' }
  // Names work in any case, and `{date}` vanishes because the settings have none. No empty text
  // may stand between the two fields or after them.
  expect(templateParts('{Title}: {page}{PAGES}{date}', settings)).toEqual([
    { text: 'T: ' },
    { field: 'page' },
    { field: 'pages' },
  ])
  expect(fillTemplate('{title} {page}/{pages}', settings, 2, 9)).toBe('T 2/9')
})

test('a header that names a long title thousands of times stays as short as a line', () => {
  const title = '😀'.repeat(5000)
  // Each emoji takes two of the 1000 UTF-16 units, so 500 remain and none is cut in half.
  expect(templateParts('{title}'.repeat(5000), { title })).toEqual([{ text: '😀'.repeat(500) }])
})

test('styles and languages have the names of the public collections', () => {
  expect(['APA-7', ' Nature.csl ', 'Some Style'].map(cslStyleId)).toEqual(['apa', 'nature', 'some-style'])
  // A language that isn't known, like `xx`, is expected to end as `en-US`, and the variant in
  // `de-AT-1901` is dropped.
  expect(['pt_br', 'de', 'xx', 'de-AT-1901'].map(cslLocaleTag)).toEqual(['pt-BR', 'de-DE', 'en-US', 'de-AT'])
})
