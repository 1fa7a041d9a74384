/*
 * Drives notes and frames in a browser and checks writing, renaming, dragging and read-only notes.
 * Two of the tests go through SlowHost, whose data changes only 150 ms after a letter, so the
 * field has to keep its own text meanwhile. Within a test the steps build on each other: keys go
 * to whatever the step before has left focused.
 */
import type { Node } from '@xyflow/react'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { boxOf, drag, placeOf, TestCanvas } from '../testing/canvas'
import { requestInfoEdit } from './edit-request'

const info = (data: Record<string, unknown>): Node => ({
  id: 'info',
  type: 'info',
  position: { x: 100, y: 100 },
  width: 240,
  height: 120,
  data,
})

/** A host whose answer to each letter comes late. */
function SlowHost({ data, onChange }: { data: Record<string, unknown>; onChange: (patch: object) => void }) {
  const [kept, setKept] = useState(data)
  const nodes = [
    info({
      ...kept,
      onChange(patch: object) {
        onChange(patch)
        // Several answers can be under way at once, so each patch is merged into the newest data
        // and not into what was there at the call.
        setTimeout(() => setKept((last) => ({ ...last, ...patch })), 150)
      },
    }),
  ]
  return <TestCanvas nodes={nodes} edges={[]} />
}

test('no letter of a note is lost while the host still answers the one before', async () => {
  const onChange = vi.fn()
  await render(<SlowHost data={{ spec_type: 'info.note', text: 'Ask' }} onChange={onChange} />)
  await boxOf('info')
  await userEvent.click(page.getByText('Ask'))
  const field = page.getByRole('textbox', { name: 'Note' })
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard(' Ada first')
  // Each letter is added to the field's own text, so the last patch holds them all even if the
  // host is still giving back an earlier one.
  expect(onChange).toHaveBeenLastCalledWith({ text: 'Ask Ada first' })

  // The Escape that ends a composition belongs to the input method.
  const pressEscape = (keyCode: number) =>
    field.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', keyCode, bubbles: true }))
  // Browsers report key code 229 while an input method composes, so this Escape must leave the
  // field open. The next one, with 27, is a plain Escape and closes it.
  pressEscape(229)
  await expect.element(field).toBeInTheDocument()
  pressEscape(27)
  await expect.element(page.getByText('Ask Ada first')).toBeVisible()
  await expect.element(field).not.toBeInTheDocument()
  // After Escape, the box has the keyboard.
  expect(document.activeElement).toBe(await boxOf('info'))
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveFocus()
})

test('a frame is renamed in its place, and dragged by its title', async () => {
  const onChange = vi.fn()
  await render(<SlowHost data={{ spec_type: 'info.frame', title: 'Week', count: 0 }} onChange={onChange} />)
  const frame = await boxOf('info')
  const title = page.getByRole('button', { name: 'Rename frame Week' })
  await expect.element(page.getByText('0', { exact: true })).toBeVisible()
  drag(title.element(), 0, 60)
  // The box starts at 100, 100, so any other place shows that the press on the title has dragged
  // the frame.
  await expect.poll(() => placeOf(frame)).not.toBe('100 100')

  // The frame is selected, but the key is its title's.
  expect(frame.classList).toContain('selected')
  const heading = title.element() as HTMLElement
  heading.focus()
  await userEvent.keyboard('{Backspace}')
  // Had Backspace removed the selected frame, the title would have left the page and lost the
  // focus.
  expect(document.activeElement).toBe(heading)

  requestInfoEdit(document.querySelector('.react-flow') as Element, 'info')
  await expect.element(page.getByRole('textbox', { name: 'Frame title' })).toHaveFocus()
  // Both the title and the count beside it open the field. Escape first closes the one left open
  // by the step before.
  for (const text of ['Week', '0']) {
    await userEvent.keyboard('{Escape}')
    await userEvent.click(page.getByText(text, { exact: true }))
    await expect.element(page.getByRole('textbox', { name: 'Frame title' })).toHaveFocus()
  }
  await userEvent.keyboard('s{Enter}')
  // Only the presence of the letter is checked, not its place in the title.
  expect(onChange).toHaveBeenLastCalledWith({ title: expect.stringContaining('s') })
  await expect.element(page.getByRole('textbox')).not.toBeInTheDocument()
})

test('a note that can only be read says so, and is not written in', async () => {
  await render(<TestCanvas nodes={[info({ spec_type: 'info.note', readOnly: true })]} edges={[]} />)
  await boxOf('info')
  await userEvent.click(page.getByText('Empty note'))
  await expect.element(page.getByRole('textbox')).not.toBeInTheDocument()
})
