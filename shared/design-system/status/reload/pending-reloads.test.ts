/*
 * Checks with a fake clock how settling one key ends the reloads up to it, and how a reload ends
 * by itself after its time limit.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PendingReloads } from './pending-reloads'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a read ends the older reloads well, its own with its error, and no newer one', async () => {
  const reloads = new PendingReloads()
  const [first, second, third] = [reloads.begin(), reloads.begin(), reloads.begin()]
  reloads.settle(second.key, new Error('No network.'))
  await expect(first.ended).resolves.toBeUndefined()
  await expect(second.ended).rejects.toThrow('No network.')
  // Only the third reload still has its timer; settling the second cleared the first two.
  expect(vi.getTimerCount()).toBe(1)

  vi.advanceTimersByTime(30_000)
  // This comes too late to matter: the time limit has already rejected the third reload and
  // removed it.
  reloads.settle(third.key)
  await expect(third.ended).rejects.toThrow('That is taking too long. Try again in a moment.')
})
