/*
 * Checks the texts of paths, the list of fields and the cutting itself through what the folder
 * exports. Most cases give a parsed value to applyShrinkRules. Where the way a text is written
 * matters, shrinkJsonText is run on the text itself.
 */
import { expect, test } from 'vitest'
import { atOnce, jsonTextOf, parseExactly, readJsonText } from '../../source/json-text/format'
import {
  applyShrinkRules,
  autoSliceRules,
  DEFAULT_TRUNCATION,
  fieldOffsetInOutput,
  jsonLength,
  keyNameOf,
  listFields,
  pathText,
  type ShrinkRules,
} from '.'
import { shrinkJsonText } from './rules'

// A segment of digits gets brackets even as the name of a member. The key name is the last segment
// that isn't digits, or the last of all if there is none. A member with an empty name must not
// read like the root.
test.for([
  [[], '(root)', '(root)'],
  [['items', '0', 'name'], 'items[0].name', 'name'],
  [['2'], '[2]', '2'],
  [['a', '12'], 'a[12]', 'a'],
  [[''], '', ''],
] as const)('the path %j reads %j', ([path, text, key]) => {
  expect([pathText(path), keyNameOf(path)]).toEqual([text, key])
})

test('strings and large containers are fields, each with its own length', () => {
  const long = { 'a"b': 'x'.repeat(90), n: [1.5, null, {}] }
  const fields = listFields({ note: '', long, list: [long, 'é'] })
  // The size of a string is its length without quotes, that of a container the number of its
  // members. The short list n and the numbers aren't fields.
  expect(fields.map(({ pathStr, type, size, charCount }) => [pathStr, type, size, charCount])).toEqual([
    ['note', 'string', 0, 0],
    ['long', 'object', 2, jsonLength(long)],
    ['long.a"b', 'string', 90, 90],
    ['list', 'array', 2, jsonLength([long, 'é'])],
    ['list[0]', 'object', 2, jsonLength(long)],
    ['list[0].a"b', 'string', 90, 90],
    ['list[1]', 'string', 1, 1],
  ])
  expect(listFields('text').map(({ pathStr }) => pathStr)).toEqual(['(root)'])
  // A list at the root is a field itself, while the object at the root above isn't listed.
  expect(listFields([long])[0]?.pathStr).toBe('(root)')
})

const TEN = Array.from({ length: 10 }, (_, index) => index)

// Each row holds a name, a value, the rules and what should come out. "abcdef" is longer than 1 +
// 2 and keeps "a" and "ef"; "abc" has just 3 characters and stays. A stub wins over a slice on the
// same path, and a depth limit names the slice in its own marker.
test.for<[string, unknown, ShrinkRules, unknown]>([
  [
    'cuts in the middle',
    'abcdef',
    { truncations: new Map([['(root)', { leadChars: 1, tailChars: 2, replacement: '-' }]]) },
    'a-ef',
  ],
  [
    'keeps what just fits',
    'abc',
    { truncations: new Map([['(root)', { leadChars: 1, tailChars: 2, replacement: '-' }]]) },
    'abc',
  ],
  [
    'halves no character',
    '😀bcd😀',
    { truncations: new Map([['(root)', { leadChars: 1, tailChars: 1, replacement: '-' }]]) },
    '-',
  ],
  [
    'names what is missing of a list',
    { a: [1, 2, 3] },
    { slices: new Map([['a', { keepN: 2 }]]) },
    { a: [1, 2, '...[1 more item removed]'] },
  ],
  ['leaves a list of just that length', [1, 2], { slices: new Map([['(root)', { keepN: 2 }]]) }, [1, 2]],
  [
    'lets a stub win',
    { a: TEN },
    { stubs: new Map([['a', '']]), slices: new Map([['a', { keepN: 2 }]]) },
    { a: ['__removed__: array with 10 items — removed for brevity'] },
  ],
  ['takes a note', { a: 5 }, { stubs: new Map([['a', 'Secret']]) }, { a: { __removed__: 'Secret' } }],
  [
    'ends at a depth',
    { a: [1, 2], b: 'x', c: { d: 1 } },
    { maxDepth: 1 },
    { a: '...[2 items — depth limited]', b: 'x', c: '...{1 key — depth limited}' },
  ],
  [
    'says both',
    { a: TEN },
    { maxDepth: 1, slices: new Map([['a', { keepN: 3 }]]) },
    { a: '...[showing 3 of 10 items — depth limited]' },
  ],
])('shrinking %s', ([, value, rules, expected]) => {
  expect(applyShrinkRules(value, rules)).toEqual(expected)
})

