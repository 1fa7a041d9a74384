import { OrvekDataTable } from '@quendal/data-table'
import { boxOf, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const COLUMNS = ['Order', 'Client', 'Total'].map((header) => ({ accessorKey: header.toLowerCase(), header }))
const ROWS = [{ order: 'SO-1', client: 'Acme', total: 3 }]

const heads = () => [...document.querySelectorAll<HTMLElement>('thead [data-orvek-table-column-id]')]
const headNames = () => heads().map(({ dataset }) => dataset.orvekTableColumnId)

test('dropped columns slide to their new places', async () => {
  const animate = vi.spyOn(Element.prototype, 'animate')
  await render(
    <div style={{ width: 700 }}>
      <OrvekDataTable data={ROWS} columns={COLUMNS} getRowId={({ order }) => order} mobileCardsBreakpoint="never" />
    </div>,
  )
  const label = page.getByRole('columnheader', { name: /Order/ }).getByText('Order', { exact: true })
  await expect.element(label).toBeVisible()
  const [from, to] = [boxOf(label), heads().at(-1)?.getBoundingClientRect() as DOMRect]
  const at = (x: number) => ({ clientX: x, clientY: from.y + 5, isPrimary: true, pointerId: 1, button: 0, buttons: 1 })
  let target = to.x + to.width - 10
  sendPointer(label, 'pointerdown', at(from.x + 5))
  sendPointer(document.body, 'pointermove', at(from.x + 20))
  // The drag begins with a draw, which measures where things can be dropped.
  await expect
    .poll(() => {
      sendPointer(document.body, 'pointermove', at(--target))
      return document.querySelectorAll('[data-orvek-column-drag-shadow]').length
    })
    .toBeGreaterThan(0)
  sendPointer(document.body, 'pointerup', at(target))
  await expect.poll(headNames).toEqual(['client', 'total', 'order'])
  const slid = animate.mock.contexts.map((cell) => (cell as HTMLElement).dataset.orvekTableColumnId)
  expect(slid.toSorted()).toEqual(['client', 'client', 'order', 'order', 'total', 'total'])
  animate.mockRestore()
})
