import { FakeClock } from '@quendal/window-layer/fake/clock'
import { expect, test, vi } from 'vitest'
import { getBytes, getJson, isChallenged, isGone, MAX_READ_BYTES, statusOf } from './get-bytes'
import { READ_TIMEOUT_MS, readTimeoutMs } from './read-timeout'

const address = 'https://a.example/x'

function networkOf(answer: (address: string) => Response | Promise<Response>) {
  return { clock: new FakeClock(), fetch: vi.fn<typeof fetch>(async (at) => answer(String(at))) }
}

const redirectTo = (location: string) => new Response(null, { status: 302, headers: { location } })

test.for([
  ['500', 500],
  ['0.5', 0.5],
  ['0', 15_000],
  ['-1', 15_000],
  ['soon', 15_000],
  [undefined, 15_000],
  ['1e12', 2 ** 31 - 1],
] as const)('a time-out of %s is %s ms', ([asked, ms]) => {
  expect(readTimeoutMs({ COMPANY_APP_READ_TIMEOUT_MS: asked })).toBe(ms)
})

test.for([
  ['no head', () => new Promise<Response>(() => {})],
  ['a body that never ends', () => new Response(new ReadableStream())],
] as const)('a read with %s gives up, and ends its request', async ([, answer]) => {
  const network = networkOf(answer)
  const failure = getBytes(network, address, '*/*').catch((error) => error.message)
  await network.clock.advance(READ_TIMEOUT_MS)
  expect(await failure).toBe(`${address} did not answer within 15 s`)
  expect(network.fetch.mock.lastCall?.[1]?.signal?.aborted).toBe(true)
})

test('a body may be exactly as large as the cap, and an endless one is not read on', async () => {
  const network = networkOf(() => new Response(new Uint8Array(MAX_READ_BYTES)))
  expect((await getBytes(network, address, '*/*')).length).toBe(MAX_READ_BYTES)
  expect(network.clock.pendingTimers).toBe(0)

  const endless = new ReadableStream({ pull: (stream) => stream.enqueue(new Uint8Array(65_536)) })
  const flooding = networkOf(() => new Response(endless))
  await expect(getBytes(flooding, address, '*/*')).rejects.toThrow(`${address} answered more than 2 MB`)
})

test.for([
  [404, 'deny', `${address} answered 404`, true, false],
  [403, 'challenge, other', `${address} answered 403 (the host's security check)`, false, true],
] as const)('status %s with the mitigation "%s"', async ([status, mitigated, message, gone, challenged]) => {
  const network = networkOf(() => new Response('no', { status, headers: { 'x-vercel-mitigated': mitigated } }))
  const onHeaders = vi.fn()
  const error = await getBytes(network, address, '*/*', { onHeaders }).catch((failure) => failure)
  expect({
    message: error.message,
    status: statusOf(error),
    isGone: isGone(error),
    isChallenged: isChallenged(error),
  }).toEqual({ message, status, isGone: gone, isChallenged: challenged })
  expect(onHeaders).toHaveBeenCalledOnce()
})

test('redirects are followed to https only, and not for ever', async () => {
  const follow = (answer: (at: string) => Response) =>
    getBytes(networkOf(answer), address, '*/*', { redirects: 'follow' })
  const arrived = await follow((at) => (at === address ? redirectTo('/y') : new Response(at)))
  expect(Buffer.from(arrived).toString()).toBe('https://a.example/y')
  await expect(follow(() => redirectTo('http://b.example/z?code=secret'))).rejects.toThrow(
    `${address} redirected to http://b.example/z, which is not https`,
  )
  await expect(follow(() => redirectTo(address))).rejects.toThrow('redirected more than')
})

test('JSON is read in the given profile, refusing redirects', async () => {
  const network = networkOf(() => new Response('<html>'))
  const profile = { name: 'persist:app-a', fetch: vi.fn(async () => Response.json({ a: 'ä' })) }
  expect(await getJson(network, address, profile)).toEqual({ a: 'ä' })
  expect(profile.fetch.mock.lastCall).toMatchObject([
    address,
    { redirect: 'error', headers: { accept: 'application/json' } },
  ])
  await expect(getJson(network, address)).rejects.toThrow(`${address} answered with something that is not JSON`)
})
