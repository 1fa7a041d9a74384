/*
 * Drives PickOrAdd in a real browser through keys and presses, mostly by way of Cities, a small
 * caller that holds the open state and the search and filters three names. The tests cover what
 * the arrows, Enter, Escape and Backspace do, which held or composing keys are ignored, and how
 * quick presses on the crosses are told apart. The last test runs one scenario against three kinds
 * of list, so that they treat a resting pointer alike.
 */
import { Select } from '@quendal/design-system/control-select'
import { click, doublePress, named, pressQuickly, sendKey } from '@quendal/design-system/layers/testing/hands'
import { OptionCombobox } from '@quendal/design-system/option-combobox'
import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type PickItem, PickOrAdd, type PickOrAddProps } from '.'

const CITIES = ['Lisbon', 'Porto', 'Rome']

/**
 * Props are spread last, so a test can replace anything set here, such as the items, while open
 * and search stay in local state unless they are passed too.
 */
function Cities({ disabledId, ...props }: Partial<PickOrAddProps> & { disabledId?: string }) {
  const [open, setOpen] = useState(false)
  const [search, setSearch] = useState('')
  const listed = CITIES.filter((city) => city.toLowerCase().includes(search.toLowerCase()))
  return (
    <PickOrAdd
      triggerLabel="City"
      triggerText="Pick"
      open={open}
      onOpenChange={setOpen}
      search={search}
      onSearch={setSearch}
      items={listed.map((city): PickItem => ({ id: city, label: city, disabled: city === disabledId }))}
      onPick={() => {}}
      {...props}
    />
  )
}

const search = named('combobox', 'Search — City')
/**
 * The focus stays in the search field, so the highlighted row is found through the id in its
 * aria-activedescendant. Gives undefined when no row has that id.
 */
const highlighted = () =>
  page
    .getByRole('option')
    .elements()
    .find((row) => row.id === search.element().getAttribute('aria-activedescendant'))?.textContent

async function open() {
  await click(named('combobox', 'City'))
  await expect.element(search).toHaveFocus()
}

// The r reaches the trigger, where beginSearch opens the panel and hands the letter to onSearch.
// The rest lands in the field that has taken the focus, and "rom" leaves only Rome for Enter.
test('the first letter of a name that is typed on the closed field belongs to what is sought', async () => {
  const onPick = vi.fn()
  await render(<Cities onPick={onPick} />)
  named('combobox', 'City').element().focus()
  await userEvent.keyboard('rom{Enter}')
  expect(onPick.mock.calls).toEqual([['Rome']])
})

test('the arrows go round the items and the row that adds, and stop at nothing that is off', async () => {
  const [onPick, onAdd, onKeyBehind] = [vi.fn(), vi.fn(), vi.fn()]
  await render(
    // biome-ignore lint/a11y/noStaticElementInteractions: a table would hear keys so.
    <div onKeyDown={onKeyBehind}>
      <Cities disabledId="Lisbon" onPick={onPick} add={{ label: 'New city', onAdd }} />
    </div>,
  )
  await open()
  // The highlight starts on Lisbon, which is disabled, so Enter does nothing there. ArrowUp from
  // the first row goes round to the last, the one that adds.
  await userEvent.keyboard('{Enter}{ArrowUp}')
  expect([highlighted(), onPick.mock.calls]).toEqual(['New city', []])
  // Enter adds once. The first ArrowDown then goes round to Lisbon, since a disabled row still
  // takes the highlight, and the second reaches Porto.
  await userEvent.keyboard('{Enter}{ArrowDown}{ArrowDown}{Enter}')
  expect([onAdd.mock.calls.length, onPick.mock.calls]).toEqual([1, [['Porto']]])
  // All three names contain an o, so the rows stay the same. What moves the highlight from Porto
  // back to the first row is the changed search.
  await userEvent.keyboard('o')
  await expect.poll(highlighted).toBe('Lisbon')
  // React events bubble through the component tree, so the div would hear keys from the panel if
  // keepKeys didn't stop them.
  expect(onKeyBehind).not.toHaveBeenCalled()
})

