/*
 * Pins down the explorer's pure functions without a page: turning chosen keys into path text and
 * back, finding values by either, recognising saved records, labelling items and masking hidden
 * parts. The cases lean towards awkward input, such as keys with quotes or backslashes, inherited
 * names, duplicate ids and broken pastes.
 */
import { expect, test } from 'vitest'
import { parseExactly, readJsonText } from '../../source/json-text/format'
import type { JsonPathBookmark } from '../viewer/host'
import { maskHidden } from './hidden-parts'
import { deepestLabelledList, keyChipLabel, listLabelKeys } from './key-labels'
import {
  accessPathParts,
  accessPathText,
  buildPathObject,
  keysAtPath,
  parsePathSegments,
  valueAtAccessPath,
  valueAtPath,
} from './paths'
import {
  importBookmarks,
  makeJsonPathBookmark,
  placeOfSavedPath,
  valueAtBookmark,
  withBookmarkPath,
} from './saved-paths'

/**
 * Written as text because an object literal would take "__proto__" as the prototype and not as a
 * key. After both layers of escaping, the keys are a"]b and C:\new.
 */
const VALUE = parseExactly(
  '{"user": [{"email": "ada@northwind.example"}, 0], "a\\"]b": {"": false}, "2024": 1, "C:\\\\new": 2, "__proto__": [7]}',
)

// Columns are the chosen keys, the path text, the value found there and the path's parts. "All"
// adds nothing to a path, "Item 0" and "Object 1" both stand for an index, and the key "2024"
// stays quoted in the text yet becomes a number among the parts.
test.each<[readonly string[], string, unknown, readonly (string | number)[]]>([
  [['All'], 'data', VALUE, ['data']],
  [
    ['user', 'Item 0', 'email', 'All'],
    'data["user"][0]["email"]',
    'ada@northwind.example',
    ['data', 'user', 0, 'email'],
  ],
  [['user', 'Object 1'], 'data["user"][1]', 0, ['data', 'user', 1]],
  [['a"]b', ''], 'data["a\\"]b"][""]', false, ['data', 'a"]b', '']],
  [['2024'], 'data["2024"]', 1, ['data', 2024]],
  [['__proto__', 'Item 0'], 'data["__proto__"][0]', 7, ['data', '__proto__', 0]],
])('the place %j', (keys, path, value, parts) => {
  // The value is looked up twice, by keys and by path text, so the two ways can't drift apart.
  expect([accessPathText(keys), valueAtPath(VALUE, keys), valueAtAccessPath(VALUE, path)]).toEqual([path, value, value])
  expect(accessPathParts(path)).toEqual(parts)
})

test('what can be chosen at a place', () => {
  expect(keysAtPath(VALUE, ['user'])).toEqual(['All', 'Item 0', 'Item 1'])
  expect(keysAtPath(VALUE, ['user', 'Item 0'])).toEqual(['All', 'email'])
  // A plain number has nothing to enter, so "All" is the sole choice.
  expect(keysAtPath(VALUE, ['user', 'Item 1'])).toEqual(['All'])
  // Every object inherits a constructor; null shows that own keys alone count.
  expect(valueAtPath(VALUE, ['constructor'])).toBeNull()
})

// In this older form a backslash is an ordinary character, so the quote after it ends the key, and
// text after the last bracket is dropped.
test('an older path holds its keys as they are', () => {
  expect(parsePathSegments('data["a\\"][0] and more')).toEqual([
    { type: 'key', value: 'a\\' },
    { type: 'index', value: '0' },
  ])
  // Read with JSON escapes, the \n in this path would be a line break and the key wouldn't be
  // found. The stored segments hold the key literally and lead to the value 2.
  const old = { ...makeJsonPathBookmark('data["C:\\new"]'), segments: [{ type: 'key', value: 'C:\\new' }] as const }
  expect(valueAtBookmark(VALUE, old)).toBe(2)
})

// Only the lookup by path text enters such a string; the lookup by chosen keys gives null for the
// same place.
test('a text named "parsed_content" is entered when it holds JSON', () => {
  const value = { parsed_content: '{"id": 1}', other: { parsed_content: 'words' } }
  expect(valueAtAccessPath(value, 'data["parsed_content"]["id"]')).toBe(1)
  expect(valueAtAccessPath(value, 'data["other"]["parsed_content"]')).toBe('words')
  expect(valueAtPath(value, ['parsed_content', 'id'])).toBeNull()
})

