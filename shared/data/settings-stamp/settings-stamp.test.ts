/*
 * Tests the stamp and the cache on top of it with a scripted `fetch` and a clock that moves only
 * when a test sets it.
 */
import { expect, test, vi } from 'vitest'
import { createSettingsStamp, type SettingsStamp, serverSettingsStamp, stampedCache } from '.'

function server() {
  const world = { now: 0, stamps: { knobs: 'a', register: 'a', kinds: 'a', admins: 'a' } }
  // The body is made at the moment of the call, so a later change to `world.stamps` shows only in
  // the next read.
  const fetch = vi.fn<typeof globalThis.fetch>(async () => Response.json(world.stamps))
  const log = vi.fn()
  const stamp = createSettingsStamp({ url: 'https://database.test/', key: 'key', now: () => world.now, log, fetch })
  return { world, fetch, log, stamp }
}

test('one read serves all for its window', async () => {
  const { world, fetch, stamp } = server()
  // This `peek` has nothing to return yet but starts the read, which the `current` below joins.
  expect(stamp.peek('kinds')).toBeNull()
  expect(await stamp.current('knobs')).toBe('a')
  expect(stamp.peek('kinds')).toBe('a')
  world.stamps.kinds = 'b'
  // At exactly 60,000 ms the window is over, since an age must be less than it to count as recent.
  world.now = 60_000
  expect(await stamp.current('kinds')).toBe('b')
  expect(fetch.mock.calls.map(([address]) => address)).toEqual(
    Array(2).fill('https://database.test/rest/v1/rpc/web_settings_stamp'),
  )
})

test('a response that lacks a family counts for none: it is read again after a pause, and logged once', async () => {
  const { world, fetch, log, stamp } = server()
  world.stamps.admins = ''
  // The read at 0 fails and sets the retry to 10,000, so 9,999 asks nothing. The second failure
  // falls within 60,000 ms of the logged one and stays silent.
  for (world.now of [0, 9999, 10_000]) expect(await stamp.current('kinds')).toBeNull()
  expect(fetch).toHaveBeenCalledTimes(2)
  expect(log.mock.calls).toEqual([[expect.stringContaining('(the answer has no "admins" stamp)')]])
})

test('a read from before a reset changes nothing', async () => {
  const { world, stamp } = server()
  // The request has already been answered with 'a' when the reset comes.
  const early = stamp.current('kinds')
  stamp.reset()
  world.stamps.kinds = 'b'
  await early
  expect(await stamp.current('kinds')).toBe('b')
})

function counting() {
  let loads = 0
  return async () => ++loads
}

test('a value is served until its stamp changes, and loads of one key are joined', async () => {
  const { world, stamp } = server()
  const [cache, load] = [stampedCache<number>(stamp, 'kinds'), counting()]
  expect(await Promise.all([cache.get('k', load), cache.get('k', load)])).toEqual([1, 1])
  expect(await cache.get('k', load)).toBe(1)
  world.stamps.kinds = 'b'
  world.now = 60_000
  expect({ read: await cache.get('k', load), cached: cache.peek('k') }).toEqual({ read: 2, cached: 2 })
})

test('without a stamp it loads every time, unless it was given a time to keep', async () => {
  const { world, stamp } = server()
  world.stamps.kinds = ''
  // The result counts the loads: 2 means that the second `get` loaded again, 1 that it was served
  // from the cache.
  async function secondLoadOf(stamps: SettingsStamp | null, unknownStampTtlMs: number) {
    const [cache, load] = [stampedCache<number>(stamps, 'kinds', { unknownStampTtlMs, now: () => 0 }), counting()]
    await cache.get('k', load)
    return cache.get('k', load)
  }
  expect({
    outsideServers: await secondLoadOf(serverSettingsStamp(), 5),
    withoutTime: await secondLoadOf(stamp, 0),
    withTime: await secondLoadOf(stamp, 5),
  }).toEqual({ outsideServers: 2, withoutTime: 2, withTime: 1 })
})

test('the earliest written goes first, and a load from before a clear is not stored', async () => {
  const cache = stampedCache<string>(server().stamp, 'kinds', { maxEntries: 2 })
  // Waiting once lets the cache register this load before `clear` runs.
  await cache.get('late', async () => {
    await null
    cache.clear()
    return 'late'
  })
  expect(cache.peek('late')).toBeUndefined()
  // Writing `a` again moves it behind `b`, so `c` pushes out `b`.
  for (const key of 'abac') cache.put(key, key)
  expect({ a: cache.peek('a'), b: cache.peek('b'), c: cache.peek('c') }).toEqual({ a: 'a', b: undefined, c: 'c' })
})
