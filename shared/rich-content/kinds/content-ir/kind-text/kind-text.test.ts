/*
 * Pins the exact output of the conversion and of the finders beneath it, mostly in tables that
 * pair an input with what is expected. One sample object and its markdown are shared by many rows,
 * so a change in how a note is drawn shows up in all of those at once.
 */
import { expect, test, vi } from 'vitest'
import { findBrokenKindJson, findKindJsonValues, findKindObjects } from './find-kinds'
import { kindTextMarkdown } from './kind-text-markdown'
import { literalContexts } from './literal-contexts'

// Warnings are silenced for the whole run, and no test asserts on them.
vi.spyOn(console, 'warn').mockImplementation(() => {})

const A = '{"__kind":"note","title":"A"}'
const READABLE = '# A\n\n*Note*'
/**
 * Written out instead of imported, so that a changed wording fails here.
 */
const UNREADABLE = 'Structured output could not be read'

// Blank lines count, since the comparison is exact. The row with `$& $1 $$` guards against
// inserting markdown as a replacement pattern, which `String.replace` would expand. Rows with
// code, an attribute and an open CDATA section must come back unchanged.
test.for<[string, string]>([
  ['', ''],
  ['No kind {"a":1}', 'No kind {"a":1}'],
  [`\ufeff ${A} `, READABLE],
  [`See ${A}  and`, `See\n\n${READABLE}\n\nand`],
  [`See\n${A}\nand`, `See\n\n${READABLE}\n\nand`],
  [`a\n\n${A}${A}`, `a\n\n${READABLE}\n\n${READABLE}`],
  [`See [1, ${A}, 2] and`, `See\n\n- 1\n\n${READABLE}\n\n- 2\n\nand`],
  [`\`${A}\` <b c='${A}'> <![CDATA[${A}`, `\`${A}\` <b c='${A}'> <![CDATA[${A}`],
  ['a {"__kind":"checklist_item","b":[1', 'a\n\nChecklist Item did not finish'],
  ['a {"__kind":"note","b":[1], and so on', 'a\n\nNote did not finish\n\nand so on'],
  [`a [${A}, ${A},] b`, `a\n\n${READABLE}\n\n${READABLE}\n\nb`],
  [`\`\`\`json\n${A.replace('}', ',}')}\n\`\`\``, READABLE],
  ['a {"__kind":null} b', `a\n\n${UNREADABLE}\n\nb`],
  ['a {"__kind":"b c"}{"__kind":"b c"}', `a\n\n${UNREADABLE}\n\n${UNREADABLE}`],
  ['{"__kind":1}', '{"__kind":1}'],
  ['a\n```json\n{"__kind":null}\n```\nb', `a\n\n${UNREADABLE}\n\nb`],
  [`\`\`\`json\n${A}\nmore\n\`\`\`\nb`, `${READABLE}\n\n\`\`\`json\nmore\n\`\`\`\n\nb`],
  [`\`\`\`js\n${A}\n\`\`\``, `\`\`\`js\n${A}\n\`\`\``],
  [`> \`\`\`json\n> ${A}\n> \`\`\``, '> # A\n>\n> *Note*'],
  [`a <!-- see ${A} --> b`, `a\n\n<!-- see -->\n\n${READABLE}\n\nb`],
  [`---\n${A},\n[]\n---\nb`, `${READABLE}\n\nb`],
  [String.raw`a {"\u005f_kind":"note","b":`, 'a\n\nNote did not finish'],
  [String.raw`a {"\_\_kind":"note","title":"A"} b`, `a\n\n${READABLE}\n\nb`],
  ['a {"__kind":"note","title":"$& $1 $$"} b', 'a\n\n# $& $1 $$\n\n*Note*\n\nb'],
])('%j reads %j', ([text, markdown]) => {
  expect(kindTextMarkdown(text)).toBe(markdown)
})

test('kinds are found in values that hold them, and in groups that are no JSON', () => {
  const text = `{x: ${A}, "{": 1} [[${A}], 2] {"__kind":"a",} ${A}`
  const contents = findKindObjects(text).map(({ content }) => content)
  // The first object is found although its outer group is no JSON, and the broken
  // `{"__kind":"a",}` is left out.
  expect(contents).toEqual([A, A, A])
  // The second object grows to the array around it, while the first stays as it is because its
  // outer group cannot be read.
  expect(findKindJsonValues(text).map(({ content }) => content)).toEqual([A, `[[${A}], 2]`, A])
  expect(findKindObjects(`\`\`\`json\n${A}\n\`\`\``, { excludeLiteralContexts: true })).toEqual([])
  // Lifting JSON fences takes them out of the literal contexts, so the same object is found.
  expect(
    findKindObjects(`\`\`\`json\n${A}\n\`\`\``, { excludeLiteralContexts: true, liftJsonFences: true }),
  ).toHaveLength(1)
})

// A trailing comma keeps the closing brace in the result, while a stray `e` cuts the stretch off
// behind the last good value.
test.for<[string, string[]]>([
  [`a ${A}`, []],
  ['a {"__kind":"b",} {"__kind":"c","d":1 e} f', ['{"__kind":"b",}', '{"__kind":"c","d":1']],
  ['a {"b":x {"__kind":"c","d":', ['{"__kind":"c","d":']],
  ['{"__kind":"a\tb"} c', ['{"__kind":"a\tb"}']],
])('%j holds the broken kinds %j', ([text, broken]) => {
  expect(findBrokenKindJson(text).map(({ content }) => content)).toEqual(broken)
})

// A lone `<` or a tag with a closing bracket further on is no context, but an open comment reaches
// to the text's end.
test.for<[string, string[]]>([
  ['`<a>` <a b="c>"> <!-- ` --> <![CDATA[ ]]> < d', ['`<a>`', '<a b="c>">', '<!-- ` -->', '<![CDATA[ ]]>']],
  ['a <b c="d>', ['<b c="d>']],
  ['a <b c="d> "e > f', []],
  ['a <!-- b', ['<!-- b']],
])('%j stands as it is in %j', ([text, contexts]) => {
  expect(literalContexts(text).map(({ start, end }) => text.slice(start, end))).toEqual(contexts)
})
