import { setImmediate } from 'node:timers/promises'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { settings } from '@quendal/settings'
import { expect, onTestFinished, test, vi } from 'vitest'
import { hasSignInEnded, installSignInWatch, signInWatchFetch } from './sign-in-watch'

const platform = await sharedPlatform()

const READ = `${settings.database}/rest/v1/notes`

/** The answer of a server, which names its own address as real ones do. */
const answerFrom = (address: string, body: string, status: number) =>
  Object.defineProperty(new Response(body, { status }), 'url', { value: address })

async function heardOf(answers: readonly Response[], hasEnded = async () => true) {
  const onEnded = vi.fn()
  const left = [...answers]
  const watched = signInWatchFetch(async () => left.shift() ?? new Response(), hasEnded, onEnded)
  const texts = []
  for (const _ of answers) {
    texts.push(await (await watched(READ)).text())
    await setImmediate()
  }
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
  const { heard, texts } = await heardOf([answerFrom(address, body, status)])
  expect({ heard, texts }).toEqual({ heard: ends ? [body] : [], texts: [body] })
})

test('the application hears that the session has ended, and not that somebody has signed out', async () => {
  onTestFinished(() => void vi.unstubAllGlobals())
  const warn = vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  const signOut = vi.fn(async () => {})
  vi.stubGlobal('window', { fetch: async () => answerFrom(READ, 'session_ended', 401) })
  installSignInWatch({ session: async () => null, signOut })
  await window.fetch(READ)
  await expect.poll(() => signOut.mock.calls).toEqual([[true]])
  expect(warn).toHaveBeenCalledOnce()
})

test('it tells once, in no more than 500 characters', async () => {
  const ended = `session_ended ${'x'.repeat(600)}`
  const { heard } = await heardOf([answerFrom(READ, ended, 401), answerFrom(READ, ended, 401)])
  expect(heard).toEqual([ended.slice(0, 500)])
})

test('a refusal that quotes the words of an app ends nothing, and later ones are still heard', async () => {
  const quoted = () => answerFrom(READ, 'There is no column "missing_session".', 400)
  const hasEnded = vi
    .fn(async () => true)
    .mockResolvedValueOnce(false)
    .mockRejectedValueOnce(new Error('No network'))
  const { heard } = await heardOf([quoted(), quoted(), answerFrom(READ, 'session_ended', 401)], hasEnded)
  expect(heard).toEqual(['session_ended'])
})

test('only the platform says whether a sign-in has ended', async () => {
  const { access_token: accessToken } = await platform.control.session(DEMO_PEOPLE.ada)
  const send: typeof fetch = (address, init) =>
    platform.fetch(String(address).replace(settings.database, platform.settings.database), init)
  const hasEnded = (session: { accessToken: string; offline?: true } | null) =>
    hasSignInEnded({ session: async () => session }, send)

  expect(await hasEnded({ accessToken })).toBe(false)
  await platform.control.sql('update auth.sessions set ended_at = now() where user_id = $1', [DEMO_PEOPLE.ada.id])
  expect(await hasEnded({ accessToken })).toBe(true)
  expect(await hasEnded({ accessToken, offline: true })).toBe(false)
  expect(await hasEnded(null)).toBe(true)
})
