/*
 * Checks that a row's title and further texts are drawn from the same columns without repeats, and
 * that blanks, ids and objects say nothing.
 */
import { expect, test } from 'vitest'
import { rowSpeech, rowSubtitle, rowTitle } from './row-words'

const COLUMNS = ['ref', 'client_name', 'total', 'owner', 'notes'].map((accessorKey) => ({
  accessorKey,
  format: accessorKey === 'total' ? { id: 'number' } : undefined,
}))
const ID = '9b2f6c1e-3d4a-4b5c-8d7e-0f1a2b3c4d5e'

// In the second row the blank name gives way to "A-1", and the equal note is dropped as a
// duplicate. Zero still counts as words.
test.for([
  [{ ref: 'A-1', client_name: 'Ann', total: 1200, notes: 'x' }, 'Ann', 'A-1 · 1,200'],
  [{ ref: 'A-1', client_name: ' ', owner: ID, notes: 'A-1' }, 'A-1', ''],
  [{ ref: ID, total: 0, owner: { id: 1 } }, '0', ''],
  [{}, '', ''],
] as const)('%j is called "%s", with "%s"', ([row, title, subtitle]) => {
  expect([rowTitle(row, COLUMNS), rowSubtitle(row, COLUMNS)]).toEqual([title, subtitle])
})

test('a row is said by what people call it and what its first columns hold', () => {
  const row = { ref: 'A-1', client_name: 'Ann', total: 1200, notes: 'Call first' }
  expect(rowSpeech(row, COLUMNS)).toBe('Ann, A-1, 1,200, Call first')
})
