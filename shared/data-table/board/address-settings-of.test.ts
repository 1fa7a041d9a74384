/*
 * Checks, case by case, whether a table keeps its view in the page's address, under which id, and
 * whether the open row goes along. Each result is folded into a few words, so one string covers
 * the whole choice.
 */
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { expect, test } from 'vitest'
import { addressChoiceOf } from './address-settings-of'

const TABLE: OrvekDataTableProps<object> = { columns: [], getRowId: () => '', tableId: 'my orders' }
const OWN = { id: 'own' }

test.for<[Partial<OrvekDataTableProps<object>>, boolean, string | undefined]>([
  [{}, false, 'automatic my-orders row window'],
  [{}, true, undefined],
  [{ tableId: undefined }, false, undefined],
  [{ query: { mode: 'local' } }, false, 'automatic my-orders row window'],
  [{ query: { mode: 'controlled-append', pagination: { rows: [], hasNextPage: false } } }, false, undefined],
  [{ urlState: false }, false, undefined],
  [{ urlState: OWN }, true, 'own'],
  // That the host has a say counts, not that a row is open.
  [{ selectedId: undefined }, false, 'automatic my-orders window'],
  [{ windowRowId: null }, false, 'automatic my-orders row'],
])('a table with %j, in another: %s', ([change, isNested, expected]) => {
  // A key spread in with undefined is still in props, and that is what takes 'row' or 'window' out
  // of the result.
  const props = { ...TABLE, ...change }
  const choice = addressChoiceOf(props, props, isNested)
  const { id, selectedRow, windowRow } = choice?.settings ?? {}
  const words = [choice?.isAutomatic && 'automatic', id, selectedRow && 'row', windowRow && 'window']
  expect(choice && words.filter(Boolean).join(' ')).toBe(expected)
})
