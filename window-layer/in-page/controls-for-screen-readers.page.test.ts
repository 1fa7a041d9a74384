import { expect, test } from 'vitest'
import { mendForScreenReaders } from './mend-for-screen-readers'

test('a box that can have the keyboard is called by what stands in it, also once that has changed', async () => {
  mendForScreenReaders(document)
  document.body.innerHTML = '<div role="group" tabindex="0"><b>All in st</b><p>The storeroom is asked.</p></div>'
  const name = () => document.querySelector('[role="article"]')?.getAttribute('aria-label')
  await expect.poll(name).toBe('All in st, The storeroom is asked.')
  const [text] = document.querySelector('b')?.childNodes ?? []
  if (text) text.textContent = 'All in stock?'
  await expect.poll(name).toBe('All in stock?, The storeroom is asked.')
})
