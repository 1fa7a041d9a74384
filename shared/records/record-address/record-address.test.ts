/*
 * Checks which stored values name a record, and what a built address contains.
 */
import { expect, test } from 'vitest'
import { recordIdOfAddress, relationAddress } from '.'

// `record_id` counts for `platform_record` alone, and an empty id counts as none.
test.for<[unknown, string | undefined]>([
  [relationAddress('r', 't'), 'r'],
  [{ __kind: 'platform_record', record_id: 'r' }, 'r'],
  [{ __kind: 'relation', record_id: 'r' }, undefined],
  [{ __kind: 'table:orders', _record_id: '' }, undefined],
  [{ __kind: 'table:orders', _record_id: 'r' }, 'r'],
  [{ __kind: 'task', _record_id: 'r' }, undefined],
  [['r'], undefined],
])('%j names %s', ([value, id]) => expect(recordIdOfAddress(value)).toBe(id))

test('an address has a label only when it is given one', () => {
  // Comparing keys would also expose a label present but undefined.
  expect(Object.keys(relationAddress('r', 't'))).toEqual(['__kind', 'token', '_record_id', 'table_id'])
})
