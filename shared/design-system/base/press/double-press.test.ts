import { expect, test, vi } from 'vitest'

test('what the first half of a double press has loaded knows the second half as such', async () => {
  vi.stubGlobal('document', new EventTarget())
  vi.stubGlobal('Element', class {})
  const pressAt = (timeStamp: number) =>
    document.dispatchEvent(
      Object.defineProperties(new Event('pointerdown'), {
        timeStamp: { value: timeStamp },
        clientX: { value: 5 },
        clientY: { value: 5 },
      }),
    )
  // All that a page with a button has at first.
  await import('./use-action-click')
  pressAt(1000)
  const { isSecondHalf } = await import('@quendal/kit/presses/double-press')
  pressAt(1130)
  expect(isSecondHalf({ type: 'click', detail: 1 })).toBe(true)
})
