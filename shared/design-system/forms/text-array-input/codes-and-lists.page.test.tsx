import { DigitCodeInput, type DigitCodeInputProps } from '@quendal/design-system/digit-code-input'
import { compose } from '@quendal/design-system/layers/testing/composition'
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TextArrayInput } from '.'

const [onChange, onComplete] = [vi.fn(), vi.fn()]
beforeEach(() => void vi.clearAllMocks())

function paste(text: string): void {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  const event = new Event('paste', { bubbles: true, cancelable: true })
  document.activeElement?.dispatchEvent(Object.assign(event, { clipboardData }))
}

const items = () =>
  page
    .getByRole('listitem')
    .elements()
    .map((item) => item.textContent)

test('typed, left and pasted texts become items, and the keyboard stays when one goes', async () => {
  const submitted = vi.fn()
  await render(
    <form onSubmit={submitted}>
      <TextArrayInput aria-label="Tags" />
      <input aria-label="Next" />
    </form>,
  )
  expect(items()).toEqual(['None Added'])
  await click(named('textbox', 'Tags'))
  await userEvent.keyboard('a, b{Enter}a{Enter}c')
  // The whole window loses the keyboard.
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  named('textbox', 'Tags')
    .element()
    .dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
  hasFocus.mockRestore()
  await expect.element(named('textbox', 'Tags')).toHaveValue('c')
  await click(named('textbox', 'Next'))
  await expect.poll(items).toEqual(['a', 'b', 'c'])
  await click(named('textbox', 'Tags'))
  await userEvent.keyboard('d')
  paste('1\ne\nf')
  await expect.poll(items).toEqual(['a', 'b', 'c', 'd1', 'e', 'f'])
  ;(button('Remove f').element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Remove e')).toHaveFocus()
  expect(submitted).not.toHaveBeenCalled()
})

function Code({ start = '', ...props }: Partial<DigitCodeInputProps> & { start?: string }) {
  const [value, setValue] = useState(start)
  return (
    <DigitCodeInput
      label="Code"
      value={value}
      onChange={(next) => {
        onChange(next)
        setValue(next)
      }}
      onComplete={onComplete}
      {...props}
    />
  )
}

test('only digits are taken, and the active box is the next one', async () => {
  await render(<Code />)
  await click(named('textbox', 'Code'))
  await userEvent.keyboard('a1b2')
  await expect.element(named('textbox', 'Code')).toHaveValue('12')
  const boxes = [...document.querySelectorAll('[data-digit-box]')]
  expect(boxes.findIndex((box) => box.matches('[data-active]'))).toBe(2)
})

test.for([
  ['', {}, '123 456', '123456'],
  ['1234', {}, '56', '123456'],
  ['123456', { invalid: true }, '78', '78'],
  ['12', { busy: true }, '3456', undefined],
  ['123456', {}, '7', undefined],
] as const)('"%s" %o, then "%s" is pasted', async ([start, props, pasted, code]) => {
  await render(<Code start={start} {...props} />)
  await click(named('textbox', 'Code'))
  paste(pasted)
  expect(onChange.mock.calls).toEqual(code === undefined ? [] : [[code]])
  expect(onComplete.mock.calls).toEqual(code?.length === 6 ? [[code]] : [])
})

test('a code is complete when its composition has ended, and takes the digits of any script', async () => {
  await render(<Code />)
  await click(named('textbox', 'Code'))
  compose(named('textbox', 'Code'), ['１２３４５', '１２３４５６'])
  expect(onComplete).not.toHaveBeenCalled()
  await expect.poll(() => onComplete.mock.calls).toEqual([['123456']])
  expect(onChange.mock.calls).toEqual([['123456']])
})

test('a digit lands where the mark is, also after an arrow key', async () => {
  await render(<Code start="123" />)
  await click(named('textbox', 'Code'))
  await userEvent.keyboard('{Home}4{ArrowLeft}{ArrowLeft}5')
  await expect.element(named('textbox', 'Code')).toHaveValue('12345')
})
