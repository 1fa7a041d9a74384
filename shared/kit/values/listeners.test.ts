/*
 * Checks how listeners and stores tell of changes when listeners throw, leave or hear of an equal
 * value. The log is silenced and its calls are kept, so that complaints can be counted.
 */
import { expect, test, vi } from 'vitest'
import { createListeners, createStore } from './listeners'

test('a listener that throws or leaves keeps nobody from being told', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const told: string[] = []
  const listeners = createListeners<[word: string]>('a listener of the test threw')
  listeners.subscribe((word) => {
    told.push(`first ${word}`)
    // Runs only on the first `tell`, when `stopLast` is already set.
    stopLast()
  })
  listeners.subscribe(() => {
    throw new Error('broken')
  })
  const stopLast = listeners.subscribe((word) => void told.push(`last ${word}`))
  listeners.tell('now')
  listeners.tell('later')
  // The last one still hears "now", because `tellEach` goes through a copy of the set.
  expect([told, listeners.size]).toEqual([['first now', 'last now', 'first later'], 2])
  expect(logged.mock.calls.map(([complaint]) => complaint)).toEqual(Array(2).fill('a listener of the test threw'))
  logged.mockRestore()
})

test('a store tells of another value, when it can be read already', () => {
  const store = createStore(Number.NaN, 'a reader of the test threw')
  const seen: number[] = []
  const stop = store.subscribe(() => void seen.push(store.get()))
  // NaN equals itself under `Object.is`, so only 1 and 2 are told.
  for (const value of [Number.NaN, 1, 1, 2]) store.set(value)
  stop()
  store.set(3)
  expect([seen, store.get()]).toEqual([[1, 2], 3])
})
