import { doubleKeyBeganAt } from '@quendal/kit/presses/double-press'
import { useEffect, useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { doubleKey } from './hands'

test('a text that is filled in takes the place of the old one, also where the page draws the field all the time', async () => {
  const heard: string[] = []
  function Field() {
    const [text, setText] = useState('a')
    const [, redraw] = useState(0)
    useEffect(() => {
      const timer = setInterval(() => redraw((times) => times + 1))
      return () => clearInterval(timer)
    }, [])
    const type = (typed: string) => {
      heard.push(typed)
      setText(typed)
    }
    return <input value={text} onChange={({ currentTarget }) => type(currentTarget.value)} />
  }
  await render(<Field />)
  const field = page.getByRole('textbox')
  await field.fill('as')
  await field.clear()
  expect(heard).toEqual(['as', ''])
})

test('however quick the driver is, only a key that is meant to be pressed twice counts as a double press', async () => {
  for (let times = 0; times < 3; times++) {
    await userEvent.keyboard('{Enter}')
    expect(doubleKeyBeganAt()).toBeUndefined()
  }
  await doubleKey('{Enter}')
  expect(doubleKeyBeganAt()).toBeDefined()
})
