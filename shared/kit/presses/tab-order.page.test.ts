import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { keepTabOrder } from './tab-order'

const noteNews = keepTabOrder(document)

test.for([
  ['ticks a box', '<input type="checkbox" name="asks">', ' '],
  ['chooses from a list', '<select name="asks"><option>Home<option>Other</select>', 'O'],
] as const)(
  'whoever %s that brings a field goes on to that field by Tab, also right after news',
  async ([, asking, key]) => {
    const form = document.body.appendChild(document.createElement('form'))
    onTestFinished(() => form.remove())
    form.innerHTML = `<input name="name"> ${asking} <input name="street" hidden> <input name="city">`
    const fieldOf = (name: string) => form.elements.namedItem(name) as HTMLInputElement
    fieldOf('asks').addEventListener('input', () => {
      fieldOf('street').hidden = false
    })
    await userEvent.type(fieldOf('name'), 'Ada')
    noteNews()
    fieldOf('asks').focus()
    await userEvent.keyboard(key)
    await expect.poll(() => fieldOf('street').hidden).toBe(false)
    await userEvent.keyboard('{Tab}')
    expect(document.activeElement).toBe(fieldOf('street'))
  },
)
