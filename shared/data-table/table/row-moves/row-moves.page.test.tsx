import { OrvekDataTable } from '@quendal/data-table'
import { button, click } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

interface Part {
  readonly id: string
  readonly parent: string | null
}
const PARTS: readonly Part[] = [
  { id: 'Bicycle', parent: null },
  { id: 'Wheel', parent: 'Bicycle' },
  { id: 'Bell', parent: null },
]
const partId = ({ id }: Part) => id

test('a row is dragged by its handle into another one, and not while the rows are sorted', async () => {
  const onMove = vi.fn()
  await render(
    <OrvekDataTable
      data={PARTS}
      columns={[{ accessorKey: 'id', header: 'Part' }]}
      getRowId={partId}
      selection={false}
      showToolbar={false}
      hierarchy={{ parentId: ({ parent }) => parent, itemLabel: partId, onMove }}
    />,
  )
  await userEvent.dragAndDrop(button('Move Bell'), page.getByText('Wheel', { exact: true }))
  const move = { parentId: 'Wheel', beforeId: null, position: 'inside', targetId: 'Wheel' }
  await expect.poll(() => onMove.mock.lastCall).toEqual(['Bell', move])
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await click(button('Part'))
  await expect.element(button('Move Bell')).toBeDisabled()
})
