import { expect, onTestFinished, test } from 'vitest'
import { withSignals } from './joined-signals'

const control = (name: string, ...parameters: readonly unknown[]) =>
  fetch('/agents/control', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ name, parameters }),
  })

const collected = new FinalizationRegistry<() => void>((tell) => tell())

/** Ends once the engine has forgotten what nobody holds. */
async function garbageCollection(): Promise<void> {
  let isOver = false
  for (let at = 0; at < 100; at++) {
    collected.register({ at }, () => {
      isOver = true
    })
  }
  const makeGarbage = () => Array.from({ length: 50_000 }, (_, at) => ({ at, text: `${at}` })).length > 0 && isOver
  await expect.poll(makeGarbage, { interval: 1 }).toBe(true)
}

test('a request that hangs still ends by its limit after a garbage collection', async () => {
  await control('addFault', { path: '/silent', answer: { kind: 'hang' }, times: 'always' })
  onTestFinished(async () => {
    await control('clearFaults')
    await control('release')
  })
  const page = new AbortController()
  const limit = new AbortController()
  let end = 'none'
  withSignals([page.signal, limit.signal], (signal) => fetch('/agents/silent', { signal })).then(
    () => {
      end = 'a response'
    },
    (failure) => {
      end = failure.name
    },
  )
  await garbageCollection()
  expect(end).toBe('none')
  limit.abort()
  await expect.poll(() => end).toBe('AbortError')
})
