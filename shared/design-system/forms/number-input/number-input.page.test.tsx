/*
 * Types, presses and composes in a browser page, then checks what the number field and the stepper
 * show, report and leave behind. The table of cases runs through one helper, which mounts a
 * controlled field beside a button, types, reads the field, tabs away and reads it again. One mock
 * gathers the reported values for the whole file, so the helper and the composition test clear it
 * before they start. The tests after the table cover refused letters, values changed by the
 * parent, the stepper's pointer handling and text from an input method.
 */
import { compose } from '@quendal/design-system/layers/testing/composition'
import { pressTo, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { NumberInput, type NumberInputProps, NumberStepper } from '.'

const heard = vi.fn()

/**
 * Feeds each reported number back as the value, as a parent that owns it would. Both props come
 * after the spread, so a case cannot replace them.
 */
function Amount(props: NumberInputProps) {
  const [value, setValue] = useState(props.value)
  return (
    <NumberInput
      aria-label="Amount"
      {...props}
      value={value}
      onValueChange={(next) => {
        heard(next)
        setValue(next)
      }}
    />
  )
}

const field = () => page.getByRole('textbox')
const shown = () => (field().element() as HTMLInputElement).value

async function typed(props: NumberInputProps, keys: string) {
  heard.mockClear()
  const { unmount } = await render(
    <>
      <Amount {...props} />
      <button type="button">After</button>
    </>,
  )
  await field().click()
  await userEvent.keyboard(keys)
  // Read before Tab: leaving the field commits, which may rewrite the text and clear the invalid
  // mark.
  const text = shown()
  const isInvalid = field().element().getAttribute('aria-invalid') === 'true'
  await pressTo('{Tab}', page.getByRole('button'))
  // The calls are gathered after leaving, so they hold what typing told as well as what the commit
  // told.
  const result = { told: heard.mock.calls.flat(), text, isInvalid, left: shown() }
  await unmount()
  return result
}

const TO_TEN = { min: 0, max: 10 }

// Only the keys that a case names are compared. With the range pulled in, 1 is told at once, 12 is
// held back while it is typed, and leaving the field tells 10. Without clamping 12 is told and
// merely marked as invalid.
test.for<[string, NumberInputProps, string, object]>([
  ['a comma before cents', {}, '1,5', { told: [1, 1.5], text: '1,5', left: '1.5' }],
  ['a comma that groups digits', { commitOnBlur: true }, '1,500', { told: [1500], text: '1,500', left: '1500' }],
  ['beyond the range', TO_TEN, '12', { told: [1, 12], isInvalid: true, left: '12' }],
  [
    'pulled into the range',
    { ...TO_TEN, clamp: true },
    '12',
    { told: [1, 10], isInvalid: true, text: '12', left: '10' },
  ],
  ['no number yet', {}, '-', { told: [], text: '-', left: '' }],
  ['emptied', { value: 7 }, '{Backspace}', { told: [undefined], left: '' }],
  ['never empty', { value: 7, clearable: false }, '{Backspace}', { told: [], text: '', left: '7' }],
  ['a tenth more', { value: 0.2, step: 0.1 }, '{ArrowUp}', { told: [0.3], left: '0.3' }],
  ['ten steps at once', { value: 0.3, step: 0.1 }, '{Shift>}{ArrowUp}{/Shift}', { told: [1.3] }],
  ['below nothing', {}, '{ArrowDown}', { told: [-1] }],
  ['only to be read', { ...TO_TEN, clamp: true, value: 12, readOnly: true }, '7', { told: [], left: '12' }],
  ['only when left', { commitOnBlur: true }, '42', { told: [42], text: '42' }],
])('%s', async ([, props, keys, result]) => {
  expect(await typed(props, keys)).toMatchObject(result)
})

// The caret stands between 1 and 5 when the letter is refused. As it stays there, the 2 that
// follows makes 125 and not 152, and also takes the refusal mark away.
test('a refused letter says so, and leaves the caret where the next digit belongs', async () => {
  await render(<Amount value={15} />)
  await field().click()
  await userEvent.keyboard('{Home}{ArrowRight}a')
  await expect.element(field()).toHaveAttribute('title', 'Numbers only')
  await userEvent.keyboard('2')
  expect([shown(), field().element().hasAttribute('data-rejected-key')]).toEqual(['125', false])
})

// There is no change handler here, so the value moves only with `rerender`. A lone minus survives
// the change to no value because the field has focus, but gives way to 8.
test('a value from outside replaces what is typed, but not the beginning of a number', async () => {
  const { rerender } = await render(<NumberInput value={5} />)
  await field().click()
  await userEvent.keyboard('{Backspace}-')
  await rerender(<NumberInput value={undefined} />)
  expect(shown()).toBe('-')
  await rerender(<NumberInput value={8} />)
  expect(shown()).toBe('8')
})

function Copies() {
  const [copies, setCopies] = useState(2)
  return <NumberStepper aria-label="Copies" value={copies} onChange={setCopies} max={99} min={1} />
}

test('a stepper steps once for a mouse, a finger and a screen reader, and not for a scroll', async () => {
  await render(<Copies />)
  const increase = page.getByRole('button', { name: 'Increase' })
  await field().click()
  await increase.click()
  expect(shown()).toBe('3')
  await expect.element(field()).toHaveFocus()
  // A touch press that is cancelled stands for the start of a scroll: no click follows, so nothing
  // may step. The bare `click()` after it has no press at all and steps once.
  sendPointer(increase, 'pointerdown', { pointerType: 'touch', pointerId: 7 })
  sendPointer(increase, 'pointercancel', { pointerType: 'touch', pointerId: 7 })
  expect(shown()).toBe('3')
  ;(increase.element() as HTMLElement).click()
  await expect.poll(shown).toBe('4')
  await userEvent.keyboard('{Control>}a{/Control}150')
  expect(shown()).toBe('99')
  // An emptied field means the fallback 0, which the least value then raises to 1.
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}{Enter}')
  expect(shown()).toBe('1')
})

// Each row holds the texts on the way, the text at the end, what the field is left with and what
// was told. Refused or given up text brings back 15 and tells nothing; wide digits stay as typed
// and are told as 12.
test.for([
  [['´', 'é'], 'é', '15', []],
  [['´', ''], 'é', '15', []],
  [['´', ''], '', '15', []],
  [['１', '１２'], '１２', '１２', [12]],
] as const)('composed over a number: %j, at last "%s", leaves %s', async ([texts, composed, left, told]) => {
  heard.mockClear()
  await render(<Amount value={15} />)
  await field().click()
  compose(field(), texts, composed)
  // Polled, since the field judges composed text in a timer after the composition has ended.
  await expect.poll(() => [shown(), heard.mock.calls.flat()]).toEqual([left, told])
})
