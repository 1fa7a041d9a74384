import { useEffect, useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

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
