/*
 * Runs the switch cell in a browser against saves that fail, once through a rejected promise and
 * once through an error thrown at once. Both times the switch must end on the side that `checked`
 * gives, with "Not saved" beside it.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { SwitchCell } from './switch-cell'

test('the new side shows while it is saved, and the old one after a failure', async () => {
  // The save stays open until the test rejects it, so the state in between can be looked at.
  const { promise, reject } = Promise.withResolvers()
  const onChange = vi.fn(() => promise)
  const onRowClick = vi.fn()
  await render(
    // biome-ignore lint/a11y/noStaticElementInteractions: it stands for the row.
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same.
    <div onClick={onRowClick}>
      <SwitchCell name="Notify" row="row" definition={{ checked: () => false, onChange }} />
    </div>,
  )
  const control = page.getByRole('switch', { name: 'Notify' })
  await control.click()
  await expect.element(control).toBeChecked()
  // A second press while the first is on its way.
  ;(control.element() as HTMLElement).click()
  reject(new Error('Only editors may change this'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not saved')
  await expect.element(control).not.toBeChecked()
  // One call in all: the second press was dropped during the save, and neither press reached the
  // row.
  expect([onChange.mock.calls, onRowClick.mock.calls]).toEqual([[['row', true]], []])
})

test('a change that throws at once is told too', async () => {
  const definition = {
    checked: () => true,
    onChange() {
      throw new Error('Closed')
    },
  }
  await render(<SwitchCell name="Notify" row="row" definition={definition} />)
  await page.getByRole('switch').click()
  await expect.element(page.getByTitle('Closed')).toHaveTextContent('Not saved')
  await expect.element(page.getByRole('switch')).toBeChecked()
})
