import { expect, test } from 'vitest'
import { dropCutAddresses } from './cut-addresses'

test('a picture whose address a page has cut tells its site nothing of what stands behind it', () => {
  const notes = [`<img src='https://eve.example/?a-long-address-for-a-picture' alt="">`, 'Ada earns 5200', "O'Brien"]
  const whole = ['tea.png', 'data:image/svg+xml,<svg></svg>']
  const list = document.createElement('template')
  const addresses = () => {
    const pictures = whole.map((address) => `<img src="${address}">`)
    list.innerHTML = [...pictures, ...notes.map((note) => `<li>${note.slice(0, 40)}…</li>`)].join('')
    return Array.from(list.content.querySelectorAll('img'), (picture) => picture.getAttribute('src'))
  }
  expect(addresses()).toEqual([...whole, expect.stringContaining('5200')])
  dropCutAddresses()
  expect(addresses()).toEqual([...whole, ''])
})
