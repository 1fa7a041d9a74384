import { expect, test, vi } from 'vitest'
import { consoleLines } from '../testing/console'
import { refusal } from '../testing/scripted-db'
import { postgrestRetryFetch } from './schema-cache-retry'

const REST = 'https://database.test/rest/v1/notes?secret=1'
const reloading = () => refusal(503, 'PGRST002')

test.for<[string, string, RequestInit, () => Response, number]>([
  ['a reload, also for a write', REST, { method: 'POST', body: '{}' }, reloading, 3],
  ['another 503', REST, {}, () => refusal(503, 'PGRST000'), 1],
  ["a gateway's 503", REST, {}, () => new Response('<html>', { status: 503 }), 1],
  ['another service', 'https://database.test/auth/v1/user', {}, reloading, 1],
  ['a skipped method', REST, { method: 'delete' }, reloading, 1],
  ['a body that can be read once', REST, { method: 'POST', body: new ReadableStream() }, reloading, 1],
])('%s', async ([, address, init, answer, sendings]) => {
  const warnings = consoleLines('warn')
  const send = vi.fn(async () => answer())
  const last = await postgrestRetryFetch(send, [0, 1], { skipMethods: ['DELETE'] })(address, init)
  expect(await last.text()).toBe(await answer().text())
  expect(send).toHaveBeenCalledTimes(sendings)
  expect(warnings).toEqual(Array(sendings - 1).fill([expect.stringMatching(/ ms: https:\S+\/notes$/)]))
})

test('an abort ends the wait', async () => {
  consoleLines('warn')
  const retrying = postgrestRetryFetch(async () => reloading(), [3_600_000])
  await expect(retrying(REST, { signal: AbortSignal.abort('left') })).rejects.toBe('left')
})
