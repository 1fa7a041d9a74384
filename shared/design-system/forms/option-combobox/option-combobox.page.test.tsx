/*
 * Drives the combobox in a real browser, mostly by keyboard, from the closed field to the choice
 * and back. A small stateful wrapper holds the value, so what the trigger shows proves that a
 * choice reached onChange. The steps within a test build on each other, since focus and the chosen
 * value carry over.
 */
import { click, named, pressTo, sendKey } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OptionCombobox, type OptionComboboxProps } from '.'

const FONTS = ['Inter', 'Lora', 'Noto Sans']

function Font(props: Partial<OptionComboboxProps>) {
  // Value and onChange come after the spread props, so a test can't override them.
  const [value, setValue] = useState('Lora')
  return <OptionCombobox ariaLabel="Font" options={FONTS} {...props} value={value} onChange={setValue} />
}

const trigger = () => page.getByRole('combobox', { name: 'Font' }).first()
const search = () => page.getByPlaceholder('Search…')

test('by keyboard: an arrow opens the list, a word finds, Enter chooses; the next opening begins anew', async () => {
  const serverSearch = { onQueryChange: vi.fn(), onOpenChange: vi.fn() }
  const { rerender } = await render(<Font />)
  await pressTo('{Tab}', trigger())
  await pressTo('{ArrowUp}', search())
  await userEvent.keyboard('zzz')
  await expect.element(page.getByText('No match for “zzz”.')).toBeVisible()
  // The backspaces clear “zzz” first; “sans” then leaves Noto Sans as the one match for Enter.
  await userEvent.keyboard('{Backspace}{Backspace}{Backspace}sans')
  await pressTo('{Enter}', trigger())
  await expect.element(trigger()).toHaveTextContent('Noto Sans')
  await rerender(<Font serverSearch={{ ...serverSearch, searching: true }} options={[]} />)
  await pressTo('{ArrowDown}', search())
  await expect.element(search()).toHaveValue('')
  await expect.element(page.getByText('Searching', { exact: true })).toBeVisible()
  await userEvent.keyboard('x')
  await pressTo('{Escape}', trigger())
  // Opening by an arrow sends no query, as nothing was typed. Closing sends the empty one, so the
  // server's results don't stay narrowed to “x”.
  expect(serverSearch.onQueryChange.mock.calls).toEqual([['x'], ['']])
  expect(serverSearch.onOpenChange.mock.calls).toEqual([[true], [false]])
})

test('a name that is typed on the closed field is the one that is chosen, by Enter and by Tab', async () => {
  const names = ['Anne Hansen', 'Kari Hansen', 'Kari Lie']
  await render(
    <>
      <Font options={names} />
      <input aria-label="Amount" />
    </>,
  )
  await pressTo('{Tab}', trigger())
  const chosen = () => trigger().element().textContent
  // The K opens the list and becomes its first query; the letters after it, blank included, go to
  // the search field.
  await userEvent.keyboard('Kari Hansen{Enter}')
  await expect.poll(chosen).toBe('Kari Hansen')
  // Tab picks the lit match and puts focus back on the trigger, from where the browser moves on to
  // Amount. So “12” lands there.
  await userEvent.keyboard('anne{Tab}12')
  await expect.element(page.getByLabelText('Amount')).toHaveValue('12')
  expect(chosen()).toBe('Anne Hansen')
})

test('an Enter that is held opens the list and chooses nothing', async () => {
  await render(<Font />)
  await pressTo('{Tab}', trigger())
  await pressTo('{Enter}', search())
  await expect.element(named('option', 'Lora')).toHaveAttribute('data-selected', 'true')
  // Lora is lit already, so a repeat taken as a fresh Enter would choose it.
  sendKey({ key: 'Enter', repeat: true })
  await userEvent.keyboard('in')
  await expect.element(search()).toHaveValue('in')
})

test('a list without a search takes the keys itself, and begins at the choice', async () => {
  // Sixty rows ahead of Lora put it far down, so it is in view only if the list scrolls to the
  // choice.
  const many = Array.from({ length: 60 }, (_, number) => `Font ${number}`)
  await render(<Font searchable={false} options={[...many, ...FONTS]} />)
  await click(trigger())
  await expect.element(named('option', 'Lora')).toHaveAttribute('aria-selected', 'true')
  await expect.element(named('option', 'Lora')).toBeInViewport()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(trigger()).toHaveTextContent('Noto Sans')
})

test('choosing a folded group shows its options, and the arrows go on to them', async () => {
  const groups = [{ options: ['Lora'] }, { heading: 'Rare', options: ['Inter', 'Noto Sans'], collapsed: true }]
  await render(<Font groups={groups} />)
  await click(trigger())
  // The arrow goes from Lora to the row “Rare”, where Enter unfolds the group instead of picking.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(named('option', 'Inter')).toBeVisible()
  // Lora and the two unfolded fonts; the row that stood for the group is gone.
  expect(page.getByRole('option').elements()).toHaveLength(3)
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(trigger()).toHaveTextContent('Inter')
})
