import { expect, test } from 'vitest'
import { weekRows } from './weeks'

test('the last count of a table is that of this week, however few weeks it has', () => {
  const tables = [
    { id: 'old', weeks: [1, 2, 3, 4, 5, 6, 7, 8] },
    { id: 'new', weeks: [4, 5] },
    { id: 'none', weeks: [] },
  ]
  const counts = (id: string) => weekRows(tables).map((row) => row[id])
  expect(['week', 'old', 'new', 'none'].map(counts)).toEqual([
    ['7w', '6w', '5w', '4w', '3w', '2w', 'Last', 'This'],
    [1, 2, 3, 4, 5, 6, 7, 8],
    [0, 0, 0, 0, 0, 0, 4, 5],
    [0, 0, 0, 0, 0, 0, 0, 0],
  ])
})
