import { expect, test, vi } from 'vitest'

vi.stubGlobal('document', new EventTarget())
vi.stubGlobal('Element', class {})

function pressAt(timeStamp: number, count = 1): void {
  const press = { timeStamp: { value: timeStamp }, clientX: { value: 5 }, clientY: { value: 5 } }
  document.dispatchEvent(Object.defineProperties(new Event('pointerdown'), press))
  document.dispatchEvent(Object.defineProperties(new Event('mousedown'), { detail: { value: count } }))
}

test('what the first half of a double press has loaded knows the second half as such', async () => {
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

test('a slower press is a second half, too, where the desktop counts it as one', async () => {
  const { isSecondHalf } = await import('@quendal/kit/presses/double-press')
  const click = { type: 'click', detail: 1 }
  const seconds = (
    [
      [100_000, 1],
      [100_700, 1],
      [110_000, 1],
      [110_700, 2],
    ] as const
  ).map(([at, count]) => {
    pressAt(at, count)
    return isSecondHalf(click)
  })
  expect(seconds).toEqual([false, false, false, true])
})
