/*
 * Plays through when EditedLists reads changed lists again and when its mark says that stored
 * lists lack changes. Pages made by one computer share a store, so a mark left by one is found by
 * the next, while the offline and lacksChanges flags are shared by all pages. Each test reports
 * edits, moves a fake clock past the waits and compares the number of reads with what a newly
 * opened page would say. The clock must be faked before a page is opened, and readMark must run
 * before lacksChanges tells anything about that page.
 */
import type { KeptAnswer } from '@quendal/bridges/contract'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditedLists } from './edited-lists'
import { lacksChanges, offlineFlag } from './offline-flag'

beforeEach(() => {
  vi.useFakeTimers()
  offlineFlag.set(false)
  lacksChanges.set(false)
})
afterEach(() => void vi.useRealTimers())

/**
 * Longer than the 300 ms of quiet and the 3000 ms at most that the person's own changes wait. For
 * changes from elsewhere it only equals the quiet time.
 */
const LONG_ENOUGH = 10_000
/**
 * The async form also lets promises settle between timers, so the awaited reads and the removal of
 * the mark are done when it returns.
 */
const pass = (ms = LONG_ENOUGH) => vi.advanceTimersByTimeAsync(ms)

/** A computer on which one page after another is opened. */
function computer() {
  // Belongs to the computer and not to a page, which is how a mark outlasts the page that set it.
  const stored = new Map<string, KeptAnswer>()
  const bridge = {
    // The entry is set during the call itself, before any await, so a mark can be found at once
    // even if nobody waits for keep.
    keep: async (key: string, answer: KeptAnswer) => void stored.set(key, answer),
    kept: async (key: string) => stored.get(key) ?? null,
  }
  return {
    async openPage() {
      const lists = new EditedLists(bridge)
      await lists.readMark()
      return lists
    },
    /** What a page that is opened now would say without a network. */
    async wouldLackChanges() {
      // Opens a page of its own with no lists behind, so it sees only what is stored. It also
      // overwrites the shared lacksChanges flag, so a test that wants the flag of an earlier page
      // must read it first.
      await new EditedLists(bridge).readMark()
      return lacksChanges.get()
    },
  }
}

test('the lists of a source are read again once, when its changes have come to rest', async () => {
  const { openPage, wouldLackChanges } = computer()
  const page = await openPage()
  // Stands for a read that stores its list only when there is a network: the answer false keeps
  // the source among those that are behind.
  const readAgain = vi.fn(async (isOnline: () => boolean) => isOnline())
  for (const order of ['first', 'second', 'third']) {
    page.listsEdited(order === 'third' ? 'customers' : 'orders', readAgain, 'own')
    await pass(100)
  }
  // The edits came at 0, 100 and 200 ms and it is now 300 ms. Each edit starts the quiet time
  // anew, so the read is due at 500 ms, while the mark has stood since the first edit.
  expect({ reads: readAgain.mock.calls.length, lacks: await wouldLackChanges() }).toEqual({ reads: 0, lacks: true })
  await pass()
  // Three edits give two reads, because the second edit of orders replaced the first under the
  // same source key.
  expect({ reads: readAgain.mock.calls.length, lacks: await wouldLackChanges() }).toEqual({ reads: 2, lacks: false })
})

test('what others change is read again too, without haste, and says nothing of the person', async () => {
  const { openPage, wouldLackChanges } = computer()
  const page = await openPage()
  const readAgain = vi.fn(async (isOnline: () => boolean) => isOnline())
  page.listsEdited('orders', readAgain, 'elsewhere')
  // Half of the 10 seconds of quiet that changes from elsewhere wait for. The next pass brings the
  // clock to 15 seconds, past the read.
  await pass(5000)
  expect({ reads: readAgain.mock.calls.length, lacks: await wouldLackChanges() }).toEqual({ reads: 0, lacks: false })
  await pass()
  expect(readAgain).toHaveBeenCalledOnce()
})

test('a change right before a tunnel is read again after it', async () => {
  const { openPage, wouldLackChanges } = computer()
  const page = await openPage()
  const readAgain = vi.fn(async (isOnline: () => boolean) => isOnline())
  offlineFlag.set(true)
  page.listsEdited('orders', readAgain, 'own')
  await pass()
  // The one read fails for want of a network, and its source is put back. Nothing tries again by
  // itself, however long the wait; the mark stays.
  expect({ reads: readAgain.mock.calls.length, lacks: await wouldLackChanges() }).toEqual({ reads: 1, lacks: true })
  // Going online is what wakes the timer, as there is still a source behind. The second read
  // succeeds and takes the mark away.
  offlineFlag.set(false)
  await pass()
  expect({ reads: readAgain.mock.calls.length, lacks: await wouldLackChanges() }).toEqual({ reads: 2, lacks: false })
})

test('a page that opens after one that was closed in the tunnel says so, until it reaches the network', async () => {
  const { openPage, wouldLackChanges } = computer()
  offlineFlag.set(true)
  const closed = await openPage()
  // No time passes after this edit, so its list is never read. Only the mark is left for the next
  // page.
  closed.listsEdited('orders', async () => false, 'own')
  const page = await openPage()
  expect(lacksChanges.get()).toBe(true)
  // This page has no lists of its own behind, so it clears the stored mark along with the flag,
  // even though the offline flag is still set.
  page.networkResponded()
  // The order counts: says is read before wouldLackChanges sets the flag from the store again.
  expect({ says: lacksChanges.get(), later: await wouldLackChanges() }).toEqual({ says: false, later: false })
})
