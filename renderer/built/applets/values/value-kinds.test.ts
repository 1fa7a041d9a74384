/*
 * Runs each value through the two steps a reader uses: find its own kind, preferring the one asked
 * for, then convert. A row holds the value, the kind asked for and the expected result.
 */
import { expect, test } from 'vitest'
import { convertPageValue, kindOfPageValue, type PageValueKind } from './value-kinds'

const ID = 'aaaaaaaa-0000-4000-8000-000000000001'
const record = { token: 'record', id: ID, label: 'Ada' }
const file = { file_id: 'f1', label: 'Plan' }
const shape = { __kind: 'relation', token: 'record', _record_id: ID }

// `2024-13-41` fits the date pattern but does not parse, so it counts as text, and text converts
// to nothing else.
test.for<[unknown, PageValueKind, unknown]>([
  ['Hello', 'text', 'Hello'],
  ['Hello', 'number', undefined],
  ['2024-05-01', 'date', '2024-05-01'],
  ['2024-05-01', 'text', '2024-05-01'],
  ['2024-13-41', 'date', undefined],
  [3, 'number', 3],
  [3, 'text', undefined],
  [record, 'text', 'Ada'],
  [record, 'file', undefined],
  [record, 'shape', shape],
  [file, 'record', { token: 'file', id: 'f1', label: 'Plan' }],
  [{ file_id: 'f1' }, 'record', { token: 'file', id: 'f1', label: 'File' }],
  [{ token: 'file', id: 'f1' }, 'file', { file_id: 'f1', label: 'File' }],
  [file, 'shape', undefined],
  [shape, 'shape', shape],
  [{ token: 'constructor' }, 'record', undefined],
  [null, 'text', undefined],
])('%j as %s', ([value, kind, read]) => {
  // A value of no kind stops here as undefined, without a conversion.
  const own = kindOfPageValue(value, kind)
  expect(own && convertPageValue(value, own, kind)).toEqual(read)
})
