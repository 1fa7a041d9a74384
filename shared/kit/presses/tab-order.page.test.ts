/*
 * Drives `keepTabOrder` with real keys in a real page: once where its memory of the former order
 * has to be dropped, and once where it must not look at the order at all.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { keepTabOrder } from './tab-order'

/**
 * Both tests share these listeners and their state, as nothing takes them off the document.
 */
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
    // Remembers the order while "street" is hidden. Were it not forgotten when "asks" changes, Tab
    // would go to "city", which looks like "name".
    noteNews()
    fieldOf('asks').focus()
    await userEvent.keyboard(key)
    await expect.poll(() => fieldOf('street').hidden).toBe(false)
    await userEvent.keyboard('{Tab}')
    expect(document.activeElement).toBe(fieldOf('street'))
  },
)

test('an answer that arrives has no link of a long chat measured while somebody writes below', async () => {
  const chat = document.body.appendChild(document.createElement('div'))
  chat.innerHTML = `${'<a href="#tea">Tea</a> '.repeat(20)}<textarea></textarea>`
  await userEvent.type(chat.querySelector('textarea') as Element, 'And')
  // Watched only after the typing, so that just `noteNews` counts. It stops at fewer than two
  // fields, before `stopsNow` measures.
  const measured = vi.spyOn(Element.prototype, 'getClientRects')
  onTestFinished(() => {
    measured.mockRestore()
    chat.remove()
  })
  noteNews()
  expect(measured.mock.calls).toEqual([])
})
