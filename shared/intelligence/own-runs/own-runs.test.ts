/*
 * Tests the list of runs that a window started, the memory of stopped runs and the check of a
 * chat's model target. Storage and channels are small fakes in memory, and the pages of one fake
 * profile hear each other at once. The clock is faked too, so waits end and stops grow old only as
 * far as a test says.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { checkModelTarget, markStopped, wasStopped } from '.'
import { createStartedHere, type PageChannel } from './started-here'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * `values` is exposed so that a test can read what was stored or copy it into a second storage.
 */
function storageWith(stored: Record<string, string> = {}) {
  const values = new Map(Object.entries(stored))
  return {
    values,
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
    removeItem: (key: string) => void values.delete(key),
  }
}

/** The pages of one profile, which hear each other. */
function newProfile() {
  const pages: { page: PageChannel; hear: (message: { data: unknown }) => void }[] = []
  return () => {
    const page: PageChannel = {
      addEventListener: (_type, hear) => void pages.push({ page, hear }),
      postMessage: (data) => {
        // A page doesn't hear its own messages, as with a real BroadcastChannel.
        for (const other of pages) if (other.page !== page) other.hear({ data })
      },
    }
    return page
  }
}

/**
 * The clock has to move by the 150 ms that a list with a channel gives other windows to claim its
 * id; until then the id's promise stays open.
 */
const settled = async (list: ReturnType<typeof createStartedHere>) => {
  const id = list.tabId()
  await vi.advanceTimersByTimeAsync(150)
  return id
}

test('a window knows its runs after a reload, and a copy of it begins with its own', async () => {
  const join = newProfile()
  const storage = storageWith()
  const first = createStartedHere(storage, join())
  first.note('a')
  const tab = await settled(first)

  // Same content but separate storage, as in a duplicated tab. Both join one profile, so the first
  // window can answer that it holds the id.
  const copied = storageWith(Object.fromEntries(storage.values))
  const copy = createStartedHere(copied, join())
  expect(copy.has('a')).toBe(true)
  copy.note('b')
  expect(await settled(copy)).not.toBe(tab)
  // The inherited run is dropped after the wait, while the one noted during the wait stays.
  expect(['a', 'b'].map(copy.has)).toEqual([false, true])

  // Nobody in a new profile claims the id, so the reloaded window keeps the stored id and runs.
  const reloaded = createStartedHere(copied, newProfile()())
  expect([await settled(reloaded), reloaded.has('b')]).toEqual([await copy.tabId(), true])
})

test('the list keeps the last 200 runs, also without storage or other windows', async () => {
  const list = createStartedHere(undefined, undefined)
  // Notes 201 runs, so just the oldest falls out.
  for (let run = 0; run <= 200; run++) list.note(`${run}`)
  expect(['0', '1', '200'].map(list.has)).toEqual([false, true, true])
})

test('a stopped run is remembered for an hour, even when it cannot be stored', () => {
  const MINUTE = 60_000
  // Of these three entries the first alone has a text id and a time; the others must be skipped
  // without losing it.
  const storage = storageWith({ 'orvek.chat.stopped-runs': '[{"id":"old","at":0},{"id":5},null]' })
  vi.stubGlobal('localStorage', storage)
  markStopped('', 0)
  markStopped('a', 0)
  markStopped('a', MINUTE)
  expect(JSON.parse(storage.values.get('orvek.chat.stopped-runs') ?? '')).toEqual([
    { id: 'old', at: 0 },
    { id: 'a', at: MINUTE },
  ])
  // The second stop at minute 1 is the one that counts: at minute 59 it is 58 minutes old, at
  // minute 61 exactly 60, which is already too old.
  expect([59, 61].map((minutes) => wasStopped(['', 'a'], minutes * MINUTE))).toEqual([true, false])
  expect([wasStopped([], 0), wasStopped('constructor', 0)]).toEqual([false, false])

  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const full = () => {
    throw new Error('full')
  }
  vi.stubGlobal('localStorage', { ...storageWith(), setItem: full })
  markStopped('b', 0)
  // Storage refused the stop, so this can be true only through the page's own map.
  expect([wasStopped('b', MINUTE), logged.mock.calls.length]).toEqual([true, 1])
  logged.mockRestore()
})

test('a chat that must not leave the computer goes to no other model', () => {
  expect([checkModelTarget('nothing-leaves', 'local'), checkModelTarget('any', 'cloud')]).toEqual([
    { allowed: true },
    { allowed: true },
  ])
  expect(checkModelTarget('nothing-leaves', undefined)).toMatchObject({
    code: 'confidential_thread_cloud_target_refused',
  })
})
