/*
 * Checks which display format a field's own settings give, and which one a formula takes from the
 * fields it names in braces.
 */
import { expect, test } from 'vitest'
import { fieldDisplayFormat, formulaDisplayFormat } from './display-format'

const money = (currency: string) => ({ id: 'currency', options: { currency } })

test.each([
  [{ display_format: { id: 'rating' }, parity_type: 'currency' }, { id: 'rating' }],
  [{ display_format: { id: 'sparkles' }, parity_type: 'currency', unit: ' € ' }, money('EUR')],
  [{ parity_type: 'currency', unit: 'chf' }, money('CHF')],
  [{ parity_type: 'currency', unit: ' ' }, money('USD')],
  [{ parity_type: 'percent' }, { id: 'percent' }],
  [
    { parity_type: 'integer', unit: 'kg' },
    { id: 'number', options: { suffix: ' kg' } },
  ],
  [{ parity_type: 'number' }, undefined],
])('the field %j is shown as %j', (field, format) => expect(fieldDisplayFormat(field)).toEqual(format))

const fields = [
  { key: 'price', label: 'Unit price', parity_type: 'currency', unit: '£' },
  { key: 'cost', display_format: money('EUR') },
  { key: 'count', parity_type: 'number' },
]

// In `{count} * {cost} + {price}`, `count` has no money format, so `cost` is the first money found
// and gives EUR. In `{price} + {count} / {cost}`, GBP is already found when the slash before
// `cost` drops it. Within `LEN(...)`, `price` touches brackets rather than operators, so it
// doesn't count.
test.each([
  ['{price}', { unit: '%' }, { id: 'percent' }],
  ['{price}', { label: 'Margin percent' }, { id: 'percent' }],
  ['{price}', { unit: 'SEK' }, money('SEK')],
  [' {Unit price} ', {}, money('GBP')],
  ['{count} * {cost} + {price}', {}, money('EUR')],
  ['{price} / {count}', {}, money('GBP')],
  ['{price} + {count} / {cost}', {}, undefined],
  ['LEN({price})', {}, undefined],
])('the formula %s of %j is shown as %j', (formula, metric, format) => {
  expect(formulaDisplayFormat(formula, metric, fields)).toEqual(format)
})
