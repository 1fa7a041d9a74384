/*
 * Checks which provider supplies values for a mandate and how long it lasts, first by asking
 * hostValuesFor directly, then by sending messages through an engine. Both tests share the
 * page-wide slot of hostValues and run on fake time, so each starts with an empty slot.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { engineFor, passTime } from '../testing/service'
import { type HostValueProvider, hostValues, hostValuesFor } from './host-values'

beforeEach(() => void vi.useFakeTimers())
// The slot outlives a test, so what one test leaves would answer in the next.
afterEach(() => {
  vi.useRealTimers()
  const { providers, conversationMandates, launcherNames } = hostValues()
  for (const memory of [providers, conversationMandates, launcherNames]) memory.clear()
})

/**
 * Replaces the whole list for 'k'; the last one given counts as the newest.
 */
const provide = (...given: Partial<HostValueProvider>[]) =>
  hostValues().providers.set(
    'k',
    given.map((provider) => ({ expiresAt: null, read: () => ({ topic: 'screen' }), ...provider })),
  )

const ask = (question: Partial<Parameters<typeof hostValuesFor>[0]> = {}) =>
  hostValuesFor({ mandateKey: 'k', isNew: true, launcherNames: [], isPreview: false, ...question })

test('the newest screen answers, with what it has filled in', () => {
  const values = { a: ' ', b: [], c: Number.NaN, d: 0, e: false, f: null }
  provide({}, { read: () => values, expiresAt: Date.now() + 1000 })
  expect(ask()).toMatchObject({ values: { d: 0, e: false } })
  // A provider is live only while expiresAt is greater than now. After exactly 1000 ms the two are
  // equal, so it is removed and the older one answers.
  vi.advanceTimersByTime(1000)
  expect(ask()).toMatchObject({ values: { topic: 'screen' } })
  expect(ask({ isNew: false })).toEqual({ kind: 'none' })
  provide({ launcherWins: true })
  expect(ask({ launcherNames: ['topic'] })).toMatchObject({ values: {} })
  provide({ refuse: () => 'Choose a record first.' })
  expect(ask()).toEqual({ kind: 'refused', reason: 'Choose a record first.' })
})

test('values for one message stay until the service has it, and others go with every turn', async () => {
  const { send, traffic, posts } = engineFor({}, { answerLine: 0 })
  const turn = async (conversationId: string | null) => {
    const sent = send('Hi', { conversationId, newConversationId: 'c', agent: 'mandate:k' })
    await passTime(60, () => sent.told.outcome !== undefined)
    const { path, body } = posts().at(-1) ?? { path: '', body: '{}' }
    return [path, JSON.parse(body).variables]
  }
  provide({ once: true })
  // The 429 makes the first send fail, which gives the used-up provider back. The second send
  // therefore carries the same values, and only then is the list empty.
  traffic.addFault({ path: '/ai/mandates', answer: { kind: 'status', status: 429 } })
  expect(await turn(null)).toEqual(['/ai/mandates/k', { topic: 'screen' }])
  expect(await turn(null)).toEqual(['/ai/mandates/k', { topic: 'screen' }])
  expect(hostValues().providers.size).toBe(0)
  expect(await turn('c')).toEqual(['/ai/conversations/c', undefined])
  // With everyTurn, even a message in conversation 'c' goes to the mandate's path, with the
  // values.
  provide({ everyTurn: true })
  expect(await turn('c')).toEqual(['/ai/mandates/k', { topic: 'screen' }])
})
