/*
 * Checks how a block of properties is cut off a text, told from prose between two rules, and read.
 * The readers stay in their module once loaded, so the last test can see the pending state only if
 * no test above it loads them.
 */
import { expect, test } from 'vitest'
import { loadFrontMatterReaders, readFrontMatter } from './read-front-matter'
import { isFrontMatterOpen, splitFrontMatter, splitProperties } from './split-front-matter'

// Raw and body together give the whole text. Inner loses just the one line break before the
// closer, so a blank line there leaves a: 1 with its own break. Three dots close YAML but are
// content in TOML.
test.for([
  ['---\ntitle: A\n---\nBody', { format: 'yaml', raw: '---\ntitle: A\n---\n', inner: 'title: A', body: 'Body' }],
  ['---\r\na: 1\r\n\r\n---\r\nB', { format: 'yaml', raw: '---\r\na: 1\r\n\r\n---\r\n', inner: 'a: 1\r\n', body: 'B' }],
  ['---\n...', { format: 'yaml', raw: '---\n...', inner: '', body: '' }],
  ['+++\na = 1\n...\n+++\n', { format: 'toml', raw: '+++\na = 1\n...\n+++\n', inner: 'a = 1\n...', body: '' }],
  ['--- x\na: 1\n---\n', undefined],
  ['----\n----\n', undefined],
  ['---\na: 1', undefined],
] as const)('%j is cut into %j', ([text, split]) => {
  expect(splitFrontMatter(text)).toEqual(split)
})

test.for([
  ['---', true],
  ['---\n', true],
  ['+++\na = 1', true],
  ['---\na: 1\n---', false],
  ['---- ', false],
] as const)('%j is open: %j', ([text, open]) => {
  expect(isFrontMatterOpen(text)).toBe(open)
})

test('words between two rules are no properties', () => {
  expect(splitProperties('---\n\n# Title\n\nWords.\n\n---\nMore')).toBeUndefined()
  // Both lines hold a colon, but a number with a dot and a space marks a list item; 2024: below
  // has no dot and counts as a key.
  expect(splitProperties('---\n1. Tides: see below\n2. Boats: all\n---\nMore')).toBeUndefined()
  expect(splitProperties('---\n2024: good\n---\nMore')?.body).toBe('More')
  expect(splitProperties('---\ntitle: |\n  Words\n# why\ntags:\n- a\n---\nMore')?.body).toBe('More')
})

// The bracket in the comment must not close the list, or the line with "b" would be judged as a
// property and fail.
test.for([
  '+++\ntitle = "x"\ntags = [\n"a", # one ]\n"b",\n]\n+++\n',
  '---\ntags: [\na,\n"b: [",\n]\ntitle: "It\ngoes on"\n---\n',
])('a value may go on over several lines: %j', (block) => {
  expect(splitProperties(`${block}Body`)?.body).toBe('Body')
})

test('a bracket that was closed leaves the words below it alone', () => {
  expect(splitProperties('---\nsee: [a]\nSome words.\n---\nMore')).toBeUndefined()
})

test('properties are pending while the readers load, and read afterwards', async () => {
  const read = (inner: string, marker = '---') => readFrontMatter(`${marker}\n${inner}\n${marker}\nBody`)
  expect(read('a: 1')).toMatchObject({ properties: {}, format: 'yaml', pending: true })
  // Joins the load that the read above has started.
  await loadFrontMatterReaders()
  expect(read('a: 1\nb: [x, y]')).toEqual({
    properties: { a: 1, b: ['x', 'y'] },
    format: 'yaml',
    raw: '---\na: 1\nb: [x, y]\n---\n',
  })
  expect(read('a = 1', '+++').properties).toEqual({ a: 1 })
  // An empty block parses to nothing, which counts as no properties and not as an error.
  expect(read('').error).toBeUndefined()
  expect(read('- a').error).toBe('The YAML front matter is not a set of "key: value" properties.')
  expect(read('a: [').error).toMatch(/^The YAML front matter could not be read: [^\n]+$/)
})
