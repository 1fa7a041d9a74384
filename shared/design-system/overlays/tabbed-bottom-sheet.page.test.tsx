/*
 * Walks through the sheet with tabs in a browser: from list to page, from page to page, back with
 * the focus on the right row, and through closing and reopening.
 */
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type SheetTab, TabbedBottomSheet } from './tabbed-bottom-sheet'

/**
 * One tab has plain content and the other a function, so both forms are covered.
 */
const TABS: readonly SheetTab[] = [
  { id: 'orders', label: 'Orders', content: '12 orders' },
  {
    id: 'people',
    label: 'People',
    content: ({ show }) => (
      <button type="button" onClick={() => show('orders')}>
        To the orders
      </button>
    ),
  },
]

test('it opens on its list, or on the tab that is asked for, each time', async () => {
  const sheet = (open: boolean, initialTabId?: string) => (
    <TabbedBottomSheet open={open} onOpenChange={() => {}} title="Northwind" tabs={TABS} initialTabId={initialTabId} />
  )
  // No tab has this id, so the list has to show.
  const { rerender } = await render(sheet(true, 'gone'))
  await click(button('People'))
  await click(button('To the orders'))
  await expect.element(named('region', 'Orders')).toHaveTextContent('12 orders')
  await click(button('Back'))
  // The focus goes to the row of the page just left, not to "People", which was pressed first.
  await expect.element(button('Orders')).toHaveFocus()
  // Leaves "People" selected, so that the reopening below has a stale choice to replace.
  await click(button('People'))

  await rerender(sheet(false))
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await rerender(sheet(true, 'orders'))
  await expect.element(named('region', 'Orders')).toBeVisible()
})
