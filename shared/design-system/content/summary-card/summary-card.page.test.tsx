/*
 * Draws summary cards in a real browser, since what is cut, what lies under a pointer and how wide
 * a cell is need actual layout. The tests go through the loading, failed, empty and filled states
 * by drawing the same card anew with other properties. They find parts by the card's data
 * attributes, and by role or text where people would notice the difference.
 */
import { button } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { SummaryCard, type SummaryCardProps } from '.'

const LONG = 'A name that is much longer than its cell '.repeat(3).trim()
/**
 * Nine rows go past the five that a table shows by default. The key "constructor" has no cell, yet
 * plain objects inherit a member of that name, so the column must stay blank. Row 0 alone has a
 * text too long for its cell.
 */
const ORDERS: SummaryCardProps = {
  title: 'Orders',
  count: 12345,
  href: '#orders',
  empty: {},
  body: {
    kind: 'table',
    columns: [
      { key: 'name', label: 'Name' },
      { key: 'constructor', label: 'Sum', align: 'end' },
    ],
    rows: Array.from({ length: 9 }, (_, row) => ({
      key: `${row}`,
      cells: { name: row ? `Order ${row}` : LONG },
      href: `#order-${row}`,
    })),
  },
}

test('a press anywhere in a row opens that row, and what is cut has a title only then', async () => {
  const { container } = await render(
    <div style={{ width: 400 }}>
      <SummaryCard {...ORDERS} />
    </div>,
  )
  expect(page.getByText('12,345').query()).not.toBeNull()
  const rows = container.querySelectorAll('[data-summary-card-row]')
  expect(rows).toHaveLength(5)
  const { right, top, height } = rows[2]?.getBoundingClientRect() ?? new DOMRect()
  // Five pixels inside the right edge lies the last column, whose cell is blank, so the hit proves
  // that the link covers more than the text of the first cell.
  const hit = document.elementFromPoint(right - 5, top + height / 2)
  expect(hit?.closest('a')?.getAttribute('href')).toBe('#order-2')
  expect(
    page
      .getByRole('link')
      .elements()
      .map((link) => link.getAttribute('href')),
  ).toContain('#order-2')

  // A cell without a title adds an empty list, which flatMap drops, so the result holds just the
  // titles that are set.
  const titles = () =>
    [...container.querySelectorAll('[data-summary-card-cut]')].flatMap((cell) => cell.getAttribute('title') ?? [])
  expect(titles()).toEqual([LONG])
  container.firstElementChild?.setAttribute('style', 'width: 3000px')
  // The card isn't drawn again after the widening, so the title has to go by way of the watcher,
  // which answers later; hence the polling.
  await expect.poll(titles).toEqual([])
})

test('a card says that it is loading, has failed, or has nothing', async () => {
  const onRetry = vi.fn()
  const { container, rerender } = await render(<SummaryCard {...ORDERS} loading />)
  const card = () => container.querySelector('[data-summary-card]')
  expect(
    card()?.matches('[aria-busy=true]:has([data-summary-card-row-loading]):has([data-summary-card-count-loading])'),
  ).toBe(true)
  // A page has no entries to give before it has read them.
  await rerender(<SummaryCard {...ORDERS} loading body={{ kind: 'list' } as SummaryCardProps['body']} />)
  expect(page.getByTestId('summary-card-row-loading').elements()).toHaveLength(3)
  await rerender(<SummaryCard {...ORDERS} error={new Error('No')} onRetry={onRetry} />)
  await expect.element(page.getByText("Couldn't load orders")).toBeVisible()
  // The count belongs to the filled state, so a failed card must not go on showing the old 12,345.
  expect(page.getByText('12,345').query()).toBeNull()
  await rerender(
    <SummaryCard
      {...ORDERS}
      body={{ kind: 'list', items: [] }}
      empty={{ headline: 'No order yet', actionLabel: 'Add one' }}
    />,
  )
  await expect.element(page.getByRole('link', { name: 'Add one' })).toHaveAttribute('href', '#orders')
  // The invitation has taken over the card's address, so the header must not offer a second link
  // to the same place.
  expect(page.getByRole('link').elements()).toHaveLength(1)
})

test('a list shows what is missing, and adds it', async () => {
  const onAdd = vi.fn()
  await render(
    <SummaryCard
      title="Profile"
      empty={{}}
      body={{
        kind: 'list',
        items: [{ key: 'a', label: 'Phone', value: false }],
        missing: [{ key: 'b', label: 'Address', onAdd }],
      }}
    />,
  )
  await expect.element(page.getByText('Not provided')).toBeVisible()
  await button('Address').click()
  expect(onAdd).toHaveBeenCalledOnce()
})

// Without a value above zero the scale falls back to 1, which keeps 0 / 0 out of the heights. With
// -5 and 10 the scale is 10: -5 would give -64 and is held at 0, while 10 fills all 128.
test.for([
  [
    [0, 0, 0],
    ['0', '0', '0'],
  ],
  [
    [-5, 10],
    ['0', '128'],
  ],
] as const)('a trend of %j has bars %j high', async ([values, heights]) => {
  const { container } = await render(
    <SummaryCard title="Sales" empty={{}} body={{ kind: 'trend', values, from: 'May', to: 'June' }} />,
  )
  expect([...container.querySelectorAll('rect')].map((bar) => bar.getAttribute('height'))).toEqual(heights)
  await expect.element(page.getByRole('img', { name: 'Sales, May to June' })).toBeVisible()
})
