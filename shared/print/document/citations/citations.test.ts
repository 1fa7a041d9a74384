/*
 * Tests citing from the reading of brackets and locators to the labels, notes and list of
 * references in a finished document. The small parsers are called directly; most other cases
 * prepare a whole text and compare its first paragraph as plain text. Styles that aren't bundled
 * come from fetchers passed in, which return a fixed text, nothing or an error.
 */
import CSL from 'citeproc'
import { expect, test, vi } from 'vitest'
import type { DocumentTree } from '../tree/document-tree'
import { plainText } from '../tree/plain-text'
import { prepareDocument } from '../tree/prepare-document'
import { parseCitationGroup, scanCitationKeys } from './citation-group'
import { cslHtmlToInlines } from './csl-html'
import { type CslFetcher, loadCslStyle } from './csl-sources'
import { citationKit } from './engine'
import { parseLocator } from './locator'

/**
 * Two works share authors and year, so that styles have to tell them apart by letters. The id
 * "constructor" is also a name that plain objects inherit, so a lookup by key must not find that
 * member instead.
 */
const REFERENCES = `references:
- id: smith2020
  title: On Things
  author: Smith, John and Jane Doe
  journal: Journal of Things
  volume: 007
  page: 1-9
  year: 2020
  url: https://things.example/a_b.
- id: smith2020b
  title: More Things
  author: Smith, John and Jane Doe
  publisher: House
  year: 2020
- id: constructor
  title: A Builder
  author: Builder, Bob
  year: 1999`

const offline: CslFetcher = () => Promise.resolve(undefined)
/**
 * The settings may be empty, which leaves the default style, APA.
 */
const prepare = (settings: string, text: string, cslFetcher: CslFetcher = offline) =>
  prepareDocument(`---\n${settings}\n${REFERENCES}\n---\n${text}`, { cslFetcher })
/**
 * A text that doesn't begin with a paragraph gives an empty string, so the comparison fails
 * instead of throwing.
 */
const firstLine = ({ sections }: DocumentTree) => {
  const block = sections[0]?.blocks[0]
  return block?.type === 'paragraph' ? plainText(block.children) : ''
}

// Each part between semicolons must be a key, with a locator only after a comma. One part that
// isn't makes the whole bracket something else, and a comma with nothing behind it is such a case.
test.for([
  [
    '-@smith, p. 4; @b.c',
    [
      { key: 'smith', locator: 'p. 4', suppressAuthor: true },
      { key: 'b.c', suppressAuthor: false },
    ],
  ],
  ['@smith p. 4', undefined],
  ['see @smith', undefined],
  ['@fig:a', undefined],
  ['@smith,', undefined],
] as const)('brackets with %j cite %j', ([text, items]) => {
  expect(parseCitationGroup(text)).toEqual(items)
})

test('keys are found in brackets, and with a prefix among words', () => {
  expect(scanCitationKeys('@own:a. [@b; @c, p. 1] a@b.c:d @fig:x @plain [@b] @doi:10.1/x')).toEqual([
    'b',
    'c',
    'own:a',
    'doi:10.1',
  ])
})

// A number without a label counts as a page. What follows it is kept as the suffix, comma
// included, and words without a number are a suffix only.
test.for([
  ['pp. 33–35', { label: 'page', locator: '33–35' }],
  ['chapter 4', { label: 'chapter', locator: '4' }],
  ['para 2', { label: 'paragraph', locator: '2' }],
  ['12, emphasis added', { label: 'page', locator: '12', suffix: ', emphasis added' }],
  ['p. iv, introduction', { label: 'page', locator: 'iv', suffix: ', introduction' }],
  ['p. 33a', { label: 'page', locator: '33a' }],
  ['preface', { suffix: 'preface' }],
  ['', {}],
] as const)('%j stands for %j', ([text, locator]) => {
  expect(parseLocator(text)).toEqual(locator)
})

