import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import {
  detectJsonForm,
  formatJson,
  isExactNumber,
  jsonDepth,
  jsonTextOf,
  layoutToDepth,
  parseExactly,
  readJsonText,
  stringifyJsonForm,
  writeJsonForm,
} from '.'

const ORDER = { id: 7, lines: [{ sku: 'a', count: 2 }, { sku: 'b' }], note: '', tags: [], by: {} }

test('lists stand close in their brackets, and members of objects apart', () => {
  expect(formatJson([{ a: [1, []], b: {} }], { style: 'compact', width: 30 })).toBe('[{ "a": [1, []], "b": {} }]')
})

test.for([
  ['minify', {}, '{"id":7,"lines":[{"sku":"a","count":2},{"sku":"b"}],"note":"","tags":[],"by":{}}'],
  ['pretty', {}, JSON.stringify(ORDER, null, 2)],
  [
    'pretty',
    { indent: 4, sortKeys: true },
    JSON.stringify({ by: {}, id: 7, lines: [{ count: 2, sku: 'a' }, { sku: 'b' }], note: '', tags: [] }, null, 4),
  ],
  [
    undefined,
    { width: 40 },
    `{
  "id": 7,
  "lines": [
    { "sku": "a", "count": 2 },
    { "sku": "b" }
  ],
  "note": "",
  "tags": [],
  "by": {}
}`,
  ],
  [
    'compact',
    { width: 40 },
    `{
  "id": 7,
  "lines": [
    { "sku": "a", "count": 2 },
    { "sku": "b" }
  ],
  "note": "", "tags": [], "by": {}
}`,
  ],
] as const)('formatJson in the style %s with %o', ([style, options, expected]) => {
  expect(formatJson(ORDER, { style, ...options })).toBe(expected)
})

test('packed numbers fill lines up to the width, and each line but the last ends in a comma', () => {
  const lines = formatJson(
    Array.from({ length: 60 }, (_, index) => index + 100),
    { style: 'compact' },
  ).split('\n')
  expect(lines.map(({ length }) => length)).toEqual([1, 96, 96, 96, 15, 1])
  expect(lines.slice(1, -2).every((line) => line.endsWith(','))).toBe(true)
})

test('what has no JSON form, holds itself or is a big integer can be written', () => {
  const shared = { a: 1 }
  const loop: Record<string, unknown> = { one: shared, two: shared, absent: undefined, big: 2n ** 70n }
  loop.self = loop
  loop.list = [undefined, Number.NaN, new Date(0)]
  expect(jsonTextOf(loop)).toBe(
    '{"one":{"a":1},"two":{"a":1},"big":1180591620717411303424,"self":null,"list":[null,null,"1970-01-01T00:00:00.000Z"]}',
  )
  let doubling: object = {}
  for (let level = 0; level < 60; level++) doubling = [doubling, doubling]
  expect(jsonTextOf(doubling).length).toBeLessThan(10_000_000)
})

const WRITTEN = '﻿ {"10": 1.50, "2": 9007199254740993, "2": 1e400, "s": "\\u0041\\/"}\n'

test('a text keeps its digits, escapes, repeated names and order in every layout', () => {
  const json = readJsonText(WRITTEN)
  expect(writeJsonForm(json, 'minified')).toBe('{"10":1.50,"2":9007199254740993,"2":1e400,"s":"\\u0041\\/"}')
  expect(layoutToDepth(json, 1).split('\n')[2]).toBe('  "2": 9007199254740993,')
  expect([json.hasLongNumbers, readJsonText('[1.50, 0.1, 1e3, 100000000000000000000]').hasLongNumbers]).toEqual([
    true,
    false,
  ])
  const value = parseExactly('[9007199254740993, 1.5]') as unknown[]
  expect([value.map(isExactNumber), jsonTextOf(value)]).toEqual([[true, false], '[9007199254740993,1.5]'])
})

test.for([
  ['{"a": 1,}', 'Expected a name in double quotes', 1, 9],
  ['[1\n 2]', 'Expected "," or the closing bracket', 2, 2],
  ['{"a" 1}', 'Expected ":"', 1, 6],
  ['[1}', 'Expected "," or the closing bracket', 1, 3],
  ['{"a": tru}', 'Expected a value', 1, 7],
  ['"a\tb"', 'This text is not valid', 1, 1],
  ['[1] // two', 'Expected nothing after the value', 1, 5],
  ['[01]', 'Expected "," or the closing bracket', 1, 3],
  ['{"a": [1', 'The text ends too early', 1, 9],
  ['', 'The text ends too early', 1, 1],
] as const)('%j: %s', ([text, message, line, column]) => {
  expect(readJsonText(text).fault).toMatchObject({
    message: `${message} (line ${line}, column ${column})`,
    line,
    column,
  })
})

test('depth and levels', () => {
  expect([5, [], [{}], { a: { b: 1 } }].map(jsonDepth)).toEqual([0, 1, 2, 2])
  const json = readJsonText('{"a":[1,{"b":2}]}')
  expect([0, 1, 2, 3].map((level) => layoutToDepth(json, level))).toEqual([
    '{"a":[1,{"b":2}]}',
    '{\n  "a": [1, {"b": 2}]\n}',
    '{\n  "a": [\n    1,\n    {"b": 2}\n  ]\n}',
    JSON.stringify({ a: [1, { b: 2 }] }, null, 2),
  ])
})

test('the beginning of a text can be laid out', () => {
  expect(layoutToDepth(readJsonText('{"a": [1, {"b": 2, "c'), 9)).toBe('{\n  "a": [\n    1,\n    {\n      "b": 2')
})

test.for([
  ['{}', 'minified'],
  [' 5 ', 'minified'],
  ['{"a":1}', 'minified'],
  ['{"a": 1}', 'condensed'],
  ['{\n  "a": 1\n}', 'expanded'],
  ['{ "a":1}', undefined],
  ['{"a":', undefined],
] as const)('%j is in the form %s', ([text, form]) => {
  expect(detectJsonForm(readJsonText(text))).toBe(form)
})

test('a condensed container stands on one line when it ends within 100 columns', () => {
  const text = (length: number) => stringifyJsonForm({ a: ['x'.repeat(length)], b: 1 }, 'condensed')
  expect([81, 82, 89, 90].map(text).map((form) => form.split('\n').length)).toEqual([1, 4, 4, 6])
})

test('hundreds of thousands of brackets stay within bounds', () => {
  const text = '['.repeat(100_000) + ']'.repeat(100_000)
  const json = readJsonText(text)
  expect(json.depth).toBe(100_000)
  for (const form of ['expanded', 'condensed'] as const)
    expect(writeJsonForm(json, form).length).toBeLessThan(1_000_000 + 10 * text.length)
})

test('every layout of any value reads as the same value, and is the engine’s own where that has one', async () => {
  await fc.assert(
    fc.property(fc.jsonValue({ maxDepth: 5 }), fc.integer({ min: 0, max: 60 }), (value, width) => {
      const plain = JSON.stringify(value)
      const json = readJsonText(plain)
      expect(json.fault).toBeUndefined()
      expect(jsonTextOf(value)).toBe(plain)
      expect(writeJsonForm(json, 'expanded')).toBe(JSON.stringify(JSON.parse(plain), null, 2))
      for (const style of ['minify', 'pretty', 'compact', undefined] as const)
        expect(writeJsonForm(readJsonText(formatJson(value, { style, width })), 'minified')).toBe(plain)
    }),
    { seed: 4711 },
  )
})
