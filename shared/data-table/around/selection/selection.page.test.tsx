import { OrvekDataTable } from '@quendal/data-table'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { button, click, doublePress, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

interface Row {
  readonly id: string
}
const rowsOf = (count: number): readonly Row[] => Array.from({ length: count }, (_, at) => ({ id: `r${at}` }))
const told = vi.fn<(ids: readonly string[]) => void>()

function Rows(props: Partial<OrvekDataTableProps<Row>>) {
  const [selectedIds, setSelectedIds] = useState<readonly string[]>([])
  const onSelectedIdsChange = (ids: readonly string[]) => {
    setSelectedIds(ids)
    told(ids)
  }
  return (
    <OrvekDataTable
      data={rowsOf(12)}
      columns={[{ accessorKey: 'id', header: 'Id' }]}
      getRowId={({ id }) => id}
      pageSize={5}
      pagination="numbered"
      selection={{ selectedIds, onSelectedIdsChange, isRowSelectable: ({ id }) => id !== 'r11' }}
      {...props}
    />
  )
}

const words = () => document.querySelector('[data-orvek-table-selection-summary] [role=status]')?.textContent

test('Shift ticks all rows since the last one, wherever they stand by then', async () => {
  await render(<Rows />)
  const box = (at: number) => named('checkbox', 'Select this row').nth(at)
  await click(box(1))
  await userEvent.keyboard('{Shift>}')
  await click(box(3))
  await userEvent.keyboard('{/Shift}')
  await expect.poll(words).toBe('3 rows selected')
  expect(told).toHaveBeenLastCalledWith(['r1', 'r2', 'r3'])
})

test('ticked rows that a search has hidden since are told of, since they are copied too', async () => {
  await render(<Rows />)
  const search = async (text: string) => {
    await page.getByRole('searchbox').fill(text)
    await expect.element(page.getByRole('cell', { name: text, exact: true })).toBeVisible()
  }
  await search('r2')
  await click(named('checkbox', 'Select this row').first())
  await search('r3')
  await expect.poll(words).toBe('1 row selected, not shown here')
  await click(named('checkbox', 'Select this row').first())
  await expect.poll(words).toBe('2 rows selected, 1 of them not shown here')
})

test('a whole page leads on to all rows that match', async () => {
  await render(<Rows />)
  await click(named('checkbox', 'Select page'))
  await expect.poll(words).toBe('5 rows selected')
  await click(button('Select all 12 rows'))
  // One of them can't be ticked.
  await expect.poll(words).toBe('11 rows selected')
  expect(told.mock.lastCall?.[0]).toHaveLength(11)
  await expect.element(button('Select all 12 rows')).not.toBeInTheDocument()
  button('Clear selection').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(words).toBeUndefined()
  expect(document.activeElement).not.toBe(document.body)
})

test('"Clear selection" pressed twice presses nothing behind it, and leaves the page where it is', async () => {
  const behind = vi.fn()
  const cell = (_: Row, at: number) => <input type="button" value={at} className="h-12 w-full" onClick={behind} />
  await render(<Rows data={rowsOf(40)} pageSize={30} columns={[{ id: 'action', header: 'Action', cell }]} />)
  await click(named('checkbox', 'Select this row').first())
  await expect.element(button('Clear selection')).toBeInViewport()
  await doublePress(button('Clear selection'))
  await expect.poll(words).toBeUndefined()
  expect([behind.mock.calls.length, window.scrollY]).toEqual([0, 0])
})

const STATE: TableQueryState = {
  page: 1,
  pageSize: 5,
  search: '',
  searchMatchMode: 'contains',
  anyOf: '',
  layeredFilters: [],
  columnFilters: {},
  sort: null,
}

test('of a source, all rows that match are selected without being there, until others match', async () => {
  const query = (totalItems: number) => ({ mode: 'controlled' as const, state: STATE, onStateChange() {}, totalItems })
  const { rerender } = await render(<Rows data={rowsOf(5)} query={query(120)} />)
  await click(named('checkbox', 'Select page'))
  await click(button('Select all 120 rows'))
  await expect.poll(words).toBe('All 120 rows selected')
  await rerender(<Rows data={rowsOf(5)} query={query(121)} />)
  await expect.poll(words).toBe('5 rows selected')
  await expect.element(page.getByRole('button', { name: 'Select all 121 rows' })).toBeVisible()
})
