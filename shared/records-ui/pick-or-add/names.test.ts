/*
 * Checks the order in which recordTitleOf and fieldLabelOf fall back from one source of a name to
 * the next, down to the default or a humanized key.
 */
import { expect, test } from 'vitest'
import { fieldLabelOf, recordTitleOf } from './names'

const ID = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'

test.for([
  [{ title: 42 }, undefined, '42'],
  [{ code: ' A-1 ', title: 'Order' }, 'code', 'A-1'],
  [{ code: ID, subject: 'Sails' }, 'code', 'Sails'],
  [{ name: ID, company_name: 'Acme' }, undefined, 'Untitled'],
  [{ name: ' ', City_Name: 'Porto' }, undefined, 'Porto'],
  [{ customer: ID, name: 'Order 7' }, 'customer', 'Ada'],
  [{}, 'constructor', 'Untitled'],
] as const)('a record that holds %j, named by %s, is called %s', ([values, titleField, name]) => {
  // Only the customer id resolves, padded to show that the result is trimmed. Elsewhere the answer
  // is itself an id, which counts as no name, so `code` falls through to `subject`.
  const pointed = (key: string, id: string) => (key === 'customer' && id === ID ? ' Ada ' : ID)
  expect(recordTitleOf(values, titleField, undefined, pointed)).toBe(name)
})

test.for([
  [{ key: 'due_date', label: 'due_date' }, 'Due Date'],
  [{ key: 'due', label: 'due' }, 'due'],
  [{ key: 'due_date', label: ' When_due ' }, 'When_due'],
  [{ key: 'due_date', label: '', name: 'Due' }, 'Due'],
  [{ key: 'api_url', label: null, name: ' ' }, 'API URL'],
] as const)('the field %j is labelled %s', ([field, label]) => expect(fieldLabelOf(field)).toBe(label))
