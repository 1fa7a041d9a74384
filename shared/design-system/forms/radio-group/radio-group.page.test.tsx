import { pressTo } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RadioGroup, RadioGroupItem, RadioList } from '.'

const OPTIONS = [
  { value: 'a', label: 'Apples', hint: 0 },
  { value: 'b', label: 'Pears', hint: '', disabled: true },
  { value: 'c', label: 'Plums' },
]

function Fruit() {
  const [fruit, setFruit] = useState<string>()
  return <RadioList aria-label="Fruit" options={OPTIONS} value={fruit} onChange={setFruit} />
}

test('a press anywhere on a row chooses it, unless it is off; the arrows move the choice', async () => {
  const { container } = await render(<Fruit />)
  const chosen = () => container.querySelector('[data-selected]')?.textContent
  await page.getByText('Plums').click()
  await expect.poll(chosen).toBe('Plums')
  await page.getByText('Pears').click()
  expect(chosen()).toBe('Plums')
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}')
  await pressTo('{ArrowDown}', page.getByRole('radio', { name: /Apples/ }))
  await expect.poll(chosen).toBe('Apples0')
})

test('an arrow key that is let go before the keyboard has moved chooses all the same', async () => {
  await render(<Fruit />)
  const plums = page.getByRole('radio', { name: 'Plums' })
  await plums.click()
  for (const type of ['keydown', 'keyup']) {
    plums.element().dispatchEvent(new KeyboardEvent(type, { key: 'ArrowDown', bubbles: true }))
  }
  await expect.element(page.getByRole('radio', { name: /Apples/ })).toBeChecked()
})

test('items take the size of their group, unless they have one', async () => {
  await render(
    <RadioGroup size="lg">
      <RadioGroupItem value="a" />
      <RadioGroupItem value="b" size="sm" />
      <RadioGroupItem value="c" size="constructor" />
    </RadioGroup>,
  )
  const widths = page
    .getByRole('radio')
    .elements()
    .map((item) => item.getBoundingClientRect().width)
  expect(widths).toEqual([20, 14, 16])
})
