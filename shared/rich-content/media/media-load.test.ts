/*
 * Drives `MediaLoad` through a stub client and checks the view it shows, the failures it reports
 * and what becomes of its bytes. `load` builds the medium, gives it a listener, starts it and
 * hands back what a test needs, with `error` playing the part of a failing element. Time is faked,
 * so the wait for bytes can run out at once and answers arrive when a test lets them. The last two
 * tests check how media are keyed and labelled, and which addresses count as web ones.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MediaClient, MediaRef } from './media-client'
import type { MediaFailure } from './media-host-ports'
import { MediaLoad } from './media-load'
import { isWebMediaUrl, mediaRefKey, mediaRefLabel } from './media-refs'

const SRC = 'https://files.example/plan.png?signature=secret'
const REF = { file_id: 'F' }

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * With nothing of its own, a test gets a client that gives an address, declines to mend it and has
 * no `healLoadError`, so the first error is final. Members in `own` win, as they are spread last.
 */
function load(own: Partial<MediaClient>, ref: MediaRef | null = REF) {
  const client: MediaClient = {
    resolve: () => ({ src: SRC }),
    classifyError: () => 'refused',
    getBlob: () => Promise.reject(new Error('no bytes')),
    recoverLoadError: async () => 'declined',
    ...own,
  }
  const media = new MediaLoad(client, ref, false)
  const failures: MediaFailure[] = []
  const onTerminal = vi.fn()
  // Comes before `start`, since a refusal met in the constructor is reported by `start` and would
  // otherwise go to the empty listener.
  media.tell({ report: (failure) => failures.push(failure), onTerminal })
  const stop = media.start()
  // Advancing by 0 ms runs the promises that hang on the error, so the view can be read right
  // after.
  const error = async () => {
    media.onLoadError('error')
    await vi.advanceTimersByTimeAsync(0)
  }
  return { media, failures, onTerminal, stop, error }
}

const bytes = (url: string) => ({ url, blob: new Blob(), release: vi.fn() })

test('an address is loaded again, then healed, and a healed one that fails too is final', async () => {
  const healLoadError = vi.fn(async () => ({
    src: 'https://mirror.example/plan.png',
    healedBy: 'mirror',
    summary: 'ok',
  }))
  // Attempt 1 has the element load the same address again; attempt 2 is declined and so leads to
  // `healLoadError`.
  const recoverLoadError = vi.fn(async (_: string, attempt: number) => (attempt === 1 ? 'retry' : 'declined'))
  const { media, failures, onTerminal, error } = load({ recoverLoadError, healLoadError })
  expect(media.getView()).toMatchObject({ src: SRC, failed: false, retryKey: 0 })
  await error()
  expect(media.getView()).toMatchObject({ src: SRC, failed: false, retryKey: 1 })
  await error()
  expect(media.getView()).toMatchObject({ src: 'https://mirror.example/plan.png', failed: false })
  expect(healLoadError.mock.calls).toMatchObject([[REF, { src: SRC, attempts: [{ outcome: 'http-error' }] }]])
  await error()
  expect(media.getView()).toMatchObject({ failed: true, failureReason: 'element-load' })
  expect(onTerminal.mock.calls).toEqual([['error']])
  expect(failures).toMatchObject([
    { phase: 'heal', terminal: false, mediaRef: 'file:F', message: 'HEALED (mirror): ok' },
    { phase: 'heal', terminal: true },
  ])
  // Healing has set `reloads` back to 0, so one retry gives 1 * 1000 + 0, and the healed address
  // makes way for the client's own.
  media.retry()
  expect(media.getView()).toMatchObject({ src: SRC, failed: false, retryKey: 1000 })
})

// Each row holds a name, what the client does and the reports expected after one error. An empty
// list means that the failure is shown but not reported, as for a web address with `recoverable:
// false`; a `data:` address in the same place is reported.
test.for<[string, Partial<MediaClient>, readonly Partial<MediaFailure>[]]>([
  [
    'no help at all',
    {},
    [
      {
        phase: 'recovery',
        retryOutcome: 'not-attempted',
        message:
          'media load recovery declined on the first attempt (session refresh did not produce a usable session) — no heal ladder on this client (healLoadError not implemented)',
      },
    ],
  ],
  [
    'a session that cannot be had',
    { recoverLoadError: () => Promise.reject(new Error('away')) },
    [{ phase: 'session', message: 'session recovery failed: away' }],
  ],
  [
    'every lane dead',
    { healLoadError: async () => ({ diagnosis: 'unknown', summary: 'nothing left' }) },
    [{ phase: 'heal', message: 'DEAD after 1 lane(s): nothing left' }],
  ],
  ['a foreign address', { resolve: () => ({ src: SRC, recoverable: false }) }, []],
  [
    'content in the address',
    { resolve: () => ({ src: 'data:image/png,secret', recoverable: false }) },
    [{ phase: 'element-load', mediaRef: 'file:F' }],
  ],
])('a failure is final after %s', async ([, client, expected]) => {
  const { media, failures, error } = load(client)
  await error()
  expect(media.getView().failureReason).toBe('element-load')
  expect(failures).toMatchObject(expected)
  expect(failures).toHaveLength(expected.length)
})