test('the Enter that ends a composition picks nothing', async () => {
  const onPick = vi.fn()
  await render(<Cities onPick={onPick} />)
  await open()
  // Browsers report key code 229 for a key that an input method is handling. Such an Enter
  // confirms the composed text and such an Escape drops it, so neither may pick or close.
  sendKey({ key: 'Enter', keyCode: 229 })
  sendKey({ key: 'Escape', keyCode: 229 })
  await expect.element(search).toBeVisible()
  expect(onPick).not.toHaveBeenCalled()
})

test('a held key picks once, opens nothing again, and takes no chosen value away', async () => {
  const [onPick, onRemove] = [vi.fn(), vi.fn()]
  await render(<Cities multi chips={[{ id: 'a', label: 'Oslo', onRemove }]} onPick={onPick} />)
  await open()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  // The same press of Enter, still held: it must not pick a second time. The held Backspace meets
  // an empty search, where a fresh press would take Oslo away.
  sendKey({ key: 'Enter', repeat: true })
  sendKey({ key: 'Backspace', repeat: true })
  expect([onPick.mock.calls.length, onRemove.mock.calls.length]).toEqual([1, 0])
  await userEvent.keyboard('{Escape}')
  const trigger = named('combobox', 'City')
  await expect.element(trigger).toHaveFocus()
  // Sends a held key to the trigger, which has the focus again, and tells whether its default was
  // prevented. A browser clicks a focused button on Enter, which would open the list again, while
  // Tab has to stay free to move the focus.
  const isTaken = (key: string) => {
    const held = new KeyboardEvent('keydown', { key, repeat: true, bubbles: true, cancelable: true })
    trigger.element().dispatchEvent(held)
    return held.defaultPrevented
  }
  expect(['Enter', 'Tab'].map(isTaken)).toEqual([true, false])
})

test('of several values, Backspace takes the last away, and Enter is done until a row was gone to', async () => {
  const [onPick, onRemove] = [vi.fn(), vi.fn()]
  // Riga has no onRemove, so Backspace passes over it and takes away Oslo, the last value that can
  // be removed.
  const chips = [
    { id: 'a', label: 'Oslo', onRemove },
    { id: 'b', label: 'Riga' },
  ]
  await render(<Cities multi chips={chips} onPick={onPick} />)
  await open()
  // This Backspace only deletes the x. The next one finds the search empty and reaches the chosen
  // values.
  await userEvent.keyboard('x{Backspace}')
  expect(onRemove).not.toHaveBeenCalled()
  await userEvent.keyboard('{Backspace}')
  expect(onRemove).toHaveBeenCalledOnce()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(onPick.mock.calls).toEqual([['Porto']])
  await userEvent.keyboard('{Escape}')
  await expect.element(named('combobox', 'City')).toHaveFocus()
  // No arrow is pressed after reopening, so Enter closes the list rather than pick the first row,
  // and onPick stays at its one call.
  await open()
  await userEvent.keyboard('{Enter}')
  await expect.element(search).not.toBeInTheDocument()
  expect(onPick).toHaveBeenCalledOnce()
})

test('a foot takes the place of the row that adds; Enter without a match does as the caller says', async () => {
  const [onNothing, onEscape] = [vi.fn(), vi.fn()]
  await render(
    <Cities
      items={[]}
      foot={<button type="button">Name it</button>}
      add={{ label: 'New city', onAdd: vi.fn() }}
      onEnterWithNoMatch={onNothing}
      onEscape={onEscape}
    />,
  )
  await open()
  expect(page.getByRole('option').elements()).toEqual([])
  await userEvent.keyboard('{Enter}{Escape}')
  named('button', 'Name it').element().focus()
  await userEvent.keyboard('{Escape}')
  // Enter calls onEnterWithNoMatch in place of onAdd. Escape counts twice, once from the search
  // field and once from the button in the foot, because keepKeys listens on the whole panel. With
  // onEscape given, neither press closes it.
  expect([onNothing.mock.calls.length, onEscape.mock.calls.length]).toEqual([1, 2])
  await expect.element(search).toBeVisible()
})