// The minus leaves only the year, and APA sorts the works within a bracket. In the third case
// smith2020 gets the letter b although it is cited first, since "More Things" comes before "On
// Things" in the list.
test.for([
  ['csl: apa', '[@smith2020, p. 4; -@constructor]', '(1999; Smith & Doe, 2020, p. 4)'],
  ['csl: apa', 'As @smith2020 [p. 4] says', 'As Smith and Doe (2020, p. 4) says'],
  ['csl: apa', '[@smith2020] [@smith2020b]', '(Smith & Doe, 2020b) (Smith & Doe, 2020a)'],
  ['csl: apa', '[@constructor, preface]', '(Builder, 1999 preface)'],
  ['csl: ieee', '@constructor and [@smith2020]', '[1] and [2]'],
  ['csl: mla', '[@constructor, 4]', '(Builder 4)'],
  ['csl: mla', '@constructor says', 'Builder says'],
  ['csl: chicago', '[@constructor, 4]', '(Builder 1999, 4)'],
  ['csl: harvard', '[@constructor]', '(Builder, 1999)'],
] as const)('with %s, %j reads %j', async ([settings, text, expected]) => {
  const tree = await prepare(settings, text)
  expect(firstLine(tree)).toBe(expected)
  // No notice also shows that short names such as mla lead to a bundled style, as the offline
  // fetcher could bring none.
  expect(tree.notices).toEqual([])
})

// A date list with one level too few is still read as 2020, and a literal that is a list counts as
// no date. Family names that are also members of objects are printed like others.
test.for([
  ['issued: {date-parts: [2020, 5]}', '(2020) (2020)'],
  ['issued: {literal: [soon]}', '(n.d.) (n.d.)'],
  ['author: [{family: constructor}]', '(constructor, n.d.) constructor (n.d.)'],
  ['author: [{family: __proto__}]', '(__proto__, n.d.) __proto__ (n.d.)'],
] as const)('a work with only %j is cited as %j', async ([field, expected]) => {
  const tree = await prepareDocument(`---\nreferences:\n- id: a\n  ${field}\n---\n[@a] @a`)
  expect(firstLine(tree)).toBe(expected)
})

test('a work of which the style prints nothing is named by its key', async () => {
  const tree = await prepareDocument('---\ncsl: mla\nreferences:\n- id: a\n  year: 2020\n---\n[@a]')
  expect(firstLine(tree)).toBe('(a)')
})

// The written footnote and the three citations share one count in the order of the text. The
// second citation of smith2020 takes the short form, so the engine has to know the earlier one.
test('citations are notes in a style of notes, counted with the footnotes', async () => {
  const tree = await prepare('csl: chicago-notes', 'a[^1] @smith2020 b [@constructor] c [@smith2020]\n\n[^1]: Own')
  expect(tree.notes.map(({ n }) => n)).toEqual([1, 2, 3, 4])
  const [own, first, , again] = tree.notes.map(({ children }) =>
    children[0]?.type === 'paragraph' ? plainText(children[0].children) : '',
  )
  expect(own).toBe('Own')
  expect(first).toMatch(/^John Smith and Jane Doe, “On Things,” Journal of Things/)
  expect(again).toBe('Smith and Doe, “On Things.”')
})

// Only an English text may have its titles put into capitals. No locale can be fetched here, so
// "n.d." stays English in all three cases.
test.for([
  ['en', 'Urteil Des Bundesgerichts'],
  ['de-CH', 'Urteil des Bundesgerichts'],
  ['fr', 'Urteil des Bundesgerichts'],
] as const)('a work keeps the letters of its title, but for an English text: %s', async ([lang, title]) => {
  // The author is written without a comma, so the last word is taken as the family name.
  const written = 'id: a, title: Urteil des Bundesgerichts, author: Ndiaye Élodie, journal: BGE, volume: 143'
  const tree = await prepareDocument(`---\ncsl: chicago\nlang: ${lang}\nreferences: [{${written}}]\n---\n[@a]`, {
    cslFetcher: offline,
  })
  expect(plainText(tree.bibliography[0]?.children ?? [])).toBe(`Élodie, Ndiaye. n.d. “${title}.” BGE 143.`)
})