test('bytes are read, given back, and still shown when they come late', async () => {
  const [late, next] = [bytes('blob:late'), bytes('blob:next')]
  const answer = Promise.withResolvers<typeof late>()
  const getBlob = vi.fn<MediaClient['getBlob']>().mockReturnValueOnce(answer.promise).mockResolvedValueOnce(next)
  const { media, failures, stop } = load({ resolve: () => ({ src: SRC, transport: 'blob' }), getBlob })
  expect(media.getView()).toMatchObject({ src: null, loading: true })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(media.getView()).toMatchObject({ failureReason: 'blob', error: 'The file did not arrive within 20s' })
  expect(failures[0]?.message).toBe('getBlob() unanswered after 20s: the bytes never arrived')
  // Running out of time leaves the read current, so its bytes clear the failure instead of being
  // released unseen.
  answer.resolve(late)
  await vi.advanceTimersByTimeAsync(0)
  expect(media.getView()).toMatchObject({ src: 'blob:late', failed: false })
  media.retry()
  await vi.advanceTimersByTimeAsync(0)
  expect(late.release).toHaveBeenCalledTimes(1)
  expect(media.getView().src).toBe('blob:next')
  stop()
  expect(next.release).toHaveBeenCalledTimes(1)
})

test('bytes that come after their surface has gone are given back', async () => {
  const late = bytes('blob:late')
  const answer = Promise.withResolvers<typeof late>()
  const { stop } = load({ resolve: () => ({ src: SRC, transport: 'blob' }), getBlob: () => answer.promise })
  stop()
  answer.resolve(late)
  await vi.advanceTimersByTimeAsync(0)
  expect(late.release).toHaveBeenCalledTimes(1)
  // Stopping also clears the 20 s timer; left running, it would report a failure for a medium that
  // is no longer shown.
  expect(vi.getTimerCount()).toBe(0)
})

test('what is known to be gone is no failure to report, and is asked for again on request', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Name and code must agree before an error counts as `deleted`; otherwise this would be a
  // reported `blob` failure.
  const deleted = Object.assign(new Error('gone'), { name: 'FileDeletedError', code: 'deleted' })
  const read = load({ resolve: () => ({ src: SRC, transport: 'blob' }), getBlob: () => Promise.reject(deleted) })
  await vi.advanceTimersByTimeAsync(0)
  expect(read.media.getView()).toMatchObject({ failureReason: 'deleted', error: 'gone' })
  expect(read.failures).toEqual([])

  // Only the first call throws, and that is the constructor's. `retry` asks again because a
  // refusal is held.
  const resolve = vi.fn<MediaClient['resolve']>().mockImplementationOnce(() => {
    throw new Error('no')
  })
  resolve.mockReturnValue({ src: SRC })
  const refused = load({ resolve })
  expect(refused.media.getView().failureReason).toBe('refused')
  expect(refused.failures).toMatchObject([{ phase: 'resolve', message: 'resolve() refused (refused): no' }])
  refused.media.retry()
  expect(refused.media.getView()).toMatchObject({ src: SRC, failed: false })
})

test('a better address takes the place of the first', async () => {
  const { media } = load({ resolveWhenKnown: async () => ({ src: 'https://cdn.example/plan.png', isCdn: true }) })
  await vi.advanceTimersByTimeAsync(0)
  expect(media.getView().src).toBe('https://cdn.example/plan.png')
})

// Ref, key, label. The key keeps query, type and version, so a change in one of them begins anew;
// the label leaves them out, so no signature gets into a report. `id:F:` ends in a colon because
// the type is empty.
test.for([
  [null, '<none>', '<unknown-media>'],
  [SRC, `s:${SRC}`, 'url:https://files.example/plan.png'],
  ['blob:https://a.example/1', 's:blob:https://a.example/1', 'blob:object-url'],
  ['/media/1?token=secret', 's:/media/1?token=secret', 'ref:/media/1'],
  [REF, 'id:F:', 'file:F'],
  [{ ...REF, mime_type: 'image/png', version: 2 }, 'id:F:image/png:v2', 'file:F'],
  [{ url: SRC }, `url:${SRC}:`, 'url:https://files.example/plan.png'],
] as const)('%o', ([ref, key, label]) => {
  expect([mediaRefKey(ref), mediaRefLabel(ref)]).toEqual([key, label])
})

test('addresses of the web are told from others', () => {
  // The scheme may be in capitals, and the proxy path counts only with a `url` parameter, which
  // the third address lacks.
  const addresses = ['HTTPS://a.example', '/api/image-proxy?w=1&url=x', '/api/image-proxy?w=1', 'blob:x', 'data:,x']
  expect(addresses.map(isWebMediaUrl)).toEqual([true, true, false, false, false])
})
