/*
 * Drives both forms of IconSelect in a browser. A press with Control has to open the item's page,
 * a later plain click has to choose as usual, and typing has to filter the searchable list.
 */
import { atRest, button, click, named, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { IconSelect } from '.'

const ITEMS = [
  { id: '1', value: 'a', label: 'Apples', href: 'https://apples.example/' },
  { id: '2', value: 'p', label: 'Pears', href: 'javascript:alert(1)' },
]

test.for([true, false])(
  'a press with Control opens the page of an item, and the next choice counts: searchable %s',
  async (searchable) => {
    // The stub records the address and keeps the browser from really opening a tab.
    const opened = vi.spyOn(window, 'open').mockReturnValue(null)
    const onValueChange = vi.fn()
    await render(<IconSelect items={ITEMS} icon="☆" ariaLabel="Fruit" {...{ searchable, onValueChange }} />)
    // The searchable form is closed behind an ordinary button, the other behind a combobox, so the
    // role to look for differs.
    const trigger = searchable ? button('Fruit') : named('combobox', 'Fruit')
    await click(trigger)
    const apples = await atRest(named('option', 'Apples'))
    sendPointer(apples, 'pointerdown', { ctrlKey: true })
    expect(opened.mock.calls.map(([address]) => new URL(String(address)).host)).toEqual(['apples.example'])
    // Only the searchable list closes on such a press, which is why it alone is opened again
    // before the next choice.
    if (searchable) {
      // The press ends on a list that is already fading out.
      const row = apples.query() as HTMLElement | null
      row?.click()
      await expect.poll(() => page.getByRole('option').elements()).toEqual([])
      expect(onValueChange).not.toHaveBeenCalled()
      await click(trigger)
    }
    await click(named('option', 'Pears'))
    // A single call with "p" shows that opening the list again lets clicks choose once more.
    await expect.poll(() => onValueChange.mock.calls).toEqual([['p']])
    vi.restoreAllMocks()
  },
)

test('the searchable list narrows to what is typed', async () => {
  await render(<IconSelect items={ITEMS} icon="☆" searchable />)
  await click(button('Choose an option'))
  await userEvent.keyboard('pear')
  await expect.poll(() => page.getByRole('option').elements().length).toBe(1)
  await userEvent.keyboard('x')
  await expect.element(page.getByText('No results found.')).toBeVisible()
})
