/*
 * Checks the command menu in a browser through what a user meets: roles, focus, the highlighted
 * row and the scroll position. The tests cover the palette, rows that share a name, numeric
 * values, rows with addresses, focus after a press, lists that change and scrolling. Highlights
 * and deferred callbacks settle after the event that causes them, so they are polled rather than
 * read once.
 */
import { InsidePopoverContext } from '@quendal/design-system/layers'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import {
  Command,
  CommandDialog,
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
  CommandShortcut,
} from '.'

const option = (name: string) => page.getByRole('option', { name })
/**
 * Gives the positions of all selected rows, so that a missing or a doubled highlight shows up as
 * `[]` or as two numbers.
 */
const highlighted = () =>
  page
    .getByRole('option')
    .elements()
    .flatMap((row, index) => (row.ariaSelected === 'true' ? [index] : []))

// Puts `window.open` back after the test that replaces it.
afterEach(() => void vi.restoreAllMocks())

test('a palette has a name, finds a command and runs it; Enter on its close button runs nothing', async () => {
  const [ran, onOpenChange] = [vi.fn(), vi.fn()]
  // The outer context claims a popover, which would make a `Command` a picker by default. The
  // palette must still come out as a panel, hence the check for no picker list below.
  await render(
    <InsidePopoverContext value>
      <CommandDialog open onOpenChange={onOpenChange}>
        <CommandInput />
        <CommandList>
          <CommandEmpty>Nothing</CommandEmpty>
          <CommandItem onSelect={ran}>New page</CommandItem>
          <CommandItem onSelect={ran}>
            <svg /> Duplicate
          </CommandItem>
        </CommandList>
      </CommandDialog>
    </InsidePopoverContext>,
  )
  await expect.element(page.getByRole('dialog', { name: 'Commands' })).toBeVisible()
  await expect.element(page.getByRole('combobox')).toHaveFocus()
  expect(document.querySelector('[data-orvek-picker-list]')).toBeNull()
  await expect.element(option('Duplicate')).toBeInViewport({ ratio: 1 })
  // "dup" leaves one match. Its callback gets "Duplicate" without the icon or the space before the
  // word.
  await userEvent.keyboard('dup{Enter}')
  await expect.poll(() => ran.mock.calls).toEqual([['Duplicate']])

  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('button', { name: 'Close' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  // Enter closes through the button alone: one call with `false`, and the command's count stays at
  // one.
  expect(onOpenChange.mock.calls).toEqual([[false]])
  expect(ran).toHaveBeenCalledOnce()
})

test('a shortcut shows in whole, or not at all where the name needs its room', async () => {
  // The same row at two widths: 20rem has room for both texts, 11rem only for the name.
  const menu = (width: string) => (
    <Command style={{ width }}>
      <CommandList>
        <CommandItem>
          Duplicate project <CommandShortcut>Ctrl+D</CommandShortcut>
        </CommandItem>
      </CommandList>
    </Command>
  )
  const shortcut = page.getByText('Ctrl+D')
  const { rerender } = await render(menu('20rem'))
  await expect.element(shortcut).toBeInViewport({ ratio: 0.9 })
  await rerender(menu('11rem'))
  await expect.element(shortcut).not.toBeInViewport({ ratio: 0.1 })
  const name = page.getByText('Duplicate project', { exact: true }).element()
  // Equal widths mean that the name is not cut off, so it is the shortcut that gave way.
  expect(name.scrollWidth).toBe(name.clientWidth)
})

// Runs once with the highlight kept by the menu and once with the caller holding it. In the second
// case the caller knows only the text "Mara", which fits two rows.
test.for([false, true])('two rows of one name are two rows (the caller holds the highlight: %s)', async (held) => {
  const ran: string[] = []
  // Matches by case, so "M" finds both rows named Mara but not Omar.
  const filter = vi.fn((value: string, search: string) => Number(value.includes(search)))
  function People() {
    const [value, setValue] = useState('Mara')
    return (
      <Command filter={filter} {...(held && { value, onValueChange: setValue })}>
        <CommandInput autoFocus />
        <CommandList>
          {['Mara', 'Omar', 'Mara'].map((name, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the names repeat on purpose.
            <CommandItem key={index} value={name} onSelect={(text) => ran.push(`${text} ${index}`)}>
              {name}
            </CommandItem>
          ))}
        </CommandList>
      </Command>
    )
  }
  await render(<People />)
  await expect.poll(highlighted).toEqual([0])
  // Two steps from row 0 pass Omar and must stop at the second Mara, not jump back to its twin.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  await expect.poll(highlighted).toEqual([2])
  // Enter runs row 2, as the index in "Mara 2" proves; the typed letter then leaves two rows.
  await userEvent.keyboard('{Enter}M')
  await expect.poll(() => ran).toEqual(['Mara 2'])
  expect(page.getByRole('option').elements()).toHaveLength(2)
  // The filter is given plain names, even for the twin, so a caller's filter need not know how
  // rows are told apart.
  expect(new Set(filter.mock.calls.map(([value]) => value))).toEqual(new Set(['Mara', 'Omar']))
})

// The held 42 matches the row at index 1 by its text, and the callback receives the string "42".
test("a record's number serves as a row's text and as the highlight", async () => {
  const selected = vi.fn()
  await render(
    <Command value={42}>
      <CommandInput autoFocus />
      <CommandList>
        <CommandItem value={7}>Order</CommandItem>
        <CommandItem value={42} onSelect={selected}>
          Invoice
        </CommandItem>
      </CommandList>
    </Command>,
  )
  await expect.poll(highlighted).toEqual([1])
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => selected.mock.calls).toEqual([['42']])
})

test('a plain press selects a row with an address; only a live, harmless address opens in a new tab', async () => {
  // The stub keeps a real tab from opening and returns an object, as a successful call would.
  const opened = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  const selected = vi.fn()
  await render(
    <Command>
      <CommandList>
        <CommandItem href="#plan" onSelect={selected}>
          Plan
        </CommandItem>
        <CommandItem href={' java\tscript:alert(1)'}>Script</CommandItem>
        <CommandItem href="#off" disabled>
          Off
        </CommandItem>
      </CommandList>
    </Command>,
  )
  // Browsers ignore the leading space and the tab in the second address, so it still counts as a
  // script address and gets no link. The disabled row gets none either.
  expect([...document.querySelectorAll('a[role=option]')].map((link) => link.getAttribute('href'))).toEqual(['#plan'])
  for (const name of ['Plan', 'Script', 'Off']) {
    // Button 1 is the middle one and 2 the right one. Of the six events, only the middle press on
    // Plan may open a tab.
    for (const button of [1, 2])
      option(name)
        .element()
        .dispatchEvent(new MouseEvent('auxclick', { button, bubbles: true, cancelable: true }))
  }
  expect(opened.mock.calls).toEqual([['#plan', '_blank']])

  await page.getByText('Plan').click()
  await expect.poll(() => selected.mock.calls).toEqual([['Plan']])
  // An empty hash shows that the link itself did not navigate; the press only selected the row.
  expect(location.hash).toBe('')
})

test('a press on a heading or a switched-off row leaves the keyboard in the search field', async () => {
  await render(
    <Command>
      <CommandInput autoFocus />
      <CommandList>
        <CommandGroup heading="People">
          <CommandItem disabled>Mara</CommandItem>
          <CommandItem>
            Omar <button type="button">Call</button>
          </CommandItem>
        </CommandGroup>
      </CommandList>
    </Command>,
  )
  await expect.element(page.getByRole('combobox')).toHaveFocus()
  // None of these texts lies in a control of its own, so `Command` cancels the mouse press before
  // it can move the focus.
  for (const text of ['People', 'Mara', 'Omar']) {
    await page.getByText(text).click()
    await expect.element(page.getByRole('combobox')).toHaveFocus()
  }
  // The button can take the focus itself, so this press is let through.
  await page.getByRole('button').click()
  await expect.element(page.getByRole('button')).toHaveFocus()
})

test('rows that arrive late are lit again: the one that was, else the first', async () => {
  const selected = vi.fn()
  // Each answer is paired with the rows that should be lit. Ada moves from 0 to 1 and the
  // highlight follows; once she is gone, or after an empty list, the first row is lit.
  const answers: [names: string[], lit: number[]][] = [
    [['Ada', 'Ben', 'Cy'], [0]],
    [['Zoe', 'Ada', 'Ben'], [1]],
    [['Dora', 'Eli', 'Fay'], [0]],
    [[], []],
    [['Gus', 'Hal'], [0]],
  ]
  // The key holds the answer's number, so even Ada gets a new row each time and the highlight has
  // to be found again by text. Filtering is off because the caller decides which rows are shown.
  const found = (answer: number) => (
    <Command shouldFilter={false}>
      <CommandInput autoFocus />
      <CommandList>
        {answers[answer]?.[0].map((name) => (
          <CommandItem key={`${answer} ${name}`} onSelect={selected}>
            {name}
          </CommandItem>
        ))}
      </CommandList>
    </Command>
  )
  // Index -1 finds no answer, so the menu starts without rows.
  const { rerender } = await render(found(-1))
  for (const [answer, [, lit]] of answers.entries()) {
    await rerender(found(answer))
    await expect.poll(highlighted).toEqual(lit)
  }
  // Proves that the lit row is also the one Enter runs.
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => selected.mock.calls).toEqual([['Gus']])
})

test('a menu drawn below the fold leaves the page where it is; the arrow keys may move it', async () => {
  // A 25rem spacer inside a 10rem box puts the whole menu out of sight at the start.
  await render(
    <div data-testid="page" className="h-40 overflow-auto">
      <div className="h-100" />
      <Command>
        <CommandInput />
        <CommandList>
          <CommandGroup heading="People">
            <CommandItem>Mara</CommandItem>
            <CommandItem>Omar</CommandItem>
          </CommandGroup>
        </CommandList>
      </Command>
    </div>,
  )
  await expect.poll(highlighted).toEqual([0])
  // Waits a frame, so that a scroll following the first highlight would have happened before the
  // check.
  await new Promise((resolve) => requestAnimationFrame(resolve))
  const box = page.getByTestId('page').element()
  expect(box.scrollTop).toBe(0)
  // Focusing a field normally scrolls it into view; with that off, any later movement comes from
  // the arrow key.
  page.getByRole('combobox').element().focus({ preventScroll: true })
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(option('Omar')).toBeInViewport({ ratio: 1 })
  expect(box.scrollTop).toBeGreaterThan(0)
})
