/*
 * Runs the table in a real browser and sends it pointer events by hand, to check both sides of the
 * drag threshold: a small slip must still sort, and a real drag must reorder the columns and
 * animate them. Both tests share one table of three columns and one row.
 */
import { OrvekDataTable } from '@quendal/data-table'
import { boxOf, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const COLUMNS = ['Order', 'Client', 'Total'].map((header) => ({ accessorKey: header.toLowerCase(), header }))
const ROWS = [{ order: 'SO-1', client: 'Acme', total: 3 }]

const heads = () => [...document.querySelectorAll<HTMLElement>('thead [data-orvek-table-column-id]')]
const headNames = () => heads().map(({ dataset }) => dataset.orvekTableColumnId)

const table = () => (
  <div style={{ width: 700 }}>
    <OrvekDataTable data={ROWS} columns={COLUMNS} getRowId={({ order }) => order} mobileCardsBreakpoint="never" />
  </div>
)
const head = page.getByRole('columnheader', { name: /Order/ })
const label = head.getByText('Order', { exact: true })
/**
 * Every event has the same pointer id, as the drag sensor stops events of other pointers while one
 * is pressed.
 */
const pointerAt = (x: number, y: number) => ({
  clientX: x,
  clientY: y,
  isPrimary: true,
  pointerId: 1,
  button: 0,
  buttons: 1,
})

test('a head sorts also where the hand has slipped a little while it pressed', async () => {
  await render(table())
  await expect.element(label).toBeVisible()
  const { x, y } = boxOf(label)
  sendPointer(label, 'pointerdown', pointerAt(x + 5, y + 5))
  // The slip is 7 px each way, about 9.9 px in all, and so stays under the 12 px from which a drag
  // begins.
  sendPointer(document.body, 'pointermove', pointerAt(x + 12, y + 12))
  sendPointer(document.body, 'pointerup', pointerAt(x + 12, y + 12))
  // Events sent by hand bring no click after them, so the test sends that too.
  sendPointer(label, 'click', { ...pointerAt(x + 12, y + 12), detail: 1 })
  await expect.element(head).toHaveAttribute('aria-sort', 'ascending')
})

test('dropped columns slide to their new places', async () => {
  const animate = vi.spyOn(Element.prototype, 'animate')
  await render(table())
  await expect.element(label).toBeVisible()
  const [from, to] = [boxOf(label), heads().at(-1)?.getBoundingClientRect() as DOMRect]
  const at = (x: number) => pointerAt(x, from.y + 5)
  // Starts 10 px inside the right edge of the last head, past its centre, so the drop falls after
  // it.
  let target = to.x + to.width - 10
  sendPointer(label, 'pointerdown', at(from.x + 5))
  sendPointer(document.body, 'pointermove', at(from.x + 20))
  // The drag begins with a draw, which measures where things can be dropped.
  await expect
    .poll(() => {
      // Each try moves one pixel further left, so that the pointer keeps moving until the drop
      // place has been measured and the shadow appears.
      sendPointer(document.body, 'pointermove', at(--target))
      return document.querySelectorAll('[data-orvek-column-drag-shadow]').length
    })
    .toBeGreaterThan(0)
  sendPointer(document.body, 'pointerup', at(target))
  await expect.poll(headNames).toEqual(['client', 'total', 'order'])
  // The contexts are the elements on which `animate` was called: a head and one body cell for each
  // of the three columns, hence each id twice.
  const slid = animate.mock.contexts.map((cell) => (cell as HTMLElement).dataset.orvekTableColumnId)
  expect(slid.toSorted()).toEqual(['client', 'client', 'order', 'order', 'total', 'total'])
  animate.mockRestore()
})
