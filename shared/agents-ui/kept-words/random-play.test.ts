/*
 * Runs many seeded plays of the chat and checks how each one ends. Time is faked, so naps and
 * waits pass without real delay, and the console is muted, because the plays bring about failures
 * by design.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { play } from './testing/play'
// Loaded ahead, since time flies while a test waits for them.
import '@quendal/intelligence/outcome/read-outcome'
import '@quendal/intelligence/start'
import '@quendal/intelligence/tool-calls/resume'
import '@quendal/intelligence/tool-calls/router'

beforeEach(() => {
  vi.useFakeTimers()
  for (const name of ['error', 'warn'] as const) vi.spyOn(console, name).mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** More of them find rarer faults: `PLAYS=500 ./test random-play`. */
const PLAYS = Number(process.env.PLAYS ?? 60)

test(
  'whatever happens, each message is with the service once or in the field, and what shows was saved',
  async () => {
    for (let seed = 1; seed <= PLAYS; seed += 1) {
      const { details, ...end } = await play(seed, 40)
      const isRight = end.isAtRest && end.areSaved && end.wrong.length === 0 && end.twice.length === 0
      // The seed is part of the comparison, so a failed run names the play to repeat, and the
      // details show up only when something is wrong.
      expect({ seed, ...end, ...(!isRight && details) }).toEqual({
        seed,
        isAtRest: true,
        areSaved: true,
        wrong: [],
        twice: [],
      })
    }
  },
  60_000 + PLAYS * 500,
)
