import { expect, test, vi } from 'vitest'
import { bodiesOnFirstCall } from './lazy'

test('early calls share one load, a failed load is forgotten, and a loaded body returns its own promise', async () => {
  const promise = Promise.resolve('own')
  const module = { sum: async (a: number, b: number) => a + b, own: () => promise }
  const load = vi.fn<() => Promise<typeof module>>().mockRejectedValueOnce(new Error('gone')).mockResolvedValue(module)
  const door = bodiesOnFirstCall(load)

  // Both calls are made before the load settles, so they share its one failure.
  const early = await Promise.allSettled([door('sum')(1, 2), door('own')()])
  expect(early).toEqual(Array(2).fill({ status: 'rejected', reason: new Error('gone') }))
  expect(load).toHaveBeenCalledTimes(1)

  expect(await door('sum')(1, 2)).toBe(3)
  // A loaded body is run directly. Going through the load's `then` would give a different promise.
  expect(door('own')()).toBe(promise)
  expect(load).toHaveBeenCalledTimes(2)
})

test('warming loads only in a page, and a failure of it troubles nobody', async () => {
  const load = vi.fn(() => Promise.reject(new Error('gone')))
  bodiesOnFirstCall(load).warm()
  expect(load).not.toHaveBeenCalled()
  vi.stubGlobal('window', {})
  // The load fails here too, and warm must swallow that, or Vitest would report an unhandled
  // rejection.
  bodiesOnFirstCall(load).warm()
  vi.unstubAllGlobals()
  expect(load).toHaveBeenCalledOnce()
})