test('the list of references has ids and links', async () => {
  const { bibliography, sections } = await prepare('', '@smith2020 [@constructor]')
  // The list is sorted by author, so Builder comes before Smith although cited later.
  expect(bibliography.map(({ id }) => id)).toEqual(['constructor', 'smith2020'])
  expect(plainText(bibliography[1]?.children ?? [])).toBe(
    'Smith, J., & Doe, J. (2020). On Things. Journal of Things, 007, 1–9. https://things.example/a_b.',
  )
  // The full stop that ends the address in the reference is not part of the link.
  expect(JSON.stringify(bibliography[1])).toContain('"url":"https://things.example/a_b"')
  expect(sections[0]?.blocks.map(({ type }) => type)).toEqual(['paragraph', 'heading', 'bibliography'])
})

// Blocks are written in order, headings by their text. A fitting last heading takes the list, even
// a numbered one, and the notes move before it; any other heading is followed by a new one. The
// marker puts the list where it stands, and without citations the heading stays alone.
test.for<[string, string]>([
  ['@smith2020[^1]\n\n## References\n\n[^1]: Own', 'paragraph Notes notes References bibliography'],
  ['@smith2020\n\n## 2. Works Cited', 'paragraph 2. Works Cited bibliography'],
  ['@smith2020\n\n## Thanks', 'paragraph Thanks References bibliography'],
  ['[[references]]\n\n@smith2020\n\n## References', 'References bibliography paragraph References'],
  ['a\n\n## References', 'paragraph References'],
])('a last heading that waits for the references takes them: %j', async ([text, blocks]) => {
  const { sections } = await prepare('', text)
  expect(sections[0]?.blocks.map((block) => (block.type === 'heading' ? block.plain : block.type)).join(' ')).toBe(
    blocks,
  )
})

test('formatted HTML becomes inlines', () => {
  // Outer spaces go, character codes are decoded in text and attributes alike, the span leaves
  // only its content, and the closing tag without a beginning is ignored. The address inside the
  // link stays plain text.
  expect(cslHtmlToInlines(' <span>A &#38; <i>b</i></span> <a href="x?a&amp;b">https://c.d</a></b> ')).toEqual([
    { type: 'text', value: 'A & ' },
    { type: 'emphasis', children: [{ type: 'text', value: 'b' }] },
    { type: 'text', value: ' ' },
    { type: 'link', url: 'x?a&b', children: [{ type: 'text', value: 'https://c.d' }] },
  ])
})

// An empty answer, a failed request and a page that isn't a style must all end the same way,
// without an error reaching the caller.
test.for([
  ['nothing there', offline],
  ['no network', (): Promise<string> => Promise.reject(new Error('offline'))],
  ['another page', () => Promise.resolve('<html><body>Not found</body></html>')],
] as const)('a style that can’t be had is told, and APA used: %s', async ([, fetcher]) => {
  const tree = await prepare('csl: Nature', '[@constructor]', fetcher)
  expect(firstLine(tree)).toBe('(Builder, 1999)')
  expect(tree.notices.map(({ message }) => message)).toEqual([
    'The citation style "nature" could not be loaded, so APA is used.',
  ])
})

/**
 * The style prints a fixed text, so "As it wants" proves that it was used, and an APA label that
 * it was refused.
 */
const styleWith = (term: string) =>
  `<style class="in-text" version="1.0"><info><id>x</id></info><locale xml:lang="en"><terms>${term}</terms></locale>
  <citation><layout><text value="As it wants"/></layout></citation></style>`

