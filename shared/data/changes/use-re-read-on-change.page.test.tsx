/*
 * Runs the hook in a rendered component and drives it through the registration it leaves behind,
 * as a change listener would. The first test follows the one-second gate and the clean-up, the
 * second the lookup of a record type for a table.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { bindRecordTypes } from './record-types'
import { recordTypes, registrationsFor } from './registrations'
import { receiptWith, resetNews } from './testing/news'
import { type ReReadTarget, useReReadOnChange } from './use-re-read-on-change'

afterEach(() => {
  bindRecordTypes(undefined)
  resetNews()
})

const listOf = (target: ReReadTarget, reload = () => {}) =>
  renderHook((given?: () => void) => useReReadOnChange(target, given ?? reload))

test('three changes in a second reload twice, with the newest reload, and not after the list has left', async () => {
  const [first, newest] = [vi.fn(), vi.fn()]
  const list = await listOf({ recordType: 'task' }, first)
  // Registration follows an asynchronous module load, so it is awaited with real timers before the
  // fake ones are set.
  await expect.poll(recordTypes).toEqual(['task'])
  await list.rerender(newest)
  const [view] = registrationsFor('task')

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // The first call reloads at once and opens the gap; the other two together owe one reload, which
  // runs at 1000 ms.
  for (const _change of [1, 2, 3]) view?.reread(receiptWith())
  vi.advanceTimersByTime(999)
  expect(newest).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(1)
  // This falls into the gap that the second reload opened, so it is owed until unmounting clears
  // the timer.
  view?.rereadAll?.()
  await list.unmount()
  vi.advanceTimersByTime(5000)
  view?.rereadAll?.()
  expect(first).not.toHaveBeenCalled()
  expect(newest).toHaveBeenCalledTimes(2)
  expect(recordTypes()).toEqual([])
})

test('a table is registered under its record type, if it has one', async () => {
  const heard = heardConsole()
  bindRecordTypes({
    recordTypeForTable: (_schema, table) => (table === 'lost' ? Promise.reject() : table === 'tasks' ? 'task' : null),
    archivedKindOf: () => null,
  })
  // `other` has no record type and stays silent; only the rejected lookup of `lost` is reported.
  for (const table of ['other', 'lost', 'tasks']) await listOf({ schema: 'projects', table })
  await expect.poll(recordTypes).toEqual(['task'])
  expect(heard.error).toEqual([
    'data: the table:projects.lost list could not register for changes, so it will not update by itself',
  ])
})
