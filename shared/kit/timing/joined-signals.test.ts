import { getEventListeners } from 'node:events'
import { expect, test } from 'vitest'
import { joinSignals, withSignals } from './joined-signals'

const listenersOf = (...signals: readonly AbortSignal[]) =>
  signals.map((signal) => getEventListeners(signal, 'abort').length)

function twoSignals() {
  const [page, limit] = [new AbortController(), new AbortController()]
  return { page, limit, signals: [page.signal, undefined, limit.signal] as const }
}

test.for(['before', 'after'])('an abort %s the joining passes on its reason, and lets the others go', (when) => {
  const { page, limit, signals } = twoSignals()
  if (when === 'before') limit.abort('late')
  const { signal } = joinSignals(...signals)
  if (when === 'after') limit.abort('late')
  page.abort('closed')
  expect({ aborted: signal.aborted, reason: signal.reason }).toEqual({ aborted: true, reason: 'late' })
  expect(listenersOf(page.signal, limit.signal)).toEqual([0, 0])
})

test('the signals are let go when the work ends, however it ends', async () => {
  const { page, limit, signals } = twoSignals()
  const during = () => listenersOf(page.signal, limit.signal)
  expect(await withSignals(signals, during)).toEqual([1, 1])
  expect(during()).toEqual([0, 0])
  await expect(withSignals(signals, () => Promise.reject(new Error('no')))).rejects.toThrow('no')
  expect(during()).toEqual([0, 0])
})

test('a response can be stopped until its body was read', async () => {
  const { page, limit, signals } = twoSignals()
  // As over a transport, which joins the signals of its own requests once more.
  const other = new AbortController()
  const send = (signal: AbortSignal) => withSignals([signal, other.signal], async () => Response.json({ a: 1 }))
  const response = await withSignals(signals, send)
  expect(listenersOf(page.signal, limit.signal, other.signal)).toEqual([1, 1, 1])
  expect(await response.json()).toEqual({ a: 1 })
  expect(listenersOf(page.signal, limit.signal, other.signal)).toEqual([0, 0, 0])
})
