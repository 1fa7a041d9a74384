import { readTypedNumber } from '@quendal/records-ui/typed-values/typed-number'
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { show } from '../../testing/in-page'
import { keepPastedNumbersApart } from './pasted-columns'

test.for([
  ['100\r\n200\r\n', 'decimal', '100; 200'],
  ['12\t500', 'numeric', '12; 500'],
  // The engine pastes these by itself, which it does for real pastes alone.
  ['1’250.50\r\n', 'decimal', ''],
  ['Käthi\r\nGino', 'text', ''],
] as const)('%j that is brought into a field for a %s is written as "%s"', async ([text, inputMode, written]) => {
  onTestFinished(keepPastedNumbersApart())
  await show(<input aria-label="Amount" inputMode={inputMode} />)
  const field = page.getByRole('textbox', { name: 'Amount' }).element() as HTMLInputElement
  field.focus()
  for (const inputType of ['insertFromPaste', 'insertFromDrop']) {
    field.value = ''
    const input = new InputEvent('beforeinput', { inputType, data: text, bubbles: true, cancelable: true })
    const goesOn = field.dispatchEvent(input)
    expect([field.value, goesOn]).toEqual([written, written === ''])
    expect(readTypedNumber(field.value)).toBeUndefined()
  }
})