// A prefix is removed when it matches the start of data, user, 0, email. The star stands for any
// one key, so data[*] takes away the first two parts. One that doesn't match leaves the path
// whole.
test.each([
  ['data["user"]', [0, 'email']],
  ['data[*]', [0, 'email']],
  ["data['user'][0]", ['email']],
  ['data["other"]', ['data', 'user', 0, 'email']],
  ['', ['data', 'user', 0, 'email']],
  // A wrong paste must not keep the page waiting.
  ['['.repeat(400_000), ['data', 'user', 0, 'email']],
])('a path object without the prefix %.20s', (prefix, path) => {
  expect(buildPathObject(['user', 'Item 0', 'email'], 'Mail', prefix)).toEqual({ name: 'Mail', path })
})

test('pasted paths need a name and a path', () => {
  // The numeric name and the null are dropped without spoiling the valid record beside them.
  expect(importBookmarks('[{"name": "a", "path": "data"}, {"name": 1, "path": "data"}, null]')).toEqual([
    { name: 'a', path: 'data' },
  ])
  // A list in which nothing is usable counts as a failure, whereas an empty one is accepted, even
  // behind a byte order mark.
  expect(['{"name": "a"}', '[1]', 'no JSON'].map(importBookmarks)).toEqual([undefined, undefined, undefined])
  expect(['[]', '\ufeff[]'].map(importBookmarks)).toEqual([[], []])
})

test('of pasted paths with one id, the one that was pressed is meant', () => {
  const list = importBookmarks(
    '[{"id": "1", "name": "one", "path": "data"}, {"id": "1", "name": "two", "path": "data"}, {"name": "two", "path": "data"}, {"name": "two", "path": "data"}]',
  ) as JsonPathBookmark[]
  // Two records share an id and two equal ones have none, so the position has to decide: each must
  // be found at its own place.
  const places = list.map((record, position) => placeOfSavedPath(list, { record, position }))
  expect(places).toEqual([0, 1, 2, 3])
  const [one, two] = list as [JsonPathBookmark, JsonPathBookmark]
  const place = (record: JsonPathBookmark, position: number) => placeOfSavedPath([two], { record, position })
  // In turn: a record that moved from 1 to 0 is still found, one renamed in place is known by its
  // id, and one whose id is nowhere in the list gives -1.
  expect([place(two, 1), place({ ...two, name: 'renamed' }, 0), place({ ...one, id: '2' }, 0)]).toEqual([0, 0, -1])
})

// An empty name falls back to the path, and that name then stays fixed. The change yields a new
// record; the old one is left untouched.
test('a record keeps its name when its path changes', () => {
  const record = makeJsonPathBookmark('data["a"]', '', 'The first')
  expect(withBookmarkPath(record, 'data[1]')).toEqual({
    ...record,
    path: 'data[1]',
    segments: [{ type: 'index', value: '1' }],
  })
  expect(record.name).toBe('data["a"]')
})

test('items are labelled by a field', () => {
  // The first item decides the fields: its list and its empty key are unfit as labels, which
  // leaves the name.
  const people = [{ name: 'Alice', tags: [], '': 1 }, { name: 'b'.repeat(61) }, { name: {} }, 4]
  expect(listLabelKeys(people)).toEqual(['name'])
  const labels = ['All', 'Item 0', 'Item 1', 'Item 2', 'Item 3'].map((key) => keyChipLabel(key, people, 'name'))
  // The 61 letters are cut to 59 and an ellipsis, 60 in all. A nested name, or an item that is no
  // object, keeps its plain key.
  expect(labels).toEqual(['All', '0 · Alice', `1 · ${'b'.repeat(59)}…`, 'Item 2', 'Item 3'])
  // Row 2 offers the keys of a single person, so the search goes up to row 1, which lists the
  // people.
  expect(deepestLabelledList({ people }, ['people', 'Item 0', 'name'])).toEqual({ row: 1, labels: ['name'] })
})

// The nested address stays since the entry names the one at the top, and 1.50 keeps its zero
// because the text is copied, not printed anew.
test('hidden objects and lists are closed, texts and all else stay as they are written', () => {
  const text = '{"list": [{"a": 1}], "text": "open", "2": 1.50, "other": {"address": {}}, "address": {"1": 1} }'
  expect(maskHidden(readJsonText(text), ['data.address', 'data.list', 'data.text', 'data.Item 0'])).toBe(
    '{"list": [{"hidden":true}], "text": "open", "2": 1.50, "other": {"address": {}}, "address": {"hidden":true} }',
  )
})
