/*
 * Drives the whole table in a real browser, by the names and roles a person would find: its search
 * and sort in the page's address, ticks, empty states, the open record, and columns changed by
 * keys and mouse. Trees renders one small table whose settings a test can override, and small
 * helpers read the outcome from the document or the address. The table settles after the press
 * that changed it, so such outcomes are polled for. The address is shared by all the tests and set
 * back before each.
 */
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { NotThePagesRecordId } from '@quendal/design-system/pages-record-id'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OrvekDataTable } from './data-table'

const START = location.pathname
// START is a path alone, so this drops the parameters that a former test left, which the next
// table would otherwise read as its own.
beforeEach(() => history.pushState(null, '', START))

interface Tree {
  readonly id: string
  readonly name: string
  readonly height: number
}
const TREES: readonly Tree[] = ['Oak', 'Elm', 'Ash', 'Yew'].map((name, at) => ({ id: `t${at}`, name, height: at * 10 }))
const COLUMNS: readonly TableColumn<Tree>[] = [
  { accessorKey: 'name', header: 'Name' },
  { accessorKey: 'height', header: 'Height', align: 'right' },
]
const treeId = ({ id }: Tree) => id

/**
 * The props come last, so a test can replace any of these settings, the rows included.
 */
const Trees = (props: Partial<OrvekDataTableProps<Tree>>) => (
  <OrvekDataTable data={TREES} columns={COLUMNS} getRowId={treeId} tableId="trees" rowClick="detail" {...props} />
)

/**
 * Reads the first column's cell of each row in drawn order, so it gives names only while Name
 * stands first.
 */
const names = () =>
  [...document.querySelectorAll('tr[data-row-id]')].map(
    (row) => row.querySelector('[data-orvek-table-column-id]')?.textContent,
  )
const search = page.getByRole('searchbox')
const param = (name: string) => new URLSearchParams(location.search).get(`table.trees.${name}`)

test('what a person asks of a table lives in the address, and leaves with the table', async () => {
  const { rerender } = await render(<Trees />)
  await search.fill('a')
  await expect.poll(names).toEqual(['Oak', 'Ash'])
  expect(param('q')).toBe('a')
  await click(named('button', 'Height').first())
  await expect.poll(() => param('sort')).toBe('height.asc')

  // pushState sends no popstate, so the event is sent by hand. The sort and the filter make no
  // sense, and the search beside them must still apply.
  history.pushState(null, '', `${START}?table.trees.q=yew&table.trees.sort=nonsense&table.trees.f={`)
  dispatchEvent(new PopStateEvent('popstate'))
  await expect.poll(names).toEqual(['Yew'])
  // Something else in the table's place unmounts it, and its parameters have to go from the
  // address.
  await rerender(<p>Elsewhere</p>)
  await expect.poll(() => location.search).toBe('')
})

test('the result of a search is said', async () => {
  await render(<Trees />)
  await search.fill('a')
  const found = page.getByText('2 rows found')
  await expect.element(found).toBeVisible()
  await expect.element(found).toHaveRole('status')
  await search.fill('as')
  await expect.element(page.getByText('1 row found')).toBeVisible()
  await click(button('Clear search'))
  await expect.element(page.getByText(/found/)).not.toBeInTheDocument()
})

test('the host’s first search goes into the address, unless that says something else', async () => {
  // Both apply together: the filter alone would leave Oak and Ash, the search 'as' leaves only
  // Ash.
  const filters = { name: { kind: 'text', value: 'a' } } as const
  const first = await render(<Trees initialSearch="as" initialColumnFilters={filters} />)
  await expect.poll(names).toEqual(['Ash'])
  await expect.poll(() => param('q')).toBe('as')
  await first.unmount()
  await expect.poll(() => location.search).toBe('')

  history.pushState(null, '', `${START}?table.trees.q=elm`)
  await render(<Trees initialSearch="as" />)
  await expect.poll(names).toEqual(['Elm'])
})

test('a table whose host answers its questions can’t keep them in the address too', async () => {
  // Keeps the errors of the expected failure out of the test's output.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const query = { mode: 'controlled-append', pagination: { rows: TREES, hasNextPage: false } } as const
  await expect(render(<Trees query={query} urlState={{ id: 'own' }} />)).rejects.toThrow(
    'OrvekDataTable "own" cannot combine urlState with controlled query mode. Use useTableUrlState({ tableId: "own" }) in the remote query owner.',
  )
  logged.mockRestore()
})

test('groups whose rows are still read say so themselves, and no line pushes them down', async () => {
  // Grouped by name, each tree is a group of its own, so each group counts one row. While the next
  // page is read, that count is said as 'so far'.
  const reading = (isFetchingNextPage: boolean) => ({
    grouping: { columnId: 'name' },
    query: {
      mode: 'controlled-append',
      pagination: { rows: TREES, hasNextPage: isFetchingNextPage, isFetchingNextPage, totalItems: 4 },
    } as const,
  })
  const { rerender } = await render(<Trees {...reading(true)} coverage={{ total: 9 }} />)
  await expect.element(page.getByText('1 row so far').first()).toBeVisible()
  expect(document.querySelector('[data-orvek-table-coverage]')).toBeNull()
  await rerender(<Trees {...reading(false)} />)
  // Without exact, '1 row so far' would match as well.
  await expect.element(page.getByText('1 row', { exact: true }).first()).toBeVisible()
})

