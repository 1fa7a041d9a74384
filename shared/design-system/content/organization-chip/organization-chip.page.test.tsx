/*
 * Runs the organization chip in a real browser, since focus, links and nested buttons are what is
 * at stake. The chip is found by its accessible name, which joins the organization, the note and
 * whether it can be changed, so these tests also fix that wording. Expectations on elements are
 * retried until they hold, which covers lists that open and close with a delay.
 */
import { button, click, pressTo } from '@quendal/design-system/layers/testing/hands'
import { type ComponentProps, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OrganizationChip, type OrganizationChipProps } from '.'

const NORTH = { id: 'north', name: 'Northwind' }
const HARBOR = { id: 'harbor', name: 'Harbor' }
const RowLink = (props: ComponentProps<'a'>) => <a {...props} />

const choices = { organizations: [NORTH, HARBOR] }

// First, since only the first picker on a page waits for its code.
test('by keys, from none, and with one that is no choice any more', async () => {
  const onPick = vi.fn()
  const chip = (props: Partial<OrganizationChipProps>) => (
    <OrganizationChip choices={choices} onPick={onPick} {...props} />
  )
  const { rerender } = await render(chip({}))
  // Without an organization this chip draws no mark at all, not even the blank one.
  expect(document.querySelector('[data-slot=organization-mark]')).toBeNull()
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(page.getByRole('option', { name: 'Northwind' })).toHaveFocus()
  await pressTo('{Escape}', button('Organization: No organization. Change'))

  // "Old" is not among the choices, so the open list has to name it in a group of its own.
  await rerender(chip({ organization: { id: 'old', name: 'Old' }, open: true }))
  await expect.element(page.getByRole('group', { name: 'Now in Old' })).toBeVisible()
  // `busy` disables the chip, while `status` is announced beside it.
  await rerender(chip({ organization: NORTH, busy: true, status: 'Moving…' }))
  await expect.element(button('Organization: Northwind. Change')).toBeDisabled()
  await expect.element(page.getByRole('status')).toHaveTextContent('Moving…')
})

test('another organization is picked, and the link around the chip is not followed', async () => {
  const onPick = vi.fn()
  const onLink = vi.fn()
  await render(
    <RowLink href="#followed" onClick={onLink}>
      <OrganizationChip organization={NORTH} choices={choices} onPick={onPick} size="cell" note="Private" />
    </RowLink>,
  )
  const chip = button('Organization: Northwind. Private. Change')
  await click(chip)
  // Picking the current organization closes the list and reports nothing.
  await click(page.getByRole('option', { name: 'Northwind' }))
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
  expect(onPick).not.toHaveBeenCalled()

  await click(chip)
  await click(page.getByRole('option', { name: 'Harbor' }))
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
  // Exactly one call, with the chosen organization as its only argument.
  expect(onPick.mock.calls).toEqual([[HARBOR]])
  // React events rise through the component tree, so a press in the list could reach the link too.
  // The hash shows that the browser didn't follow it, the calls that its handler didn't run.
  expect([location.hash, onLink.mock.calls]).toEqual(['', []])
})

test('the list has the keyboard once it was read, and a chip that was busy with the choice has it again', async () => {
  // Held open by hand, so that the busy state lasts until the test has looked at it.
  const saving = Promise.withResolvers<void>()
  function Chip({ loading }: { loading: boolean }) {
    const [busy, setBusy] = useState(false)
    const pick = async () => {
      setBusy(true)
      await saving.promise
      setBusy(false)
    }
    return <OrganizationChip organization={NORTH} choices={{ ...choices, loading }} onPick={pick} busy={busy} />
  }
  const { rerender } = await render(<Chip loading />)
  const chip = button('Organization: Northwind. Change')
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(page.getByRole('status', { name: 'Loading organizations' })).toBeVisible()
  // The list is already open when the choices arrive; focus must then move to the current one.
  await rerender(<Chip loading={false} />)
  await expect.element(page.getByRole('option', { name: 'Northwind' })).toHaveFocus()
  // One step down from Northwind is Harbor, and Enter picks it.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(chip).toBeDisabled()
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
  saving.resolve()
  // A disabled button can't hold focus, so the chip has to take it back once it is enabled.
  await expect.element(chip).toHaveFocus()
})

test.for([
  ['form', 'Northwind Private', 'Only owners move it'],
  ['cell', 'Northwind', 'Private. Only owners move it'],
] as const)('a locked chip of size %s says why', async ([size, text, reason]) => {
  const { container } = await render(
    <OrganizationChip organization={NORTH} size={size} note="Private" reason="Only owners move it" />,
  )
  // Joins the visible parts of the chip. At size "cell" the note is missing from them and stands
  // before the reason in the dialog instead.
  const words = [...container.querySelectorAll('[data-slot^=organization-chip-]')].map((part) => part.textContent)
  expect(words.join(' ')).toBe(text)
  await click(button('Why locked'))
  await expect.element(page.getByRole('dialog')).toHaveTextContent(reason)
})

test('a mark alone explains itself, but holds no button inside of another', async () => {
  const mark = <OrganizationChip organization={NORTH} size="mark" reason="Locked" />
  await render([
    <div key="alone">{mark}</div>,
    <button key="inside" type="button">
      {mark}
    </button>,
  ])
  await expect.element(page.getByRole('button').first()).toHaveAccessibleName('Organization: Northwind. Locked')
  // One is the lone mark's own button, the other the button around the second mark. That mark must
  // be an image, as a button inside a button is invalid HTML.
  expect(page.getByRole('button').elements()).toHaveLength(2)
  await expect.element(page.getByRole('img', { name: 'Organization: Northwind. Locked' })).toBeVisible()
})
