/*
 * Pins the exact wording, number and order of the refusals that predictedRefusals gives. Most
 * cases run a single field with the key `size` against one value, varying its type, its rules or
 * the field it is compared with. The last tests check the full shape of a refusal and the limits
 * set by record type.
 */
import type { TableField } from '@quendal/data/types'
import { expect, test } from 'vitest'
import { predictedRefusals } from '.'

const ID = 'aaaaaaaa-0000-4000-8000-000000000001'
const field = (more: Partial<TableField>): TableField => ({ id: 'f', key: 'size', label: 'Size', ...more })
/**
 * Spread into a field, this gives it exactly one rule; `more` adds members to that rule, not to
 * the field.
 */
const ruled = (kind: string, value: unknown, more: object = {}) => ({ rules: [{ kind, value, ...more }] })

// Each row gives changes to the field, its value, and the expected messages without the leading
// "Size ". Rules skip values of the other kind: with min 0, the list [-1, 0, '-1'] is refused
// once, for the number -1. Patterns match anywhere unless anchored, so '-a1-' passes '[a-z]\\d'.
// The phone pattern counts two repeats and ten choices for its 8 characters, 9 ** 2 * 2 ** 10 =
// 82,944 steps, which is under the limit, so it is really tried.
test.each<[Partial<TableField>, unknown, string[]]>([
  [{ required: true, multi: true }, [], ['is required']],
  [{ type: 'text', multi: true }, null, []],
  [{ type: 'formula' }, 1, ['is worked out by the system, so it cannot be typed in']],
  [{ type: 'text', multi: true }, 1, ['holds many values, so it takes a list']],
  [{ type: 'text' }, [], ['holds one value, and it was given a list']],
  [{ type: 'text', ...ruled('max', '5') }, 6, ['takes words, and it was given a number', 'cannot be more than 5']],
  [{ type: 'list' }, true, ['takes one of its choices, and it was given a yes or no']],
  [{ type: 'range' }, '5', ['takes a number, and it was given a text']],
  [
    { type: 'range', config: { kind: 'date' }, multi: true },
    ['2025-01-31', 'soon'],
    ['takes a date, and soon is not one'],
  ],
  [
    { type: 'relation', multi: true, relation_max: 2 },
    [ID, 'x', 1],
    [
      'points at something that is not there',
      'points at a record, and it was given a number',
      'points at 3 things, and it can point at 2 at most',
    ],
  ],
  [{ multi: true, ...ruled('min', 0) }, [-1, 0, '-1'], ['has to be at least 0']],
  [ruled('min', null), -1, []],
  [
    { multi: true, ...ruled('length', 5, { min: 2 }) },
    ['123456', '1', '', '12345', 123456],
    ['is longer than 5 characters', 'has to be at least 2 characters long'],
  ],
  [ruled('length', ''), 'any', []],
  [{ multi: true, ...ruled('pattern', '[a-z]\\d') }, ['-a1-', 'A1'], ['is not written the way this field expects']],
  [ruled('pattern', '('), 'x', []],
  [
    ruled('pattern', '^[^@\\s]+@[^@\\s]+\\.[a-z]{2,}$'),
    'ada at north.example',
    ['is not written the way this field expects'],
  ],
  [ruled('pattern', '^\\+?(\\d{2,4}[ /-]?)+$'), '+41 44 x', ['is not written the way this field expects']],
  // They would take hours, so the store tells.
  [ruled('pattern', '^.*.*.*.*.*.*.*x$'), 'a'.repeat(1000), []],
  [ruled('pattern', '^(a+)+$'), `${'a'.repeat(60)}!`, []],
  [ruled('pattern', `^${'a?'.repeat(40)}${'a'.repeat(40)}$`), 'a'.repeat(39), []],
])('%j given %j', (more, size, problems) => {
  const messages = predictedRefusals([field(more)], { size }).map(({ message }) => message)
  expect(messages).toEqual(problems.map((problem) => `Size ${problem}`))
})

// The last column is the end of the expected message, or undefined for no refusal. A null beside
// equals_field is let through, and so is a key that is absent. Order counts in lists: [1, 2] and
// [2, 1] are not the same.
test.each([
  ['equals_field', 1, { other: 2 }, 'the same'],
  ['equals_field', 1, { other: null }, undefined],
  ['differs_from_field', 1, { other: 1 }, 'different'],
  ['differs_from_field', 1, {}, undefined],
  // Lists are compared once, whole with whole.
  ['equals_field', [1, 2], { other: [1, 2] }, undefined],
  ['equals_field', [1, 2], { other: [2, 1] }, 'the same'],
  ['differs_from_field', [1, 2], { other: [1, 2] }, 'different'],
])('%s of %j beside %j', (kind, size, others, must) => {
  const refusals = predictedRefusals([field({ multi: Array.isArray(size), ...ruled(kind, 'other') })], {
    size,
    ...others,
  })
  expect(refusals.map(({ message }) => message)).toEqual(must ? [`Size and other have to be ${must}`] : [])
})

// The blank label makes the message fall back to the key, and the example loses its outer spaces
// in both the hint and the detail.
test('a refusal is shaped as the store’s own', () => {
  expect(
    predictedRefusals([field({ label: ' ', ...ruled('pattern', '^\\d+$', { example: ' 42 ' }) })], { size: 'x' }),
  ).toEqual([
    {
      sqlstate: '23514',
      predicted_by: 'custom.validate_values',
      field_key: 'size',
      message: 'size is not written the way this field expects',
      hint: 'Enter it like 42.',
      detail: { field_key: 'size', rule: 'pattern', example: '42' },
    },
  ])
})

test('fields and rules for a record type apply to that type alone', () => {
  // Every plain object inherits a member called `constructor`. The required field is found empty
  // only because values are read as own properties.
  const fields = [
    field({ key: 'constructor', required: true, applies_to_types: ['car'] }),
    field(ruled('max', 1, { applies_to_types: ['car'] })),
  ]
  // For a car both restrictions apply: the required field is empty, and 2 is more than the rule's
  // 1. Without a record type, neither the restricted field nor the restricted rule takes part.
  const refusalsFor = (recordType?: string) => predictedRefusals(fields, { size: 2 }, recordType).length
  expect({ untyped: refusalsFor(), boat: refusalsFor('boat'), car: refusalsFor('car') }).toEqual({
    untyped: 0,
    boat: 0,
    car: 2,
  })
})
