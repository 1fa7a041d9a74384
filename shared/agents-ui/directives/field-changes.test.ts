import { expect, test } from 'vitest'
import { changesNothing, fieldChanges, fieldDisplay } from './field-changes'

const NONE = ['None', 'None', true]

test.for<[unknown, readonly unknown[]]>([
  [null, NONE],
  [undefined, NONE],
  ['  ', NONE],
  [[], NONE],
  [{}, NONE],
  [0, ['0', '0', false]],
  [false, ['false', 'false', false]],
  [' two\n  lines ', ['two lines', 'two\n  lines', false]],
  ['open', ['Not started', 'Not started', false]],
  ['x'.repeat(280), ['x'.repeat(280), 'x'.repeat(280), false]],
  ['x'.repeat(300), [`${'x'.repeat(279)}…`, 'x'.repeat(300), false]],
  [[1], ['1 entry', '[\n  1\n]', false]],
  [{ a: 1, b: 2 }, ['2 fields', '{\n  "a": 1,\n  "b": 2\n}', false]],
])('%j is shown as %j', ([value, [shown, full, clears]]) => {
  const wordOf = (text: string) => (text === 'open' ? 'Not started' : null)
  expect(fieldDisplay(value, wordOf)).toEqual({ value: shown, full, clears })
})

test('an item sets its own fields, beside what the record holds now', () => {
  const item = JSON.parse('{"__kind":"task","id":7,"name":"open","due_date":null,"__proto__":"x"}')
  const changes = fieldChanges(item, {
    before: { name: 'open', due_date: '2026-03-01' },
    titleColumn: 'name',
    valueLabel: (field, value) => `${field} ${value}`,
  })
  expect(changes.map(({ key, label, value, before, same }) => [key, label, value, before?.value, same])).toEqual([
    ['name', 'Title', 'open', 'open', true],
    ['due_date', 'Due Date', 'None', 'due_date 2026-03-01', false],
    ['__proto__', 'Proto', '__proto__ x', undefined, undefined],
  ])
  expect([changesNothing(changes), changesNothing(changes.slice(0, 1)), changesNothing([])]).toEqual([
    false,
    true,
    true,
  ])
})

test('an object whose members the store hands back in another order has not changed', () => {
  const item = { address: { city: 'Bergen', street: 'Torget 1' } }
  const changes = fieldChanges(item, { before: { address: { street: 'Torget 1', city: 'Bergen' } } })
  expect(changes).toMatchObject([{ same: true }])
})
