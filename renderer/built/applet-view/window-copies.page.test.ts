import { expect, test } from 'vitest'
import { typedWordsOf } from './keepers'
import { takeCopiesOfWindow } from './window-copies'

test('what was typed is there again when the application was ended, and not when its window was closed', () => {
  const typed = () => typedWordsOf('ada', { current: () => 'northwind' })
  const words = [{ field: 'text Name', nth: 0, of: 1, before: '', text: 'Order A' }]
  /** The next window has no storage of its own yet. */
  function openAgain(): void {
    sessionStorage.clear()
    takeCopiesOfWindow()
  }
  typed().write('/new', words)
  openAgain()
  expect(typed().read('/new')).toEqual(words)

  window.dispatchEvent(new Event('beforeunload'))
  openAgain()
  expect(typed().read('/new')).toEqual([])
})
