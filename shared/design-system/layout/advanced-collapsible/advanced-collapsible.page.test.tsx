/*
 * Runs the collapsible card in a real browser and checks that its one body outlives being closed
 * and moved. The first test types into the body, closes and opens the section, then takes it to
 * full screen and back, and expects the text to be kept. The second follows the copy button from
 * an empty body to a filled one, then the save button and the dialog's title.
 */
import { Select } from '@quendal/design-system/control-select'
import { atRest, button, click, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AdvancedCollapsible, type AdvancedCollapsibleProps } from '.'

/**
 * The textarea has no state behind it, so its text would be lost if the element were made anew.
 */
function Notes(props: Partial<AdvancedCollapsibleProps>) {
  const [size, setSize] = useState('Small')
  return (
    <AdvancedCollapsible title="Notes" {...props}>
      <textarea aria-label="Note" />
      <Select
        aria-label="Size"
        value={size}
        onValueChange={setSize}
        options={['Small', 'Large'].map((value) => ({ value, label: value }))}
      />
    </AdvancedCollapsible>
  )
}

const note = () => named('textbox', 'Note')

test('what is typed stays when the section closes, and when it is shown full screen and back', async () => {
  const onStateChange = vi.fn()
  const { container } = await render(<Notes onStateChange={onStateChange} />)
  await click(note())
  await userEvent.keyboard('abc')
  await click(button('Notes'))
  await expect.poll(() => note().query()).toBeNull()
  await click(button('Notes'))
  await expect.element(note()).toHaveValue('abc')
  // The section starts open, which is not reported: the first press gives false, the second true.
  expect(onStateChange.mock.calls).toEqual([[false], [true]])

  await atRest(button('Expand to full screen'))
  // Taken before the body leaves, to show below that the page does not shrink meanwhile.
  const height = container.clientHeight
  await click(button('Expand to full screen'))
  const dialog = named('dialog', 'Notes')
  await click(dialog.getByRole('textbox'))
  expect([container.querySelector('textarea'), container.clientHeight]).toEqual([null, height])
  await userEvent.keyboard('d')
  // What the body opens lies over the dialog, and leaves it open.
  await click(dialog.getByRole('combobox'))
  await click(named('menuitemradio', 'Large'))
  await expect.element(dialog.getByRole('combobox')).toHaveTextContent('Large')
  await click(dialog.getByRole('button', { name: 'Exit full screen' }))
  await expect.poll(() => page.getByRole('dialog').query()).toBeNull()
  await expect.element(note()).toHaveValue('abcd')
})

test('the text is copied as it is seen, and an empty one is not', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  onTestFinished(() => void vi.restoreAllMocks())
  const onCopy = vi.fn()
  const section = (text: string) => (
    <AdvancedCollapsible title={<b>Notes</b>} onCopy={onCopy} onSave={() => {}}>
      {text && (
        <>
          <p>{text}</p>
          <p>Two</p>
        </>
      )}
    </AdvancedCollapsible>
  )
  // An empty string as children leaves the body without text, so the copy stops before the
  // clipboard.
  const { rerender } = await render(section(''))
  await click(button('Copy to clipboard'))
  expect(writeText).not.toHaveBeenCalled()
  await rerender(section('One'))
  await expect.element(page.getByText('One')).toBeVisible()
  // Each poll presses the button again, until a write has been seen.
  const copied = () => {
    ;(button('Copy to clipboard').element() as HTMLElement).click()
    return writeText
  }
  await expect.poll(copied).toHaveBeenCalled()
  // innerText parts the two paragraphs with line breaks, where textContent would give OneTwo.
  expect(writeText.mock.calls[0]?.[0].split(/\n+/)).toEqual(['One', 'Two'])
  await expect.poll(() => onCopy.mock.calls.length).toBe(1)
  await click(button('Save'))
  await expect.element(button('Saved!')).toHaveAttribute('aria-disabled', 'true')
  // The title is an element and not text, so the dialog takes the name Content.
  await click(button('Expand to full screen'))
  await expect.element(named('dialog', 'Content')).toBeVisible()
})
