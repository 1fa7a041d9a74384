import { registerKindHost } from '@quendal/rich-content/register'
import { expect, test } from 'vitest'
import { blockLoadTimeoutMs } from './load-timeout'

test('only a time-out that somebody can have meant counts', () => {
  let set: unknown
  registerKindHost({ readSessionKnob: () => set } as object)
  for (const [knob, milliseconds] of [
    [undefined, 15_000],
    ['soon', 15_000],
    [999, 15_000],
    [Number.POSITIVE_INFINITY, 15_000],
    [1000, 1000],
    ['2500', 2500],
  ] as const) {
    set = knob
    expect(blockLoadTimeoutMs(), String(knob)).toBe(milliseconds)
  }
  registerKindHost({
    readSessionKnob: () => {
      throw new Error('Signed out')
    },
  } as object)
  expect(blockLoadTimeoutMs()).toBe(15_000)
})
