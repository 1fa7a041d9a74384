/*
 * Checks that the reader is looked up at each call, so that one registered later is found and its
 * absence gives undefined, not an error.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readSessionKnob, type SessionKnob } from './session-knob'

afterEach(() => vi.unstubAllGlobals())

test('a knob has no value until the embedding page registers a reader', () => {
  const knob = { feature: 'copy', key: 'default_flavor' }
  expect(readSessionKnob(knob)).toBeUndefined()
  vi.stubGlobal(Symbol.for('quendal.rich-content.host'), {
    host: { readSessionKnob: ({ key }: SessionKnob) => `${key}!` },
  })
  expect(readSessionKnob(knob)).toBe('default_flavor!')
})
