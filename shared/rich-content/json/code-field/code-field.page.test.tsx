/*
 * Drives the code field in a real browser, and checks apart from it how the smallest change
 * between two texts is found. Most tests type through real keys and then read either the drawn
 * lines or what `onChange` was given. An owner with state of its own stands in where text must
 * travel out of the field and back in.
 */
import { Text } from '@codemirror/state'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CodeField, type CodeFieldProps } from '.'
import { changeBetween } from './text-change'

const field = () => page.getByRole('textbox', { name: 'Code' })
/**
 * Reads the lines that are drawn, and a long text is drawn only in part, so this suits short
 * texts.
 */
const text = () => [...field().element().querySelectorAll('.cm-line')].map((line) => line.textContent).join('\n')
const focus = () => (field().element() as HTMLElement).focus()

// The common start is matched before the common end: from "aaa" to "aa" the first two letters
// stay, and the cut is 2 to 3, not 0 to 1.
test.for([
  ['abc', 'abXc', { from: 2, to: 2, insert: 'X' }],
  ['aaa', 'aa', { from: 2, to: 3, insert: '' }],
  ['', 'a', { from: 0, to: 0, insert: 'a' }],
  ['one', 'two', { from: 0, to: 3, insert: 'two' }],
  ['a\nb\n', 'a\nb\n', undefined],
  ['a\nb\nc', 'a\nc', { from: 2, to: 4, insert: '' }],
  ['a\nc', 'a\nb\nc', { from: 2, to: 2, insert: 'b\n' }],
  ['one\ntwo\nthree', 'one\ntoo\nthree', { from: 5, to: 6, insert: 'o' }],
] as const)('from %j to %j only what differs is changed', ([before, after, change]) => {
  expect(changeBetween(Text.of(before.split('\n')), after)).toEqual(change)
})

/**
 * Hands every typed text back as `value`, which the field has to recognise as its own. The button
 * changes the text from outside.
 */
function Owned(props: Omit<CodeFieldProps, 'value'> & { start: string }) {
  const [value, setValue] = useState(props.start)
  return (
    <>
      <button type="button" onClick={() => setValue(`# first\n${value}`)}>
        Change
      </button>
      <CodeField ariaLabel="Code" {...props} value={value} onChange={setValue} />
    </>
  )
}

test('a change from outside keeps the caret and what can be undone', async () => {
  await render(<Owned start="a = 1" language="python" />)
  await expect.element(field()).toBeVisible()
  focus()
  await userEvent.keyboard('{End}2')
  ;(page.getByRole('button', { name: 'Change' }).element() as HTMLElement).click()
  await expect.poll(text).toBe('# first\na = 12')
  // A click made by script moves no focus, so this key still reaches the field. The caret has
  // moved along by the eight characters put in before it.
  await userEvent.keyboard('3')
  expect(text()).toBe('# first\na = 123')
  // On a slow computer the two keys are undone one by one.
  await userEvent.keyboard('{Control>}zz{/Control}')
  // The outside change is kept out of the undo history, so its line stays while 2 and 3 go.
  expect(text()).toBe('# first\na = 1')
})

test('line breaks of any kind are one each', async () => {
  const onChange = vi.fn()
  await render(<CodeField ariaLabel="Code" value={'select 1\r\nfrom a\r\nwhere b'} onChange={onChange} />)
  await expect.element(field()).toBeVisible()
  focus()
  await userEvent.keyboard('x')
  expect(onChange.mock.calls).toEqual([['xselect 1\nfrom a\nwhere b']])
})

test('it says what is wrong with JSON, but not with an empty text', async () => {
  const { container } = await render(<Owned start="{" language="json" minRows={3} />)
  const message = page.getByRole('status')
  await expect.element(message).toHaveTextContent('JSON error: The text ends too early (line 1, column 2)')
  focus()
  await userEvent.keyboard('{End}{Backspace}')
  await expect.element(message).not.toBeInTheDocument()
  // Three lines and the frame.
  const box = container.querySelector('[data-code-field=json] > div')
  // 4.778 rem, about 76.45 pixels, give or take half a pixel.
  expect(box?.getBoundingClientRect().height).toBeCloseTo((3 * 0.8125 * 1.55 + 1) * 16, 0)
})

test('a long text is handed over when the person pauses, and at once on leaving or closing', async () => {
  const onChange = vi.fn()
  const onTyping = vi.fn()
  // 280,000 characters, above the 200,000 up to which each change is handed over at once.
  const long = 'a line\n'.repeat(40_000)
  const { unmount } = await render(<CodeField ariaLabel="Code" value={long} onChange={onChange} onTyping={onTyping} />)
  await expect.element(field()).toBeVisible()
  focus()
  await userEvent.keyboard('x')
  await expect.poll(() => onChange.mock.calls.length).toBe(1)
  await userEvent.keyboard('y')
  ;(field().element() as HTMLElement).blur()
  await expect.poll(() => onChange.mock.lastCall).toEqual([`xy${long}`])
  // Once for x and once for y: handing over ends a stretch of typing, so the next key starts
  // another.
  expect(onTyping).toHaveBeenCalledTimes(2)
  focus()
  await userEvent.keyboard('z')
  await unmount()
  // Closing hands over the z without the pause, which makes three typed characters.
  expect(onChange.mock.lastCall?.[0]).toHaveLength(long.length + 3)
})