// Plain objects inherit these names, so a term stored under one could change all objects in the
// page. Such a style is refused as a whole, even when the underscore is written as a character
// code that appears only once the XML is parsed.
test.for([
  ['its own words', '<term name="editor" form="short">ed.</term>', 'As it wants'],
  ['a member of all objects', '<term name="__proto__" form="method">DELETE</term>', '(Builder, 1999)'],
  ['the same, written in codes', '<term name="&#95;_proto__" form="method">DELETE</term>', '(Builder, 1999)'],
  ['a record in all objects', '<term name="__proto__" gender-form="headers" form="a">b</term>', '(Builder, 1999)'],
  ['the same, by a number', '<term name="ordinal-01" match="__proto__" gender-form="a">b</term>', '(Builder, 1999)'],
  ['a method of all objects', '<term name="toString" form="call">b</term>', '(Builder, 1999)'],
] as const)('a style from somewhere brings %s, and changes nothing else in the page', async ([, term, cited]) => {
  // Lists the property names of the shared prototype and of its toString method, where a misplaced
  // term would show up.
  const shared = () => [Object.prototype, Object.prototype.toString].map(Object.getOwnPropertyNames)
  const before = shared()
  const tree = await prepare('csl: https://styles.example/own.csl', '[@constructor]', async () => styleWith(term))
  expect([firstLine(tree), shared()]).toEqual([cited, before])
})

test('works that look alike are told apart once, and not at each citation', async () => {
  // The spy only counts and lets the real method run. One call for 30 citations keeps the
  // comparing of works from being repeated each time a citation is added.
  const tellApart = vi.spyOn(CSL.Engine.prototype, 'updateItems')
  const keys = Array.from({ length: 30 }, (_, index) => `work${index}`)
  const references = keys.map((id) => ({ id, title: id, author: [{ family: 'Smith' }], issued: { literal: '2020' } }))
  const tree = await prepareDocument(keys.map((key) => `[@${key}]`).join(' '), { references, cslFetcher: offline })
  // The letters go on after z with aa, so the thirtieth work gets ad.
  expect(firstLine(tree)).toMatch(/^\(Smith, 2020a\) .*\(Smith, 2020ad\)/)
  expect(tellApart).toHaveBeenCalledTimes(1)
})

// The parent ieee is bundled and ends the search. A style that names itself as its parent is
// fetched four times and then given up.
test('a dependent style is its parent, and a circle of them ends', async () => {
  const dependent = (parent: string) =>
    `<style><link href="http://s.example/${parent}" rel="independent-parent"/></style>`
  expect(await loadCslStyle('journal', citationKit, async () => dependent('ieee'))).toContain('<title>IEEE</title>')
  const fetcher = vi.fn(async () => dependent('journal'))
  expect(await loadCslStyle('journal', citationKit, fetcher)).toBeUndefined()
  expect(fetcher).toHaveBeenCalledTimes(4)
})

// The steps upwards are gone from the address, so the name can't leave the folder of the
// collection.
test('a style by name comes from the public collection, whatever the name', async () => {
  const fetcher = vi.fn(offline)
  await loadCslStyle('../../../somebody/else/master/secret', citationKit, fetcher)
  expect(fetcher.mock.calls).toEqual([
    [expect.stringMatching(/\/styles\/master\/somebody\/else\/master\/secret\.csl$/)],
  ])
})

// Neither a mail address nor an unknown name without brackets counts as a citation. In the second
// text the style is bundled, so the one fetch is left for the German locale.
test('a text that cites nothing fetches nothing; missing references are asked for', async () => {
  const cslFetcher = vi.fn(offline)
  const resolveReferences = vi.fn(async () => [{ id: 'new', title: 'New', issued: { literal: 'soon' } }])
  const options = { cslFetcher, resolveReferences }
  await prepareDocument('---\ncsl: nature\nlang: de\n---\na@b.c @someone', options)
  expect(cslFetcher).not.toHaveBeenCalled()
  expect(resolveReferences).not.toHaveBeenCalled()
  const tree = await prepareDocument('---\nlang: de\n---\n[@new]', options)
  expect(resolveReferences).toHaveBeenCalledWith(['new'])
  expect(cslFetcher).toHaveBeenCalledTimes(1)
  expect(firstLine(tree)).toBe('(New, soon)')
})
