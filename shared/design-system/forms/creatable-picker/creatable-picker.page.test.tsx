/*
 * Drives the picker in a real browser, by keys and clicks, through a small stateful host that
 * starts with two options and "Food" chosen. The tests follow one path: open, type, pick or
 * create, then see what the trigger, the search field and the messages say. The last ones hold a
 * creation back or let it fail, to see what is left afterwards.
 */
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CreatablePicker, type CreatablePickerProps } from '.'

const trigger = named('combobox', 'Category')
const search = page.getByPlaceholder('Search or add a category…')

/**
 * `props` is spread last, so a test can replace `onCreate` or `onSelect` and thereby cut the state
 * kept here out of the loop.
 */
function Categories(props: Partial<CreatablePickerProps>) {
  const [names, setNames] = useState(['Food', 'Rent'])
  const [value, setValue] = useState('Food')
  return (
    <CreatablePicker
      noun="category"
      placeholder="Category"
      value={value}
      options={names.map((name) => ({ value: name, label: name }))}
      onSelect={setValue}
      onCreate={async (name) => {
        // The new name must join the options, since the trigger shows a value only when an option
        // has it; otherwise the placeholder would come back.
        setNames([...names, name])
        return name
      }}
      {...props}
    />
  )
}

test('an option is found, and one is created, by keys alone', async () => {
  await render(<Categories />)
  await userEvent.keyboard('{Tab}')
  await pressTo('{Enter}', search)
  // "ren" matches "Rent", so this Enter picks the row and creates nothing.
  await userEvent.keyboard('ren{Enter}')
  await expect.element(trigger).toHaveTextContent('Rent')
  await expect.element(trigger).toHaveFocus()

  await pressTo('{Enter}', search)
  // "food" names the option "Food" in another letter case, so the button offers no "Create
  // “food”".
  await pressTo('food{Tab}', button('Add a category…'))
  await pressTo('{Shift>}{Tab}{/Shift}', search)
  // Tabbing back into the field selects its text, so the typing replaces "food" instead of adding
  // to it.
  await pressTo('food trucks{Tab}', button('Create “food trucks”'))
  await userEvent.keyboard('{Enter}')
  await expect.element(trigger).toHaveTextContent('food trucks')
})

test('Enter on a name that nothing matches creates it', async () => {
  await render(<Categories />)
  await click(trigger)
  await userEvent.keyboard('Cars{Enter}')
  await expect.element(trigger).toHaveTextContent('Cars')
})

test('a creation says what it lacks, and why it failed', async () => {
  // Rejects the first call only.
  const onCreate = vi.fn().mockRejectedValueOnce(new Error('Ask an owner first.'))
  await render(<Categories onCreate={onCreate} />)
  await click(trigger)
  await click(button('Add a category…'))
  await expect.element(search).toHaveFocus()
  await expect
    .element(page.getByRole('status'))
    .toHaveTextContent('Type the name of the category you want to add — then this creates it.')
  await userEvent.keyboard('Cars')
  await expect.element(page.getByRole('status')).not.toBeInTheDocument()
  await pressTo('{Tab}', button('Create “Cars”'))
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ask an owner first.')
  await expect.element(search).toHaveValue('Cars')
  // The button was pressed, yet the search field has the focus, so the name can be mended at once.
  await expect.element(search).toHaveFocus()
  expect(onCreate.mock.calls).toEqual([['Cars']])
})

// The first opening is closed while its promise is pending, and a second is under way when it
// settles.
test.for(['ends well', 'fails'] as const)('a creation that %s late leaves a newer opening alone', async (how) => {
  const toasts = recordToasts()
  const creation = Promise.withResolvers<string>()
  const onSelect = vi.fn()
  await render(<Categories onCreate={() => creation.promise} onSelect={onSelect} />)
  await click(trigger)
  await userEvent.keyboard('Cars')
  await click(button('Create “Cars”'))
  await pressTo('{Escape}', trigger)
  await pressTo('{Enter}', search)
  await userEvent.keyboard('Fo')

  if (how === 'fails') {
    creation.reject(new Error('Ask an owner first.'))
    await expect
      .poll(() => toasts)
      .toMatchObject([['error', 'Could not add “Cars”', { description: 'Ask an owner first.' }]])
  } else {
    creation.resolve('cars')
    // The value that `onCreate` answers is picked, "cars", not the typed "Cars".
    await expect.poll(() => onSelect.mock.calls).toEqual([['cars']])
  }
  await expect.element(button('Create “Fo”')).toBeEnabled()
  await expect.element(search).toHaveValue('Fo')
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
})
