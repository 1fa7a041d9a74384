/*
 * Checks a table's pagination in a browser: focus on the last page, a page number past the end, a
 * source without a total, and text from right to left. `Pages` keeps the current page in state, so
 * a press really turns it, and `shown` reads the count from the status element.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TablePagination } from './table-pagination'

function Pages({ total, from = 1 }: { total: number; from?: number }) {
  const [current, setCurrent] = useState(from)
  return (
    <TablePagination
      totalItems={total}
      itemsPerPage={25}
      currentPage={current}
      onPageChange={setCurrent}
      onItemsPerPageChange={() => {}}
    />
  )
}

const shown = () => page.getByRole('status').element().textContent

test('who walks to the last page by Enter stays on the button, which says that there is no more', async () => {
  await render(<Pages total={60} />)
  const next = page.getByRole('button', { name: 'Next page' })
  next.element().focus()
  await userEvent.keyboard('{Enter}')
  // 60 rows at 25 a page make three pages, so the second press reaches the last one, which begins
  // at row 51.
  await userEvent.keyboard('{Enter}')
  await expect.poll(shown).toMatch(/^51 to 60 of 60/)
  await expect.element(page.getByRole('button', { name: 'Next page — already on the last page' })).toHaveFocus()
  // The button still has the focus, so this press reaches it and must not turn to a fourth page.
  await userEvent.keyboard('{Enter}')
  await expect.poll(shown).toMatch(/^51 to 60 of 60/)
})

test('a page that is gone counts as the last one', async () => {
  await render(<Pages total={60} from={9} />)
  await expect.poll(shown).toMatch(/^51 to 60 of 60/)
  // Going back has to start from the page that is shown: 3 - 1 gives rows 26 to 50, while 9 - 1
  // would still lie past the end.
  await page.getByRole('button', { name: 'Previous page' }).click()
  await expect.poll(shown).toMatch(/^26 to 50 of 60/)
})

test('a source without a total leads on, but knows no last page', async () => {
  const onPageChange = vi.fn()
  await render(
    <TablePagination
      totalItems={0}
      unknownTotal={{ hasNextPage: true, pageRowCount: 25 }}
      itemsPerPage={25}
      currentPage={3}
      onPageChange={onPageChange}
    />,
  )
  await page.getByRole('button', { name: 'Next page' }).click()
  const last = page.getByRole('button', { name: 'Last page — last page is unknown' }).element()
  ;(last as HTMLElement).click()
  // From page 3, only the press on Next may ask for a page, 3 + 1. The click on Last page must add
  // no call.
  expect(onPageChange.mock.calls).toEqual([[4]])
})

test('on a page that runs from right to left, the count reads in order', async () => {
  await render(
    <div dir="rtl">
      <Pages total={60} />
    </div>,
  )
  await expect.poll(shown).toMatch(/^1 to 25 of 60/)
  // A child that isn't displayed has no client rects, and so no letters to measure.
  const words = [...page.getByRole('status').element().children].find((one) => one.getClientRects().length > 0)
  const text = words?.firstChild as Text
  const leftOf = (at: number) => {
    const letter = document.createRange()
    letter.setStart(text, at)
    letter.setEnd(text, at + 1)
    return letter.getBoundingClientRect().left
  }
  expect(leftOf(0)).toBeLessThan(leftOf(text.length - 1))
})
