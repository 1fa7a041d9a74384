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
  const click = { type: 'click', detail: 1 }
  expect(isSecondHalf(click)).toBe(true)

  // After the computer has slept, the engine dates all presses alike.
  const now = vi.spyOn(performance, 'now')
  for (const [heardAt, isSecond] of [
    [90_000, false],
    [93_000, false],
    [93_200, true],
  ] as const) {
    now.mockReturnValue(heardAt)
    pressAt(0)
    expect(isSecondHalf(click)).toBe(isSecond)
  }
})
