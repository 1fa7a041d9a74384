import { expect, test } from 'vitest'
import { jsonTextOf, parseExactly, readJsonText } from '../format'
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
  expect(listFields([long])[0]?.pathStr).toBe('(root)')
})

const TEN = Array.from({ length: 10 }, (_, index) => index)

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
  const text = '{"__proto__":{"id":9007199254740993},"constructor":[1]}'
  expect(jsonTextOf(applyShrinkRules(parseExactly(text), {}))).toBe(text)
})

test('lists inside dropped items have rules too', () => {
  expect([...autoSliceRules({ a: [1, 2, [1, 2, 3]] }, 2).keys()]).toEqual(['a', 'a[2]'])
})

test.for([
  ['(root)', 0],
  ['users[1].bio', '"bio": "second'],
  ['users[1]', '{"bio": "second'],
  ['a(b.c', '"a(b.c"'],
  ['users[2].bio', -1],
  ['none', -1],
] as const)('the field %s is found at its own place', ([path, place]) => {
  const text = '{"bio": 1, "users": [{"bio": "first"}, {"bio": "second"}], "a(b.c": {}}'
  expect(fieldOffsetInOutput(readJsonText(text), path)).toBe(typeof place === 'string' ? text.indexOf(place) : place)
})

test('a value may nest as deep as it likes', () => {
  const deep = parseExactly('['.repeat(5000) + ']'.repeat(5000))
  expect(jsonLength(applyShrinkRules(deep, { truncations: new Map([['x', DEFAULT_TRUNCATION]]) }))).toBe(10_000)
  expect(listFields(deep)).toHaveLength(501)
  expect(autoSliceRules(deep, 1).size).toBe(0)
})
