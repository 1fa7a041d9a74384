/*
 * Checks the source reader and the merging of its result into a request body, with fake timers in
 * place of real waiting. `reading` builds a reader over partial sources, collects the reported
 * skips, and moves the clock far enough for each budget to run out. The tests then compare which
 * answers counted and which sources were skipped.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { applyTurnContribution, readerForPort } from './turn-source-reader'
import type { TurnContribution, TurnSource, TurnSourceSkip } from './turn-sources'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Returns a function, so the delay starts when the reader asks the source and not when the test is
 * set up.
 */
const after = (ms: number, answer: TurnContribution | null) => () =>
  new Promise<TurnContribution | null>((resolve) => setTimeout(() => resolve(answer), ms))

const at = (where: string): TurnContribution => ({ context: { where } })
const TURN = { conversationId: 'c', agentId: 'a', phase: 'start' } as const

/** Asks sources before a turn, and lets a minute pass. */
function reading(sources: readonly Partial<TurnSource>[], lateBudget?: unknown) {
  const skips: TurnSourceSkip[] = []
  const reader = readerForPort({
    // Sources are named by position, "s0", "s1" and so on, and contribute nothing unless the test
    // overrides that.
    sources: () => sources.map((source, index) => ({ id: `s${index}`, contribute: () => null, ...source })),
    lateBudgetMs: () => lateBudget,
    onSkip: (skip) => skips.push(skip),
  })
  // The work has already begun when it is passed in, so its timers exist before the clock moves. A
  // minute covers the longest wait here, the 15 seconds of a preview.
  async function passing<Value>(work: Promise<Value>) {
    await vi.advanceTimersByTimeAsync(60_000)
    return work
  }
  return { reader, skips, collect: () => passing(reader.collect(TURN)), preview: () => passing(reader.preview(TURN)) }
}

test('a late source is skipped, and its preview stands in for it', async () => {
  // 1600 ms is past the 1500 ms budget of a send but well within that of a preview.
  const contribute = vi.fn(after(1600, at('hall')))
  const { collect, preview, reader, skips } = reading([{ contribute }])
  expect(await collect()).toBeNull()
  expect(skips).toMatchObject([
    {
      cause: 'timeout',
      message: 'Context source "s0" did not answer within 1500ms; this start request went without it.',
    },
  ])
  // The array is evaluated in order, so the preview is stored before the second `collect` times
  // out and falls back to it.
  expect([await preview(), await collect()]).toEqual([at('hall'), at('hall')])
  reader.forgetPreviews()
  expect(await collect()).toBeNull()
})

test('a preview that comes after the previews were forgotten is not kept', async () => {
  const { reader, collect } = reading([{ contribute: after(1600, at('hall')) }])
  const old = reader.preview(TURN)
  reader.forgetPreviews()
  await vi.advanceTimersByTimeAsync(5000)
  expect([await old, await collect()]).toEqual([at('hall'), null])
})

// The text "80" is read as 80, so 90 ms is too late. 5000 lies above the upper limit and gives the
// usual 500, which 450 meets and 550 misses.
test.each([
  [80, 70, true],
  ['80', 90, false],
  [5000, 450, true],
  [5000, 550, false],
  [undefined, 450, true],
])('with the late budget %s, a quick answer after %i ms counts: %s', async (budget, ms, counts) => {
  const late = { contribute: after(9000, at('hall')), staleAnswer: 'never', whenLate: after(ms, at('door')) } as const
  const { collect, preview, skips } = reading([late], budget)
  // The preview answers after 9000 ms and is stored, which shows that "never" keeps `collect` from
  // using it.
  await preview()
  expect(await collect()).toEqual(counts ? at('door') : null)
  expect(skips.map(({ sourceId }) => sourceId)).toEqual(counts ? ['s0'] : ['s0', 's0:late'])
})

test('the first source that names something counts, and one that fails costs nothing', async () => {
  const fail = () => {
    throw new Error('no')
  }
  // The third source answers at once and the second after 100 ms, yet the second wins: position
  // decides, not speed.
  const { collect, skips } = reading([
    { contribute: fail },
    { contribute: after(100, { capabilities: { light: 'on' }, context: { a: 1 } }) },
    { contribute: () => ({ capabilities: { light: 'off', sound: null }, context: { a: 2 }, deviceRef: 'd' }) },
  ])
  expect(await collect()).toEqual({ capabilities: { light: 'on', sound: null }, context: { a: 1 }, deviceRef: 'd' })
  expect(skips[0]?.message).toBe('Context source "s0" failed; this start request went without it.')
})

test("a turn's own facts count more than those of the sources", () => {
  const added = { capabilities: { light: 'on', sound: 'on', door: null }, context: { a: 1, b: 1 } }
  // The 5 is no text and gets dropped, and `door` is named as a capability but has no state
  // because its value is null.
  const body = { context: { a: 'own' }, client: { capabilities: ['light', 5], state: { light: 'own' } } }
  expect(applyTurnContribution(body, added)).toEqual({
    context: { a: 'own', b: 1 },
    client: { capabilities: ['light', 'sound', 'door'], state: { light: 'own', sound: 'on' } },
  })
  expect(applyTurnContribution({ x: 1 }, { capabilities: { door: null } })).toEqual({
    x: 1,
    client: { capabilities: ['door'] },
  })
  expect(applyTurnContribution(body, null)).toBe(body)
})
