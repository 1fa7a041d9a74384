import { expect, test } from 'vitest'
import { keepSelectedRows } from './kept-rows'

const row = (id: string, from: string) => ({ id, from })
const idOf = ({ id }: { id: string }) => id

test('selected rows stay as they were last seen, until the scope changes', () => {
  const first = keepSelectedRows(
    undefined,
    'all',
    [row('a', '1'), row('a', 'twin'), row('b', '1')],
    new Set('ax'),
    idOf,
  )
  const second = keepSelectedRows(first, 'all', [row('b', '2')], new Set('ab'), idOf)
  expect(Object.fromEntries(second.rows)).toEqual({ a: row('a', '1'), b: row('b', '2') })
  const third = keepSelectedRows(second, 'all', [row('a', '3')], new Set('a'), idOf)
  expect([...third.rows.values()]).toEqual([row('a', '3')])
  expect(keepSelectedRows(third, 'archived', [], new Set('a'), idOf).rows.size).toBe(0)
})
