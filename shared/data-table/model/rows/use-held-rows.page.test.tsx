import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { expect, test } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { useHeldRows } from './use-held-rows'

const entriesOf = (ids: string) =>
  [...ids].map((id, index): RowEntry<string> => ({ kind: 'row', key: id, id, row: id, index, level: 0 }))
const rowNow = (id: string) => id.toUpperCase()

test('the table is drawn anew for a held row only once it would have moved', async () => {
  let draws = 0
  const { result, rerender, act } = await renderHook(
    (entries = entriesOf('abc')) => {
      draws++
      return useHeldRows(entries, rowNow)
    },
    { initialProps: entriesOf('abc') },
  )
  const shown = () => result.current.entries.map(({ key }) => key).join('')
  const drawsOf = async (step: () => void) => {
    const before = draws
    await act(step)
    return draws - before
  }
  let letGo = () => {}
  const hold = () => {
    letGo = result.current.hold('b')
  }
  expect([await drawsOf(hold), await drawsOf(() => letGo())]).toEqual([0, 0])

  await act(hold)
  await rerender(entriesOf('acb'))
  expect(shown()).toBe('abc')
  expect(await drawsOf(() => letGo())).toBeGreaterThan(0)
  expect(shown()).toBe('acb')

  await act(hold)
  await rerender(entriesOf('ac'))
  expect(result.current.entries.flatMap((entry) => (entry.kind === 'row' ? entry.row : []))).toEqual(['a', 'c', 'B'])
})
