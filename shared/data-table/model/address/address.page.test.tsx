/*
 * Checks in a browser that a table's state survives typing, Back, changes in one turn and tables
 * that come and go, both in the address and in memory. A search box stands in for a whole table,
 * and each drawing leaves the hook's result in a shared variable, through which the tests change
 * what the box can't. The address and the history are shared too, so each test starts by pushing
 * the first address again.
 */
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { StrictMode, useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { useAutomaticAddressId, useExplicitAddressId } from './use-address-id'
import { type TableUrlState, type TableUrlStateOptions, useTableUrlState } from './use-table-url-state'

const START = location.pathname + location.search

beforeEach(() => {
  history.pushState(null, '', START)
})
afterEach(() => {
  vi.restoreAllMocks()
})

let table: TableUrlState

function Search(options: Partial<TableUrlStateOptions>) {
  table = useTableUrlState({ tableId: 'orders', ...options })
  const { state, queryState, onStateChange } = table
  return (
    <>
      <input
        aria-label="Search"
        value={state.search}
        onChange={(event) => onStateChange({ ...state, search: event.target.value })}
      />
      <output>{`${queryState.search}, page ${queryState.page}`}</output>
    </>
  )
}

/**
 * Builds on the state last drawn, so two calls in one turn both start from the same one.
 */
const change = (parts: Partial<TableQueryState>) => table.onStateChange({ ...table.state, ...parts })
/**
 * Turns ?table.orders.q=x&table.orders.ps=50 into "q=x ps=50". Plus signs become spaces before
 * decoding, so an encoded plus stays a plus. Keys under orders-2 don't match.
 */
const ownParams = () =>
  decodeURIComponent(location.search.replaceAll('+', ' '))
    .match(/(?<=table\.orders\.)[^&]+/g)
    ?.join(' ') ?? ''

test('a burst of typing is one history entry, Back takes it back, and what is typed then is another', async () => {
  await render(<Search />)
  change({ page: 3 })
  // Set after the page change, so that the entry for page 3 isn't counted.
  const pushes = vi.spyOn(history, 'pushState')
  await userEvent.type(page.getByLabelText('Search'), 'abc')
  expect([pushes.mock.calls.length, ownParams()]).toEqual([1, 'q=abc'])
  await expect.element(page.getByText('abc, page 1')).toBeVisible()
  history.back()
  await expect.element(page.getByLabelText('Search')).toHaveValue('')
  expect(ownParams()).toBe('p=3')
  await userEvent.type(page.getByLabelText('Search'), 'd')
  // Back has ended the burst, so "d" gets an entry of its own even within 750 ms of "c".
  expect([pushes.mock.calls.length, ownParams()]).toEqual([2, 'q=d'])
  // What the table does by itself takes no step back.
  table.onStateChange({ ...table.state, pageSize: 50 }, { history: 'replace' })
  expect([pushes.mock.calls.length, ownParams()]).toEqual([2, 'q=d ps=50'])
})

test('two changes in one turn both stay, in the address and in memory', async () => {
  const filter = { kind: 'boolean', value: true } as const
  const twice = () => {
    // The second change doesn't know of "paid". It stays because only what differs from the drawn
    // state is applied to the newest parameters.
    change({ columnFilters: { paid: filter } })
    change({ search: 'a', columnFilters: { late: filter } })
  }
  await render(<Search />)
  twice()
  await expect.poll(() => Object.keys(table.state.columnFilters)).toEqual(['paid', 'late'])
  expect(table.state.search).toBe('a')

  const onSearchChange = vi.fn()
  // Clears what the first table wrote, so the empty text expected below shows that the held one
  // leaves the address alone.
  history.replaceState(null, '', START)
  await render(<Search held initialSearch="b" onSearchChange={onSearchChange} />)
  expect(table.state.search).toBe('b')
  twice()
  await expect.poll(() => Object.keys(table.state.columnFilters)).toEqual(['paid', 'late'])
  // The first of the two changes leaves the search at "b", so the callback runs once, with "a".
  expect([table.state.search, onSearchChange.mock.calls, ownParams()]).toEqual(['a', [['a']], ''])
  table.reset()
  await expect.poll(() => table.queryState.search).toBe('')
})

function Named({ tableId }: { tableId: string }) {
  const id = useAutomaticAddressId(tableId)
  // The id can change once the layout finds it taken. The key then mounts a new search box, which
  // carries nothing over from the old id.
  return <Search key={id} tableId={id} />
}

test('tables of one name keep apart, and one that comes back at once finds its state', async () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  let show: (tables: readonly string[]) => void = () => {}
  function Tables() {
    const [tables, setTables] = useState<readonly string[]>(['a', 'b'])
    show = setTables
    return tables.map((key) => <Named key={key} tableId="orders" />)
  }
  await render(
    <StrictMode>
      <Tables />
    </StrictMode>,
  )
  // Locators look their element up at each use, so the first one also finds the field of a table
  // that comes later.
  const [first, second] = [page.getByLabelText('Search').nth(0), page.getByLabelText('Search').nth(1)]
  await userEvent.type(first, 'x')
  await userEvent.type(second, 'y')
  expect(new URLSearchParams(location.search).get('table.orders-2.q')).toBe('y')
  expect(warned.mock.calls[0]?.[0]).toContain('share tableId "orders"; this one keeps its view under "orders-2"')

  show(['a'])
  await expect.poll(() => location.search).not.toContain('orders-2')
  expect(ownParams()).toBe('q=x')
  // Another table of the same name takes its place.
  show(['c'])
  // The old table lets go of "orders" and the new one takes it in the same commit, before the
  // delayed clearing runs, so "x" stays.
  await expect.element(first).toHaveValue('x')
  show([])
  await expect.poll(ownParams).toBe('')
})

test('who follows a link of a table takes along what it carries', async () => {
  const { unmount } = await render(<Named tableId="orders" />)
  // The page has its new address before it draws what belongs there.
  history.pushState(null, '', '/clients?table.orders.q=x')
  await unmount()
  // A table clears its keys one turn after it has gone.
  await new Promise((resolve) => setTimeout(resolve))
  // The table noted its path when it was laid out. The page is now at /clients, so the clearing
  // leaves the link's parameter there.
  expect(ownParams()).toBe('q=x')
})

test('a second table under an id that the host gave fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const Table = () => {
    useExplicitAddressId('crm')
    return null
  }
  await expect(
    render(
      <>
        <Table />
        <Table />
      </>,
    ),
  ).rejects.toThrow('Duplicate OrvekDataTable urlState.id "crm" on one page.')
})

/** Until the browser lets the page write as often as at first. It counts the writes of all tests in this window. */
async function writesAreFree() {
  const canWrite = () => {
    try {
      // Rewrites the current entry without changing its address; browsers throw here when a page
      // writes too often.
      history.replaceState(history.state, '')
      return true
    } catch {
      return false
    }
  }
  // Uses up what is left first, so that the next write to succeed marks a fresh allowance.
  while (canWrite());
  await expect.poll(canWrite, { interval: 200 }).toBe(true)
}

test('a held key loses no letter, and the page stands', async () => {
  await writesAreFree()
  await render(<Search />)
  const field = page.getByLabelText('Search').element() as HTMLInputElement
  field.focus()
  // More than the browser lets a page write.
  for (let letters = 0; letters < 150; letters++) document.execCommand('insertText', false, 'a')
  expect([field.value.length, table.state.search.length]).toEqual([150, 150])
  // The page can still write right after the burst, so the table hasn't spent the whole allowance
  // on its 150 letters.
  expect(() => history.replaceState(null, '', location.href)).not.toThrow()
  await writesAreFree()
})
