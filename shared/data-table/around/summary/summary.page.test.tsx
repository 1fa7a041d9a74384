/*
 * Tries TableSummaryBox in a real browser page, through the buttons and roles a person would meet.
 * Box keeps the column filters in state, as a table would, and prints their column ids in an
 * output, where the first test reads what each press did. The second test gives the box a failed
 * source and follows the retry.
 */
import type { SummarySettings } from '@quendal/data-table/model/settings/summary-settings'
import type { ColumnFilters } from '@quendal/data-table/rules/filters/column-filter'
import { button, click } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TableSummaryBox } from './table-summary-box'

const NUMBERS = [1, 2, 3, 4]
/**
 * The id is one that a plain assignment would take for the object's prototype. It shows up in the
 * output only if the box stores it as a key of its own.
 */
const EVEN = { columnId: '__proto__', value: { kind: 'text', value: 'even' } } as const
const SUMMARY: SummarySettings<number> = {
  metrics: [
    { id: 'all', label: 'Numbers', value: ({ rows }) => rows.length },
    { id: 'even', label: 'Even', filter: EVEN, value: ({ rows }) => rows.length },
  ],
}
const context = { rows: NUMBERS, isFiltered: false, coverage: 'all' } as const

function Box({ summary = SUMMARY }: { summary?: SummarySettings<number> }) {
  // One filter stands from the start, on a column that no card names, so that a press which
  // replaced the whole set would show.
  const [filters, setFilters] = useState<ColumnFilters>({ other: { kind: 'text', value: 'x' } })
  return (
    <>
      <TableSummaryBox
        summary={summary}
        context={context}
        columnFilters={filters}
        onColumnFiltersChange={setFilters}
        rowsForFilter={() => NUMBERS.filter((number) => number % 2 === 0)}
      />
      <output>{Object.keys(filters).join(' ')}</output>
    </>
  )
}

test('a press on a figure switches its filter, and leaves the others alone', async () => {
  await render(<Box />)
  const card = button('Filter by Even')
  const filters = page.getByRole('status')
  // Labels and figures run together in the text: four numbers, of which 2 and 4 are even.
  await expect
    .element(page.getByRole('region', { name: 'Table summary: All rows and filter matches' }))
    .toHaveTextContent('Numbers4Even2')
  await click(card)
  await expect.element(card).toHaveAttribute('aria-pressed', 'true')
  await expect.element(filters).toHaveTextContent('other __proto__')
  await click(card)
  await expect.element(card).toHaveAttribute('aria-pressed', 'false')
  await expect.element(filters).toHaveTextContent('other')
})

test('what could not be counted says so, filters nothing, and can be asked for again', async () => {
  const onRetry = vi.fn()
  await render(<Box summary={{ ...SUMMARY, source: { error: new Error('Timed out'), onRetry } }} />)
  // The source's error reaches both cards, as neither metric has a source of its own, and a card
  // without a known figure cannot be pressed.
  await expect.element(button('Filter by Even')).toBeDisabled()
  await click(button('Retry Even'))
  expect(onRetry).toHaveBeenCalledOnce()
})
