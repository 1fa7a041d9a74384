/*
 * Works both list fields by pointer and keyboard, each inside a small parent that holds the value.
 * The tests check which rows remain, when a row is marked as not rising, and where the focus goes
 * when rows are removed.
 */
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { NumberListInput, NumberPairListInput, type NumberPairListInputProps } from '.'

const onChange = vi.fn()

function Levels({ start }: { start: number[] }) {
  const [value, setValue] = useState(start)
  return <NumberListInput aria-label="Levels" rising min={0} max={30} value={value} onChange={setValue} />
}

test('a list is extended and shortened by key, and keeps a row that does not rise', async () => {
  await render(<Levels start={[10, 20]} />)
  const shown = () =>
    page
      .getByRole('textbox')
      .elements()
      .map((field) => (field as HTMLInputElement).value)
  // The next number after 10 and 20 is 30. That is the most allowed, so adding is switched off.
  await click(button('Add to Levels'))
  await expect.poll(shown).toEqual(['10', '20', '30'])
  await expect.element(button('Add to Levels')).toHaveAttribute('aria-disabled', 'true')
  await click(named('textbox', 'Levels 3'))
  await userEvent.keyboard('{Control>}a{/Control}5{Enter}')
  await expect.element(button('Levels 3: not above the row before')).toBeVisible()
  await click(button('Remove the last of Levels'))
  // The click has left the focus on the button. The first Enter takes 20 away; the second finds a
  // single row and must change nothing.
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.poll(shown).toEqual(['10'])
  await expect.element(button('Remove the last of Levels')).toHaveFocus()
})

/**
 * The given props are spread last, so that a rerender can switch `clamp` off while the points in
 * state stay.
 */
function Curve(props: Partial<NumberPairListInputProps>) {
  const [value, setValue] = useState<NumberPairListInputProps['value']>([
    [1, 0],
    [3, 5],
  ])
  return (
    <NumberPairListInput
      aria-label="Curve"
      xLabel="Time"
      yLabel="Height"
      xRange={{ min: 0, max: 10 }}
      yRange={{ min: 0, max: 10 }}
      value={value}
      onChange={(next) => {
        onChange(next)
        setValue(next)
      }}
      {...props}
    />
  )
}

test('a point stays between its neighbours, and the keyboard stays when one goes', async () => {
  const { rerender } = await render(<Curve />)
  await click(named('textbox', 'Time 2'))
  await userEvent.keyboard('{Control>}a{/Control}0{Enter}')
  // The first point is at 1 and two decimals are kept, so the typed 0 is pulled up to 1.01.
  await expect.element(named('textbox', 'Time 2')).toHaveValue('1.01')
  await rerender(<Curve clamp={false} />)
  await click(named('textbox', 'Time 2'))
  await userEvent.keyboard('{Control>}a{/Control}0{Enter}')
  await expect.element(button('Time 2: not above the row before')).toBeVisible()
  await click(button('Remove point 2'))
  await expect.element(button('Remove point 1')).toHaveFocus()
  // The mock gets the whole list that remains, not the point that went.
  expect(onChange).toHaveBeenLastCalledWith([[1, 0]])
})
