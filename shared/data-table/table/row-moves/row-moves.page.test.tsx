/*
 * Drags rows of a small drawn table in a real browser and looks at what reaches the host's
 * `onMove`. Two tests send raw pointer events, to control their timing and which finger they
 * belong to; the third uses the browser's own drag and drop. The table is never given a new order,
 * so only the reported move is checked.
 */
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

async function drawParts() {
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
  return onMove
}

/** In the middle of the row, as a drag ends there. */
const placeOf = (element: Element) => {
  // `clientX` and `clientY` count from the window's edge, as this rectangle does, so no scroll
  // offset is added.
  const { x, y, width, height } = element.getBoundingClientRect()
  return { clientX: x + width / 2, clientY: y + height / 2 }
}

test('a row lands where a hand drops it that is quicker than the page draws', async () => {
  const onMove = await drawParts()
  const handle = button('Move Bell').element()
  const end = placeOf(page.getByText('Wheel', { exact: true }).element())
  const pointer = { bubbles: true, isPrimary: true, button: 0 }
  // From here to the release nothing is awaited, so the drop can't lean on anything that is drawn
  // in between.
  handle.dispatchEvent(new PointerEvent('pointerdown', { ...pointer, ...placeOf(handle) }))
  for (const type of ['pointermove', 'pointermove', 'pointerup']) {
    document.dispatchEvent(new PointerEvent(type, { ...pointer, ...end }))
  }
  // Polled, since the host may hear of the move only after the last event has been sent.
  await expect.poll(() => onMove.mock.lastCall?.[0]).toBe('Bell')
  await expect.element(page.getByText('Move to top level')).not.toBeInTheDocument()
})

// Finger 1 is the primary one and holds `Bell`; finger 2 moves and lifts over `Bicycle` in the
// meantime.
test('a second finger neither takes a dragged row along nor drops it', async () => {
  const onMove = await drawParts()
  const handle = button('Move Bell').element()
  const send = (type: string, pointerId: number, over: Element) => {
    const pointer = { bubbles: true, button: 0, pointerId, isPrimary: pointerId === 1 }
    // Sent to the body, so that it passes the capturing listener on the document on its way, as a
    // real one would.
    document.body.dispatchEvent(new PointerEvent(type, { ...pointer, ...placeOf(over) }))
  }
  const place = (name: string) => page.getByText(name, { exact: true }).element()
  const pointer = { bubbles: true, isPrimary: true, button: 0, pointerId: 1 }
  handle.dispatchEvent(new PointerEvent('pointerdown', { ...pointer, ...placeOf(handle) }))
  send('pointermove', 1, place('Wheel'))
  send('pointermove', 1, place('Wheel'))
  send('pointermove', 2, place('Bicycle'))
  send('pointerup', 2, place('Bicycle'))
  // The box for the top level is drawn only during a drag, so seeing it proves that the second
  // finger's release hasn't ended this one.
  await expect.element(page.getByText('Move to top level')).toBeVisible()
  send('pointerup', 1, place('Wheel'))
  // Had the second finger's place been taken over, the target would be `Bicycle`.
  await expect.poll(() => onMove.mock.lastCall?.[1].targetId).toBe('Wheel')
})

test('a row is dragged by its handle into another one, and not while the rows are sorted', async () => {
  const onMove = await drawParts()
  await userEvent.dragAndDrop(button('Move Bell'), page.getByText('Wheel', { exact: true }))
  // The middle of `Wheel` lies in the middle third of its row, which means inside. `beforeId` is
  // null, as a row dropped inside becomes the last child.
  const move = { parentId: 'Wheel', beforeId: null, position: 'inside', targetId: 'Wheel' }
  await expect.poll(() => onMove.mock.lastCall).toEqual(['Bell', move])
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  // Pressing the head sorts by that column, which turns the handle off.
  await click(button('Part'))
  await expect.element(button('Move Bell')).toBeDisabled()
})
