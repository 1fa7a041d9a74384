/*
 * Tests what lies beneath the drawn tree: rows, search, nodes, copies and cut texts, all without a
 * page. Most tests read a text, make rows from it and compare them as a plain list of paths, so
 * that order and depth show at once. Searches made to run in slices are run to their end with
 * `atOnce`.
 */
import { expect, test } from 'vitest'
import { atOnce, readJsonText } from '../../../source/json-text/format'
import { cutWords } from '../cut-text'
import { findInJsonTree } from './find'
import { JsonNode, nodeAtKeys } from './node'
import { copyOfNode, pathTip } from './node-texts'
import { ChoicesByNode, type TreeRows, treeRows } from './rows'

/**
 * Has names that need brackets in a path (`10`, `a-b`) and names that don't, a number with a
 * closing zero, and one too long for a JavaScript number.
 */
const ORDER = '{"10": 1.50, "a-b": {"_x1": [true, null]}, "b": "1", "id": 90071992547409931234}'

const rootOf = (text: string) => new JsonNode(readJsonText(text), 0)

/** Each row as its path, or as what it is. */
const written = (rows: TreeRows) =>
  Array.from({ length: rows.length }, (_, index) => {
    const row = rows.row(index)
    return row?.type === 'value' ? row.node.path : row?.type === 'more' ? `${row.left} more` : 'end'
  })

/**
 * No choices are made by hand here, so the level alone, or the search, decides which rows appear.
 */
function rowsOf(text: string, level: number, find?: string) {
  const json = readJsonText(text)
  const finds = find === undefined ? undefined : atOnce(findInJsonTree(json, find))
  return written(treeRows(json, { level, opened: new ChoicesByNode(), finds }))
}

// A row appears when every container above it is open. At 2, `_x1` is shown but closed; its items
// need a third level.
test.each([
  [1, ['$', '$["10"]', '$["a-b"]', '$.b', '$.id']],
  [2, ['$', '$["10"]', '$["a-b"]', '$["a-b"]._x1', '$.b', '$.id']],
  [Infinity, ['$', '$["10"]', '$["a-b"]', '$["a-b"]._x1', '$["a-b"]._x1[0]', '$["a-b"]._x1[1]', '$.b', '$.id']],
])('%s open levels, in the order of the text', (level, rows) => {
  expect(rowsOf(ORDER, level)).toEqual(rows)
})

// One level is open, yet a find shows with all its parents, however deep it lies. Hits count the
// finds and not the rows: `null` gives four rows and one hit.
test.each([
  ['_X1', ['$', '$["a-b"]', '$["a-b"]._x1'], 1],
  ['null', ['$', '$["a-b"]', '$["a-b"]._x1', '$["a-b"]._x1[1]'], 1],
  ['10', ['$', '$["10"]'], 1],
  ['1.50', ['$', '$["10"]'], 1],
  ['nowhere', [], 0],
])('a search for %s', (find, rows, hits) => {
  expect(rowsOf(ORDER, 1, find)).toEqual(rows)
  expect(atOnce(findInJsonTree(readJsonText(ORDER), find)).hits).toBe(hits)
})

// The text writes the first letter with a hamza and the search without one, and they still match.
test('a search finds a name in each of its spellings', () => {
  expect(rowsOf('{"guests": ["أحمد", "فاطمة"]}', 1, 'احمد')).toEqual(['$', '$.guests', '$.guests[0]'])
})

test('children show a page at a time, and what was opened outlives a change of the text', () => {
  const list = (count: number) => JSON.stringify({ a: Array.from({ length: count }, () => [0]) })
  const shown = new ChoicesByNode<number>()
  const opened = new ChoicesByNode<boolean>()
  const rows = (count: number) =>
    written(treeRows(readJsonText(list(count)), { level: 2, opened, shown, childPage: 2, hasEnds: true }))
  // Two of five children are shown, so 3 are left. The two ends close `a` and the root; the shown
  // children are closed and have none.
  expect(rows(5)).toEqual(['$', '$.a', '$.a[0]', '$.a[1]', '3 more', 'end', 'end'])
  // The nodes come from a text with five items, while the next rows are made from one with four. A
  // choice must therefore be found by its place and not by the node object.
  const node = (...keys: string[]) => nodeAtKeys(rootOf(list(5)), keys) as JsonNode
  shown.set(node('a'), 4)
  opened.set(node('a', '1'), true)
  // All four children fit into the four allowed, so no row offers more. The opened item adds its
  // own child and its own end.
  expect(rows(4)).toEqual(['$', '$.a', '$.a[0]', '$.a[1]', '$.a[1][0]', 'end', '$.a[2]', '$.a[3]', 'end', 'end'])
})

test('a copy keeps every digit, and of members with one name the last counts', () => {
  const root = rootOf('{"id": 90071992547409931234, "__proto__": "a\\nb", "id": [1.0]}')
  const copy = (key: string) => copyOfNode(nodeAtKeys(root, [key]) as JsonNode)
  // The later `id` is the one found, and its `1.0` is not shortened to 1. A string is copied as
  // its words, without quotes and with a real line break.
  expect([copy('id'), copy('__proto__')]).toEqual(['[\n  1.0\n]', 'a\nb'])
  expect(copyOfNode(root)).toContain('"id": 90071992547409931234')
  expect(nodeAtKeys(root, ['id', '1'])).toBeUndefined()
  // The second item is meant, and not the member with that name.
  expect(nodeAtKeys(rootOf('{"1": 0}'), [1])).toBeUndefined()
})

// Work that called itself once per level would overflow the stack here. The deepest path has
// 299,998 characters, so its tip must be cut.
test('a hundred thousand levels are rows like any other', () => {
  const levels = 100_000
  const text = '['.repeat(levels) + ']'.repeat(levels)
  const rows = treeRows(readJsonText(text), { level: Infinity, opened: new ChoicesByNode() })
  expect(rows).toHaveLength(levels)
  expect(pathTip(rows.row(levels - 1)?.node as JsonNode)).toHaveLength(1001)
})

// Lengths are UTF-16 units of the decoded words, one fewer than the limit in the cases that are
// cut. An emoji takes two and is never split: at 3 only half of the first would fit, so it goes;
// at 4 it stays.
test.each([
  ['"a\\u00e9b"', 9, 'aéb'],
  ['"a\\u00e9b"', 2, 'a…'],
  ['"a\\\\"', 9, 'a\\'],
  ['"a😀😀"', 3, 'a…'],
  ['"a😀😀"', 4, 'a😀…'],
  ['"a\\ud83d\\ude00\\ud83d\\ude00"', 2, 'a…'],
  [`"${'\\"'.repeat(50)}"`, 4, '"""…'],
])('%s is cut to %i characters', (text, longest, words) => {
  expect(cutWords(text, longest)).toBe(words)
})
