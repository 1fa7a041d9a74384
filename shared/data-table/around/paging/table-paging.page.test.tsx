/*
 * Checks in a real browser how a table comes by more rows: by scrolling, by turned pages and from
 * a source that the host controls. Each test draws the same table of orders in a box of fixed size
 * and overrides single props. It then acts by wheel, scroll position, history or click, and mostly
 * polls the footer's words, because rows arrive some time after the action that asked for them.
 */
import { OrvekDataTable, type OrvekDataTableProps } from '@quendal/data-table'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

interface Order {
  readonly id: string
}

/**
 * The ids count from SO-1 and are unique within a list, as getRowId needs: orders(8) ends at SO-8.
 */
const orders = (count: number): readonly Order[] => Array.from({ length: count }, (_, at) => ({ id: `SO-${at + 1}` }))

const Orders = (props: Partial<OrvekDataTableProps<Order>>) => (
  <div style={{ height: 400, width: 600 }}>
    <OrvekDataTable
      data={orders(100)}
      columns={[{ accessorKey: 'id', header: 'Order' }]}
      getRowId={({ id }) => id}
      mobileCardsBreakpoint="never"
      {...props}
    />
  </div>
)

/**
 * Gives an empty text while there is no footer, so that a poll tries again instead of throwing.
 */
const words = () => document.querySelector('[data-orvek-table-footer]')?.textContent ?? ''
const rows = () => document.querySelector('[data-orvek-table-scroll]') as HTMLElement

/**
 * The wheel event stands for the person's gesture and must come before the jump, since paging acts
 * on intent to scroll. The browser clamps scrollTop to the last reachable position, so
 * scrollHeight simply means the end.
 */
function scrollDown() {
  rows().dispatchEvent(new WheelEvent('wheel', { deltaY: 100, bubbles: true }))
  rows().scrollTop = rows().scrollHeight
}

test('rows that come as one scrolls add nothing to go back through', async () => {
  await render(<Orders tableId="scrolled" />)
  await expect.poll(words).toContain('25 of 100')
  // Read after the first batch is there, so that only entries added by the scrolling itself would
  // show up as a difference.
  const entries = history.length
  scrollDown()
  await expect.poll(words).toContain('50 of 100')
  expect([new URLSearchParams(location.search).get('table.scrolled.p'), history.length]).toEqual(['2', entries])
})

test('pages that are turned begin at their top, and Back leads to the one before', async () => {
  await render(<Orders tableId="turned" pagination="numbered" />)
  await expect.poll(words).toContain('1 to 25 of 100')
  // Leaves the top first; otherwise the 0 expected below would prove nothing.
  rows().scrollTop = 200
  await page.getByRole('button', { name: 'Next page' }).click()
  await expect.poll(words).toContain('26 to 50 of 100')
  expect(rows().scrollTop).toBe(0)
  history.back()
  await expect.poll(words).toContain('1 to 25 of 100')
})

test('a source is asked for more as one scrolls, and a failure offers another try', async () => {
  // Only the first call fails. Later ones return undefined and the mock adds no rows, so the
  // footer stays at 30 of 90 even after the second try.
  const loadNextPage = vi.fn().mockRejectedValueOnce(new Error('The network is gone'))
  const pagination = { rows: orders(30), totalItems: 90, hasNextPage: true, loadNextPage }
  await render(<Orders data={undefined} query={{ mode: 'controlled-append', pagination }} />)
  await expect.poll(words).toContain('30 of 90')
  scrollDown()
  // The notice is higher than what stood there, and the rows make room for it in the next frame.
  await click(button('Try again'))
  // One call came from scrolling and one from the button. Scrolling can't make the second, because
  // an error holds it off until somebody asks by hand.
  await expect.poll(() => loadNextPage.mock.calls.length).toBe(2)
  await expect.poll(words).toContain('30 of 90')
})

test('a box of limited height cuts no row at its end', async () => {
  await render(<Orders />)
  // A row is cut when it starts above the box's inner end and finishes below it, with a pixel of
  // tolerance for fractions. With the end at 400, a row from 380 to 400.5 passes and one from 380
  // to 410 counts as cut.
  const cut = () => {
    const end = rows().getBoundingClientRect().bottom - rows().clientTop
    return [...document.querySelectorAll('tr[data-row-id]')].some((row) => {
      const { top, bottom } = row.getBoundingClientRect()
      return top < end - 1 && bottom > end + 1
    })
  }
  // The limit is set only after measuring, so the rows are judged once it is there.
  await expect.poll(() => rows().style.maxHeight).not.toBe('')
  await expect.poll(cut).toBe(false)
})

test('rows that find no place on a small page are in reach, however few they are', async () => {
  await render(<Orders data={orders(8)} pageSize={5} pagination="numbered" />)
  await click(button('Next page'))
  await expect.poll(words).toContain('6 to 8 of 8')
})

test('another question to a source begins at its first page, also from the sheet of tools', async () => {
  const onStateChange = vi.fn()
  // Starts at page 3 so that a reset to page 1 can be seen. The state is never fed back, so the
  // second half starts from page 3 as well.
  const state: TableQueryState = {
    page: 3,
    pageSize: 25,
    search: '',
    searchMatchMode: 'contains',
    anyOf: '',
    layeredFilters: [],
    columnFilters: {},
    sort: null,
  }
  const options = ['All', 'Small'].map((label) => ({ value: label, label }))
  const sizes = { id: 'size', type: 'button-group', value: 'All', options, onChange() {} } as const
  await render(
    <Orders
      data={orders(25)}
      query={{ mode: 'controlled', state, onStateChange, totalItems: 100 }}
      toolbar={{ overflow: { mode: 'sheet' }, facets: [sizes] }}
    />,
  )
  await click(named('button', 'Order').first())
  expect(onStateChange.mock.lastCall?.[0]).toMatchObject({ page: 1, sort: { id: 'id', direction: 'asc' } })
  // The sort above also reported page 1; without clearing it, the last expectation could pass on
  // that old call.
  onStateChange.mockClear()
  await click(button('Tools'))
  await click(page.getByText('Small'))
  expect(onStateChange.mock.lastCall?.[0]).toMatchObject({ page: 1 })
})
