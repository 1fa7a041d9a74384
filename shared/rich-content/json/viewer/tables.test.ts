/*
 * Pins down how JSON values are recognised as record tables, single tables, kinds and schemas, and
 * how they are read and written without losing digits. Most tests are lists of a value and its
 * expected outcome. Tables are squeezed into short strings first, so that a failing case shows
 * path, size and columns at a glance.
 */
import { expect, test } from 'vitest'
import { detectJsonKind, isSchemaLike } from './kind'
import { detectTabular, jsonFileStem, parseJsonInput, sheetCell, toNdjson } from './rows'
import { findJsonTables } from './tables'

/**
 * All places hold the same item, not copies of it.
 */
const times = <Item>(count: number, item: Item) => Array.from({ length: count }, () => item)
/**
 * One table reads as "items[1] 1 × b": its path, the number of rows and the columns.
 */
const found = (value: unknown) =>
  findJsonTables(value).map(({ path, rows, columns }) => `${path} ${rows.length} × ${columns.join()}`)

// The first two cases stand on either side of the limit. Of 12 items, 80 percent is 9.6, rounded
// up to 10, so 10 records pass and 9 don't. In the third case the 10 strings come after the 50
// judged items and are merely dropped.
test.for<[string, unknown, string[]]>([
  ['four of five items are records', [...times(10, { a: 1 }), 'x', 'y'], ['$ 10 × a']],
  ['three of four are not enough', [...times(9, { a: 1 }), 'x', 'y', 'z'], []],
  ['only the first 50 items are judged', [...times(50, { a: 1 }), ...times(10, 'x')], ['$ 50 × a']],
  ['records under their names', { ann: { age: 3, pet: 1 }, bo: { age: 4 } }, ['$ 2 × key,age,pet']],
  ['too few keys in common', { ann: { a: 1, b: 1, c: 1 }, bo: { a: 4 } }, []],
  ['one record under its name', { ann: { age: 3 } }, []],
  [
    'the root first, then the larger',
    [{ few: [{ a: 1 }], 'm.any': [{ a: 1 }, { a: 2 }] }],
    ['$ 1 × few,m.any', '$[0].m.any 2 × a', '$[0].few 1 × a'],
  ],
  ['paths', { items: [0, [{ b: 1 }], { lines: [{ c: 1 }] }] }, ['items[1] 1 × b', 'items[2].lines 1 × c']],
  ['members of every name', JSON.parse('[{"__proto__": 1, "constructor": 2}]'), ['$ 1 × __proto__,constructor']],
])('record tables: %s', ([, value, tables]) => {
  expect(found(value)).toEqual(tables)
})

test('the search ends at eight tables, and below the fifth level', () => {
  // The root list is one table itself, and only its first three items are entered, with one table
  // each: 1 + 3 = 4.
  expect(findJsonTables(times(20, 0).map((_, index) => ({ [index]: [{ a: 1 }] })))).toHaveLength(4)
  // The root is no table here, because its members are lists and not records. The search stops at
  // 8 of the 20.
  expect(
    findJsonTables(Object.fromEntries(times(20, [{ a: 1 }]).map((table, name) => [`t${name}`, table]))),
  ).toHaveLength(8)
  // The list lies six levels down and isn't reached. In the next check it lies five down, the last
  // level that is looked at.
  expect(found({ a: { a: { a: { a: { a: { a: [{ x: 1 }] } } } } } })).toEqual([])
  expect(found({ a: { a: { a: { a: { a: [{ x: 1 }] } } } } })).toEqual(['a.a.a.a.a 1 × x'])
})

const pinning = (tag: object) => ({ properties: { __kind: tag } })