test('numbers keep their digits, and any name is a member like any other', () => {
  // The id is one above 2 to the power of 53, which a plain number can't hold. Set on a plain
  // object in the usual way, the name __proto__ would change its prototype and not add a member.
  const text = '{"__proto__":{"id":9007199254740993},"constructor":[1]}'
  expect(jsonTextOf(applyShrinkRules(parseExactly(text), {}))).toBe(text)
})

test('what is not cut stays as it was written', () => {
  // The number, the doubled name, the escape and the uneven blanks would all be lost if the text
  // were parsed and written anew.
  const text = '{"b": 1.50, "b": "\\u0041",\n "2": "abcdef", "1": [1,2 , 3]}'
  const rules = {
    truncations: new Map([['[2]', { leadChars: 1, tailChars: 0, replacement: '' }]]),
    slices: new Map([['[1]', { keepN: 1 }]]),
  }
  expect(atOnce(shrinkJsonText(readJsonText(text), rules))).toBe(
    text.replace('abcdef', 'a').replace('2 , 3', '"...[2 more items removed]"'),
  )
})

test('lists inside dropped items have rules too', () => {
  // The inner list is the third item of a and falls to the rule for a, yet it has 3 items itself
  // and gets its own.
  expect([...autoSliceRules({ a: [1, 2, [1, 2, 3]] }, 2).keys()]).toEqual(['a', 'a[2]'])
})

test.for<[string[], string | undefined]>([
  [[], '{"bio"'],
  [['users', '1', 'bio'], '"bio": "second'],
  [['users', '1'], '{"bio": "second'],
  [['users.bio'], '"users.bio"'],
  [['a(b.c'], '"a(b.c"'],
  [['users', '2', 'bio'], undefined],
  [['none'], undefined],
])('the field %j is found at its own place', ([path, place]) => {
  // In an object the place is where the member's name begins, in a list where the item does.
  // "users.bio" as one segment is another member than users and then bio.
  const text = '{"bio": 1, "users": [{"bio": "first"}, {"bio": "second"}], "users.bio": 2, "a(b.c": {}}'
  expect(fieldOffsetInOutput(readJsonText(text), path)).toBe(place === undefined ? -1 : text.indexOf(place))
})

test('fields whose paths read alike are two', () => {
  const fields = listFields({ a: { b: 'x' }, 'a.b': 'y' })
  // Rules go by the text of the path, so these two share theirs; the id is what keeps them apart.
  expect([new Set(fields.map(({ pathStr }) => pathStr)).size, new Set(fields.map(({ id }) => id)).size]).toEqual([1, 2])
})

test('a value may nest as deep as it likes', () => {
  const deep = parseExactly('['.repeat(5000) + ']'.repeat(5000))
  // 5000 opening and 5000 closing brackets. A walk by recursion could run out of stack here.
  expect(jsonLength(applyShrinkRules(deep, { truncations: new Map([['x', DEFAULT_TRUNCATION]]) }))).toBe(10_000)
  // The root and the 500 levels below it; deeper lists aren't fields.
  expect(listFields(deep)).toHaveLength(501)
  expect(autoSliceRules(deep, 1).size).toBe(0)
})
