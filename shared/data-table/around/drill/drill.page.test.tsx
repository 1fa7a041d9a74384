/*
 * Drives the drill in a real browser through a whole table: grouping, opening groups, going back,
 * searching, and windows of time. The tests share one small set of sales whose counts and sums are
 * worked out by hand. As the table draws asynchronously, most checks poll the page until it shows
 * what is expected. The drill keeps its state in the address unless url is false, so the address
 * is put back before each test.
 */
import { OrvekDataTable } from '@quendal/data-table/board/data-table'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { emptyQuestion } from '@quendal/data-table/rules/drill/change-question'
import type { TableDrillConfig } from '@quendal/data-table/rules/drill/drill-config'
import { click, doublePress, named } from '@quendal/design-system/layers/testing/hands'
import { act } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

/**
 * The path alone, without a query string, so pushing it drops the drill parameters that an earlier
 * test left.
 */
const START = location.pathname
beforeEach(() => history.pushState(null, '', START))

interface Sale {
  readonly id: string
  readonly city: string
  readonly kind: string
  readonly price: number
}
/**
 * Sales 0, 3, 6 and 9 are from Oslo and the other eight from Rome; the six even ones are boats.
 * Prices run from 0 to 110 and add up to 660: 180 for Oslo and 480 for Rome.
 */
const SALES: readonly Sale[] = Array.from({ length: 12 }, (_, at) => ({
  id: `s${at}`,
  city: at % 3 === 0 ? 'Oslo' : 'Rome',
  kind: at % 2 === 0 ? 'Boat' : 'Car',
  price: at * 10,
}))
const COLUMNS: readonly TableColumn<Sale>[] = [
  { accessorKey: 'id', header: 'Sale' },
  { accessorKey: 'city', header: 'City' },
  { accessorKey: 'kind', header: 'Kind' },
  { accessorKey: 'price', header: 'Price', format: { id: 'number' } },
]
const saleId = ({ id }: Sale) => id
const Sales = ({ drill }: { drill: TableDrillConfig }) => (
  <OrvekDataTable tableId="sales" data={SALES} columns={COLUMNS} getRowId={saleId} drill={drill} />
)

/**
 * Reads the page anew on each call, which is what lets expect.poll wait for a change.
 */
const texts = (selector: string) => [...document.querySelectorAll(selector)].map((element) => element.textContent)
const groups = () => texts('[data-orvek-drill-into]')
const heads = () => texts('[data-orvek-table-grid] th [data-orvek-header-label]')
/**
 * Null when the address lacks the parameter.
 */
const param = (name: string) => new URLSearchParams(location.search).get(`drill.${name}`)

test('rows are grouped, opened and found again along the trail, and by Back', async () => {
  await render(<Sales drill={{ question: emptyQuestion(['sum_price']), rowNoun: 'sale' }} />)
  await click(named('button', 'Group rows: No groups'))
  await click(page.getByRole('menuitem', { name: /^Group by/ }))
  await click(page.getByRole('menuitemradio', { name: 'City' }))
  // Rome comes first with its 480 against Oslo's 180.
  await expect.poll(groups).toEqual(['Rome', 'Oslo'])
  expect(param('by')).toBe('city')
  expect(texts('[data-orvek-drill-total-measure]')).toEqual(['660'])

  // The second half of a double press would open the group that has come under the pointer.
  await doublePress(page.getByRole('button', { name: 'Rome', exact: true }))
  // Rome holds four boats and four cars, both worth 240. Had the second press gone through, one of
  // these would be open already.
  await expect.poll(groups).toEqual(['Boat', 'Car'])
  await click(page.getByText('See sales'))
  // The city is the same in each of these rows, and the trail tells it.
  await expect.poll(heads).toEqual(['Sale', 'Kind', 'Price'])
  // The eight sales from Rome.
  expect(document.querySelectorAll('tr[data-row-id]')).toHaveLength(8)

  // Opening the records added a history entry, so one step back returns to the kinds within Rome,
  // not to the cities.
  history.back()
  await expect.poll(groups).toEqual(['Boat', 'Car'])
  await click(named('button', 'All records'))
  await expect.poll(groups).toEqual(['Rome', 'Oslo'])

  // By the keyboard alone.
  const name = (label: string) => page.getByRole('button', { name: label, exact: true }).element() as HTMLElement
  // The element is looked up on each call, so a button drawn anew is still found.
  name('Rome').focus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.poll(() => document.activeElement).toBe(name('Oslo'))
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => param('f.city')).toBe('Oslo')
  // The pressed group is gone. The keyboard goes on with the first of those in it.
  await expect.poll(() => document.activeElement).toBe(document.querySelector('[data-orvek-drill-into]'))
})

test('a search narrows the groups, and a host’s new options keep the answer', async () => {
  // No measure is named, so the total checked below is a count of sales.
  const question = { ...emptyQuestion(), by: ['city'] }
  const { rerender } = await render(<Sales drill={{ question, url: false }} />)
  await expect.poll(groups).toEqual(['Rome', 'Oslo'])
  await page.getByRole('searchbox').fill('Boat')
  const counts = () => texts('[data-orvek-drill-total-measure]')
  // Only the six boats match the search.
  await expect.poll(counts).toEqual(['6'])
  await rerender(<Sales drill={{ question, url: false, countLabel: 'Sales' }} />)
  // Waiting for the new heading proves that the changed options have arrived. Only then does the
  // unchanged count below say anything.
  await expect.poll(() => texts('[data-orvek-drill-sort="count"]')).toEqual(['Sales'])
  expect(counts()).toEqual(['6'])
  expect(location.search).not.toContain('drill')
})

test('a window without rows leaves the way back', async () => {
  const question = { ...emptyQuestion(), window: 'today' }
  // Every sale lies in 2020, so the window of today leaves none.
  const dated = SALES.map((sale) => ({ ...sale, at: '2020-01-01' }))
  await render(
    <OrvekDataTable
      data={dated}
      columns={[...COLUMNS, { accessorKey: 'at', header: 'At' }]}
      getRowId={saleId}
      emptyState={{ title: 'Nothing sold yet', row: true }}
      read={{ status: 'ready' }}
      drill={{ question, url: false }}
    />,
  )
  await click(page.getByRole('button', { name: /^Window: Today/ }))
  await click(page.getByRole('menuitemradio', { name: 'All time' }))
  // The question has no groups, so all twelve sales come back as plain rows.
  await expect.poll(() => document.querySelectorAll('tr[data-row-id]').length).toBe(12)
})

test('the groups of "Today" are those of the new day once it has begun', async () => {
  // Ten seconds before midnight on New Year's Eve; months count from 0, so 11 is December. Only
  // the clock and timeouts are faked.
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 59, 50), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  // Registered before anything can fail, so real timers return even after a failed check.
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
  const question = { ...emptyQuestion(), by: ['city'], window: 'today' }
  // Oslo sold on the old day and Rome on the new one, so the group shown tells which day is in
  // force.
  const dated = SALES.map((sale) => ({ ...sale, at: sale.city === 'Oslo' ? '2026-12-31' : '2027-01-01' }))
  const columns = [...COLUMNS, { accessorKey: 'at', header: 'At' }]
  await render(<OrvekDataTable data={dated} columns={columns} getRowId={saleId} drill={{ question, url: false }} />)
  await expect.poll(groups).toEqual(['Oslo'])
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  // Moves the clock to half a minute past midnight. React's act applies the resulting updates
  // before it returns, so the next line can check without polling.
  await act(() => vi.advanceTimersByTime(40_000))
  expect(groups()).toEqual(['Rome'])
})