function Ticked(props: Partial<OrvekDataTableProps<Tree>>) {
  // The host's rows: null stands for none at hand, and each press switches between that and the
  // same four.
  const [rows, setRows] = useState<readonly Tree[] | null>(TREES)
  return (
    <>
      <button type="button" onClick={() => setRows(rows ? null : TREES)}>
        Read anew
      </button>
      <Trees data={rows} {...props} />
    </>
  )
}
const boxes = () => document.querySelectorAll('tr[data-row-id] [role=checkbox]').length
const ticked = () => document.querySelectorAll('tr[data-row-id] [role=checkbox][aria-checked=true]').length

test('a table ticks rows by itself, until its rows go', async () => {
  const { rerender } = await render(<Ticked />)
  await click(page.getByRole('checkbox', { name: 'Select this row' }).first())
  await expect.poll(ticked).toBe(1)
  // The first press takes the rows away, the second brings the same ones back. Their ids are
  // unchanged, so a tick that outlived the gap would show again.
  await click(button('Read anew'))
  await click(button('Read anew'))
  // Waits for the rows, as with none drawn the count of ticks would be 0 anyway.
  await expect.poll(boxes).toBe(4)
  expect(ticked()).toBe(0)
  await rerender(<Ticked copy={false} />)
  await expect.poll(boxes).toBe(0)
})

test('an empty table shows its own face only once the read has ended', async () => {
  const emptyState = { title: 'No trees yet', row: true }
  const { rerender } = await render(<Trees data={[]} emptyState={emptyState} read={{ status: 'loading' }} />)
  await expect.element(search).toBeVisible()
  // Only the status differs from the first render; the data was empty both times.
  await rerender(<Trees data={[]} emptyState={emptyState} read={{ status: 'ready' }} />)
  await expect.element(page.getByText('No trees yet')).toBeVisible()
  await expect.element(search).not.toBeInTheDocument()
})

const active = () => document.querySelector('tr[data-state=selected]')?.getAttribute('data-row-id')

test('the record in the address opens in the table that holds it', async () => {
  const address = `${START}?record=t2`
  history.pushState(null, '', address)
  const outside = await render(
    <NotThePagesRecordId>
      <Trees />
    </NotThePagesRecordId>,
  )
  // With no rows drawn there could be no active one, so the rows have to be there before this is
  // asked.
  await expect.poll(names).toHaveLength(4)
  expect(active()).toBeUndefined()
  await outside.unmount()
  await render(<Trees />)
  await expect.poll(active).toBe('t2')
})

test('columns are hidden, moved and made wider by keys', async () => {
  await render(<Trees />)
  await click(button('Columns'))
  await click(button('Move Name later'))
  await click(named('checkbox', 'Hide Height'))
  await click(button('Apply'))
  const heads = () =>
    [...document.querySelectorAll('th[data-orvek-table-column-id]')].map((head) =>
      head.getAttribute('data-orvek-table-column-id'),
    )
  await expect.poll(heads).toEqual(['name'])

  const edge = named('separator', 'Resize Name')
  edge.element().focus()
  await expect.element(edge).toHaveFocus()
  const before = Number(edge.element().getAttribute('aria-valuenow'))
  // The two steps differ in size: the one with Shift, less the plain one back, comes to 24.
  await userEvent.keyboard('{Shift>}{ArrowRight}{/Shift}{ArrowLeft}')
  await expect.element(edge).toHaveAttribute('aria-valuenow', String(before + 24))
  await pressTo('{Home}', edge)
  await expect.element(edge).toHaveAttribute('aria-valuenow', '40')
})

test('columns are moved and made wider by the mouse', async () => {
  const columns = [...COLUMNS, { accessorKey: 'id', header: 'Code' }]
  await render(<Trees columns={columns} columnWidths="declared" />)
  const head = (id: string) => document.querySelector(`th[data-orvek-table-column-id=${id}]`) as HTMLElement
  await expect.poll(names).toHaveLength(4)
  const width = head('name').offsetWidth
  await userEvent.dragAndDrop(named('separator', 'Resize Name'), head('id'))
  await expect.poll(() => head('name').offsetWidth).toBeGreaterThan(width + 50)

  // First letters are enough: Name, Height and Code begin with different ones.
  const order = () =>
    [...document.querySelectorAll('th[data-orvek-table-column-id]')].map((cell) => cell.textContent?.[0])
  // On a busy machine the driver can let go before the page has seen the drag begin. A hand would try again.
  const dragName = () => userEvent.dragAndDrop(button('Name').first(), head('id')).then(order)
  await expect.poll(dragName, { interval: 1000 }).toEqual(['H', 'C', 'N'])
})

test('two rows with one id are both there, and the console names the id once', async () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Fir takes Oak's id, so t0 is there twice.
  const twins = [...TREES, { id: 't0', name: 'Fir', height: 1 }]
  const { rerender } = await render(<Trees data={twins} />)
  // A new array with the same rows gives the table cause to go through them again, and the warning
  // must not come twice.
  await rerender(<Trees data={[...twins]} />)
  await expect.poll(names).toEqual(['Oak', 'Elm', 'Ash', 'Yew', 'Fir'])
  // Other warnings don't count here, only those that name the id.
  const told = warned.mock.calls.filter(([text]) => String(text).includes('"t0"'))
  expect(told).toHaveLength(1)
  warned.mockRestore()
})