// Athens moves Porto from index 1 to index 2. The highlight has to follow the row's id, or Enter
// would pick Lisbon, which now has index 1.
test('Enter picks the row that was highlighted, also when others have come before it', async () => {
  const onPick = vi.fn()
  const listed = (names: readonly string[]) => (
    <Cities onPick={onPick} items={names.map((name) => ({ id: name, label: name }))} />
  )
  const { rerender } = await render(listed(CITIES))
  await open()
  await userEvent.keyboard('{ArrowDown}')
  await expect.poll(highlighted).toBe('Porto')
  await rerender(listed(['Athens', ...CITIES]))
  await expect.element(named('option', 'Athens')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  expect(onPick.mock.calls).toEqual([['Porto']])
})

/** Several chosen values, each with a cross. */
function Chosen() {
  const [ids, setIds] = useState(['Ada', 'Eva', 'Ava', 'Eda'])
  // Each chip is drawn with a fresh onRemove over the current ids. When one goes, the next slides
  // under the pointer, which is what the presses below rely on.
  const chips = ids.map((id) => ({ id, label: id, onRemove: () => setIds(ids.filter((other) => other !== id)) }))
  return <Cities multi chips={chips} />
}
const cross = (name: string) => named('button', `Remove ${name}`)

test('a double press takes one chosen value away, and not the next one that comes in its place', async () => {
  await render(<Chosen />)
  await open()
  await doublePress(cross('Ada'))
  await expect.element(cross('Ada')).not.toBeInTheDocument()
  await expect.element(cross('Eva')).toBeVisible()
  await cross('Eva').click()
  await expect.element(cross('Eva')).not.toBeInTheDocument()
})

test('whoever goes on pressing takes one chosen value away after the other', async () => {
  await render(<Chosen />)
  await open()
  // Only the second press does nothing.
  await pressQuickly(cross('Ada'), cross('Eva'), cross('Eva'), cross('Ava'))
  await expect.element(cross('Ava')).not.toBeInTheDocument()
  // The first press removes Ada, the third Eva and the fourth Ava, so Eda alone is left.
  await expect.element(cross('Eda')).toBeVisible()
})

/**
 * Forty rows overflow the list, so going to the last one must scroll. "No. 1" also begins "No. 10"
 * to "No. 19", hence the exact match below.
 */
const NUMBERS = Array.from({ length: 40 }, (_, index) => `No. ${index + 1}`)

type Pick = (choice: string) => void

test.for<[string, lastRow: string, list: (onPick: Pick) => ReactNode]>([
  ['PickOrAdd', '{ArrowUp}', (pick) => <Cities items={NUMBERS.map((id) => ({ id, label: id }))} onPick={pick} />],
  ['OptionCombobox', '{End}', (pick) => <OptionCombobox value="" options={NUMBERS} onChange={pick} ariaLabel="City" />],
  [
    'Select',
    '{End}',
    (pick) => (
      <Select
        value={null}
        options={NUMBERS.map((value) => ({ value, label: value }))}
        onValueChange={pick}
        aria-label="City"
      />
    ),
  ],
])('a long %s that is walked by keys ignores the pointer that lies on it', async ([, lastRow, list]) => {
  const onPick = vi.fn()
  await render(list(onPick))
  await click(page.getByRole('combobox'))
  await page.getByText('No. 1', { exact: true }).hover()
  // The engine sends it once the list has scrolled.
  const moved = new Promise((resolve) => {
    const first = { capture: true, once: true }
    addEventListener('scroll', () => addEventListener('pointermove', resolve, first), first)
  })
  await userEvent.keyboard(lastRow)
  await moved
  // Pressed only after that pointer move has arrived. Had the move taken the highlight, Enter
  // would pick the row under the pointer and not No. 40.
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => onPick.mock.calls).toEqual([['No. 40']])
})
