/*
 * Runs the table and the empty state in a real browser, because padding, overflow and the tab stop
 * that follows from it need actual layout. The first test renders one table twice, changing its
 * columns and size; the second renders four kinds of empty state side by side and tells them apart
 * by their attributes and text.
 */
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ListEmptyState, Table, TableBody, TableCell, TableRow } from '.'

/**
 * The box is 200 pixels wide. One column fits, but three roomy ones need at least 3 × 144 = 432
 * pixels at a root size of 16, so the table has to scroll.
 */
const table = (columns: number, size?: string) => (
  <div style={{ width: 200 }}>
    <Table size={size}>
      <TableBody>
        <TableRow>
          {Array.from({ length: columns }, (_, index) => (
            <TableCell key={String(index)} roomy>
              {index}
            </TableCell>
          ))}
        </TableRow>
      </TableBody>
    </Table>
  </div>
)

test('a table takes the keyboard only while it scrolls, and hands its size to its cells', async () => {
  const { container, rerender } = await render(table(1, 'sm'))
  const wrapper = () => container.querySelector('[data-slot=table-wrapper]')
  expect(getComputedStyle(page.getByRole('cell').element()).padding).toBe('8px')
  expect(wrapper()?.getAttribute('tabindex')).toBeNull()
  // No size is given this time, so the cells go back to the `md` padding of 12 pixels checked
  // below.
  await rerender(table(3))
  // The tab stop depends on measured layout and may come after the render, so the test polls for
  // it.
  await expect.poll(() => wrapper()?.getAttribute('tabindex')).toBe('0')
  expect(getComputedStyle(page.getByRole('cell').first().element()).padding).toBe('12px')
})

test('an empty list shows a few lines, a large card, or whatever its owner draws', async () => {
  const { container } = await render(
    <>
      <ListEmptyState emptyState="Nothing here" />
      <ListEmptyState
        emptyState={{ title: 'No orders', icon: <ChevronRightGlyph />, description: 'They come by mail' }}
      />
      <ListEmptyState emptyState={{ title: 'Begin', frontDoor: { doors: [] } }} />
      <ListEmptyState emptyState={{ title: 'Invited', frontDoor: { invitation: { label: 'New' } } }} />
    </>,
  )
  const lists = [...container.querySelectorAll('[data-list-empty]')]
  // Plain text has no element child and the few lines carry no data attribute, so the first two
  // are undefined; only the cards have one.
  expect(
    lists.map(({ firstElementChild: card }) => card?.getAttributeNames().find((name) => name.startsWith('data-'))),
  ).toEqual([undefined, undefined, expect.any(String), 'data-empty-page-invitation'])
  // `textContent` joins the title and the description without a space.
  expect(lists.slice(0, 2).map(({ textContent }) => textContent)).toEqual([
    'Nothing here',
    'No ordersThey come by mail',
  ])
})