// A schema names a kind only if its tag allows a single value: an enum of one does, an enum of two
// doesn't. A kind inside a list isn't taken for that of the list.
test.for<[unknown, string | undefined]>([
  [{ __kind: 'recipe' }, 'recipe data'],
  [{ __kind: '', schema: pinning({ const: 'recipe' }) }, undefined],
  [pinning({ const: 'recipe' }), 'recipe schema'],
  [{ parameters: pinning({ enum: ['recipe'] }) }, 'recipe schema'],
  [{ schema: pinning({ enum: ['recipe', 'menu'] }) }, undefined],
  [{ json_schema: { schema: pinning({ const: 'recipe' }) } }, 'recipe schema'],
  [[{ __kind: 'recipe' }], undefined],
])('the kind of %j', ([value, kind]) => {
  const { kind: name, form } = detectJsonKind(value) ?? {}
  // Without a kind, name is undefined and passes through the && as it is, which matches the
  // expected undefined.
  expect(name && `${name} ${form}`).toBe(kind)
})

// A type alone is enough when it is "array", but not when it is "string", and properties must be
// more than a number.
test.for<[unknown, boolean]>([
  [{ properties: {} }, true],
  [{ $schema: 'x' }, true],
  [{ type: 'array' }, true],
  [{ type: 'string' }, false],
  [{ json_schema: { schema: {} } }, true],
  [{ schema: { properties: 1 } }, false],
  [[], false],
])('%j looks like a schema: %s', ([value, expected]) => {
  expect(isSchemaLike(value)).toBe(expected)
})

// Where there is no table, the expected text is "none " with a space at its end, as no columns
// follow it.
test.for<[unknown, string, object[]]>([
  [[{ a: 1 }, { b: 2 }], 'array-of-objects a,b', [{ a: 1 }, { b: 2 }]],
  [
    [
      ['name', 'age'],
      ['Ann', 3],
    ],
    'matrix name,age',
    [{ name: 'Ann', age: 3 }],
  ],
  [
    [
      [1, 2],
      [3, 4],
    ],
    'matrix col_1,col_2',
    [
      { col_1: 1, col_2: 2 },
      { col_1: 3, col_2: 4 },
    ],
  ],
  [
    [
      ['a', 'a 2', 'a'],
      [1, 2, 3],
    ],
    'matrix a,a 2,a 3',
    [{ a: 1, 'a 2': 2, 'a 3': 3 }],
  ],
  [{ rows: [{ a: 1 }] }, 'wrapped-array a', [{ a: 1 }]],
  [[[1, 2], [3]], 'none ', []],
  [{ one: [{ a: 1 }], two: [{ a: 1 }] }, 'none ', []],
  [[], 'none ', []],
  [[{ a: 1 }, 'x'], 'none ', []],
])('%j as one table', ([value, columns, rows]) => {
  const table = detectTabular(value)
  expect([`${table.source} ${table.columns.join()}`, table.rows]).toEqual([columns, rows])
})

test('texts are read, and rows written, with all their digits', () => {
  // The id has more digits than a double can hold, so a plain JSON.parse would change its end.
  const read = parseJsonInput('[{"id": 12345678901234567890}, {"id": 1}]')
  expect(read.ok && toNdjson(read.value as unknown[])).toBe('{"id":12345678901234567890}\n{"id":1}')
  expect([parseJsonInput('   '), parseJsonInput('[1')]).toEqual([
    { ok: false, error: 'Empty input' },
    { ok: false, error: 'The text ends too early (line 1, column 3)' },
  ])
  expect(jsonFileStem()).toMatch(/^json-\d{4}-\d\d-\d\dT\d\d-\d\d-\d\d$/)
})

test('cells of a workbook keep what it would round', () => {
  // The fraction may be rounded to the nearest double, whereas the long id and 1e400, which is
  // beyond the range of a double, must come out as text.
  const [id, share, huge] = (
    parseJsonInput('[12345678901234567890, 0.12345678901234567890, 1e400]') as { value: unknown[] }
  ).value
  // 1234567890123456 is a plain number but lies above 1e15, so it becomes text too, while 7 stays
  // a number.
  expect([id, share, huge, 1234567890123456, 7, true, null, undefined, { a: [1] }].map(sheetCell)).toEqual([
    '12345678901234567890',
    0.12345678901234568,
    '1e400',
    '1234567890123456',
    7,
    true,
    null,
    null,
    '{"a":[1]}',
  ])
})
