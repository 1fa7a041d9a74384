import { settings } from '@quendal/settings'
import { expect, test, vi } from 'vitest'
import { signInWatchFetch } from './sign-in-watch'

const READ = `${settings.database}/rest/v1/notes`

/** The answer of a server, which names its own address as real ones do. */
const answerFrom = (address: string, body: string, status: number) =>
  Object.defineProperty(new Response(body, { status }), 'url', { value: address })

async function heardOf(...answers: readonly Response[]) {
  const onEnded = vi.fn()
  const left = [...answers]
  const watched = signInWatchFetch(async () => left.shift() ?? new Response(), onEnded)
  const texts = []
  for (const _ of answers) texts.push(await (await watched(READ)).text())
  await expect.poll(() => left).toEqual([])
  await Promise.resolve()
  return { heard: onEnded.mock.calls.flat(), texts }
}

test.for([
  ['a missing session', READ, '{"code":"missing_session"}', 401, true],
  ['words in another letter case', `${settings.chat}/run`, 'THIS SIGN-IN HAS ENDED.', 400, true],
  ['another refusal', READ, 'permission denied', 401, false],
  ['a response that succeeded', READ, 'session_ended', 200, false],
  ['another server', 'https://weather.example/now', 'session_ended', 401, false],
  ['a server whose name begins alike', `${settings.database}.evil.example/`, 'session_ended', 401, false],
] as const)('%s', async ([, address, body, status, ends]) => {
  const { heard, texts } = await heardOf(answerFrom(address, body, status))
  expect({ heard, texts }).toEqual({ heard: ends ? [body] : [], texts: [body] })
})

test('it tells once, in no more than 500 characters', async () => {
  const ended = `session_ended ${'x'.repeat(600)}`
  const { heard } = await heardOf(answerFrom(READ, ended, 401), answerFrom(READ, ended, 401))
  expect(heard).toEqual([ended.slice(0, 500)])
})
