/*
 * Checks that a slot outlives its module, keeps falsy values and stays open after a failed
 * factory. Slots last on the global object, so each case uses a key of its own.
 */
import { expect, test, vi } from 'vitest'
import { globalSlot } from './global-slot'

test('a second copy of the module finds the same value, and the factory runs once', async () => {
  const create = vi.fn(() => ({ count: 0 }))
  const first = globalSlot('quendal.test.shared', create)
  // Without this the import would answer the module already loaded, and prove nothing about a
  // second copy.
  vi.resetModules()
  const copy = await import('./global-slot')
  expect(copy.globalSlot).not.toBe(globalSlot)
  expect(copy.globalSlot('quendal.test.shared', create)).toBe(first)
  expect(create).toHaveBeenCalledOnce()
})

test.for([0, false, ''])('%j counts as a value', (value) => {
  globalSlot(`quendal.test.${typeof value}`, () => value)
  expect(globalSlot(`quendal.test.${typeof value}`, () => 'other')).toBe(value)
})

test('a factory that throws leaves the slot empty', () => {
  expect(() => globalSlot('quendal.test.failing', () => JSON.parse('{'))).toThrow(SyntaxError)
  expect(globalSlot('quendal.test.failing', () => 'second')).toBe('second')
})
