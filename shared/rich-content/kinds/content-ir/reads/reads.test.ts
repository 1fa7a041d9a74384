/*
 * Checks the batched reader against a read in memory, the grouped reads against a local platform
 * that counts requests, and the session wait against a fake clock. The reader's tests record the
 * keys of each read as one string, so the order in which batches are split can be compared
 * directly. The grouped reads are judged by how many requests reach the platform. The session test
 * relies on a fresh host that has no session barrier.
 */
import { personDb } from '@quendal/data/testing/on-platform'
import { heardConsole } from '@quendal/kit/testing/console'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import {
  createBatchedReader,
  hasSession,
  readKindComponents,
  readKindSchemas,
  readPresentations,
  whenSessionReady,
} from './'

const platform = await sharedPlatform()
/**
 * Counts what has reached the data path since the platform was last reset.
 */
const requests = async () => (await platform.control.requests({ path: '/rest/v1' })).length

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

describe('a batched reader', () => {
  /** Fails whenever it is asked for one of these. */
  function readerWithout(...broken: string[]) {
    const asked: string[] = []
    const reader = createBatchedReader(async (keys) => {
      asked.push(keys.join(''))
      const bad = keys.find((key) => broken.includes(key))
      if (bad) throw new Error(`no ${bad}`)
      // The key "z" is left out of the answer without an error, which stands for a key that is
      // missing rather than broken.
      return new Map(keys.filter((key) => key !== 'z').map((key) => [key, key.toUpperCase()]))
    }, null)
    return { reader, asked }
  }
  const outcomes = async (reader: (key: string) => Promise<string | null>, keys: string) =>
    (await Promise.allSettled([...keys].map(reader))).map((one) =>
      one.status === 'fulfilled' ? one.value : one.reason.message,
    )

  test('reads once what is asked at once, and what is missing as such', async () => {
    const { reader, asked } = readerWithout()
    // Both calls come before the queued flush, so they share one promise. The three keys of the
    // next line still join that same batch, which is why "abz" is the first read.
    expect(reader('a')).toBe(reader('a'))
    expect(await outcomes(reader, 'abz')).toEqual(['A', 'B', null])
    expect(await reader('a')).toBe('A')
    expect({ asked, flushes: reader.flushes() }).toEqual({ asked: ['abz', 'a'], flushes: 2 })
  })

  test('finds the one key that fails', async () => {
    const { reader, asked } = readerWithout('c')
    expect(await outcomes(reader, 'abcdefgh')).toEqual(['A', 'B', 'no c', 'D', 'E', 'F', 'G', 'H'])
    // The whole batch fails, then "abcd" fails while "efgh" succeeds, so only the first half is
    // split on. "cd" fails next, and reading "c" and "d" singly leaves one rejected key.
    expect(asked).toEqual(['abcdefgh', 'abcd', 'efgh', 'ab', 'cd', 'c', 'd'])
  })

  test('gives up at once when all fails alike', async () => {
    const read = vi.fn(() => Promise.reject(new Error('offline')))
    expect(await outcomes(createBatchedReader(read, null), 'abcd')).toEqual(Array(4).fill('offline'))
    // One read for the batch and one for each half. Both halves fail with the same message, so no
    // half is split further.
    expect(read).toHaveBeenCalledTimes(3)
  })

  test('asks again for a key that is being read, when told to', async () => {
    const { reader, asked } = readerWithout()
    const first = reader('a')
    // Lets the flush move the key from the waiting batch to the running reads. Without this turn,
    // overtake would find the key still in the batch and answer the same promise.
    await null
    expect(await Promise.all([first, reader.overtake('a')])).toEqual(['A', 'A'])
    expect(asked).toEqual(['a', 'a'])
  })
})

describe('grouped reads', () => {
  beforeEach(async () => {
    const { client } = await personDb(platform, DEMO_PEOPLE.ada)
    registerKindHost({ kindDataClient: () => client })
    // The doors load with their first call.
    await readPresentations(['chart'])
    // Wipes the request made by the warm-up call, so the tests count from zero.
    await platform.control.reset()
  })

  test('what a message asks for at once is one request', async () => {
    // The three calls start in the same turn and name different tiers, so they fit into one group.
    const [schemas, components, presentations] = await Promise.all([
      readKindSchemas(['chart', 'contact']),
      readKindComponents(['chart'], 'web'),
      readPresentations(['contact']),
    ])
    expect({
      requests: await requests(),
      schemas: schemas.size,
      components: components.get('chart')?.map(({ componentKey }) => componentKey),
      presentation: presentations.get('contact'),
    }).toEqual({ requests: 1, schemas: 2, components: ['chart'], presentation: { menu_rows: ['copy'] } })
  })

  test('when they can’t be read together, each is read by itself', async () => {
    // The joint request gets this error and the two single ones succeed, which makes three
    // requests in all.
    await platform.control.addFault({ path: '/rest/v1', answer: { kind: 'database-error', code: '42501' } })
    const [schemas, components] = await Promise.all([readKindSchemas(['chart']), readKindComponents(['chart'], 'web')])
    expect({ schemas: schemas.size, components: components.size, requests: await requests() }).toEqual({
      schemas: 1,
      components: 1,
      requests: 3,
    })
  })
})

test('without the host’s word on sessions, a wait ends after five seconds', () => {
  const { warn } = heardConsole()
  vi.useFakeTimers()
  const ready = vi.fn()
  const cancelled = vi.fn()
  whenSessionReady(ready)
  // Cancelled right after it is set up, so this callback must stay silent when the time is over.
  whenSessionReady(cancelled)()
  vi.advanceTimersByTime(5000)
  vi.useRealTimers()
  expect({ hasSession: hasSession(), ready: ready.mock.calls.length, cancelled: cancelled.mock.calls.length }).toEqual({
    hasSession: false,
    ready: 1,
    cancelled: 0,
  })
  // The missing barrier is met three times here, by two waits and one question about the session,
  // yet a single warning is expected.
  expect(warn).toEqual([expect.stringContaining('retries after 5s instead of on sign-in')])
})
