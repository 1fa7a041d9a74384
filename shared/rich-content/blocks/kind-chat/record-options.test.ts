/*
 * Checks when the options of a record notify their listeners and how long they count as claimed,
 * with fake timers so that the wait takes no real time.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { EXPECTATION_MS, RecordOptions } from './record-options'

beforeEach(() => {
  vi.useFakeTimers()
  // The function returned from beforeEach runs as cleanup after the test.
  return () => void vi.useRealTimers()
})

const option = (key: string, label = key) => ({ key, label, run() {} })

test('options carry the name of their source, and only a change that shows is told', () => {
  const options = new RecordOptions()
  const told = vi.fn()
  options.subscribe(told)
  options.publish('notes', [option('pin')])
  const takeBack = options.publish('files', [option('save')])
  const run = vi.fn()
  // Only the action differs, which doesn't show, so nobody is told; yet the option gathered
  // earlier must run the new action.
  options.publish('notes', [{ ...option('pin'), run }])
  options.options[0]?.run()
  expect(run).toHaveBeenCalledOnce()
  expect({ keys: options.options.map(({ key }) => key), told: told.mock.calls.length }).toEqual({
    keys: ['notes:pin', 'files:save'],
    told: 2,
  })
  takeBack()
  // A second release does nothing, so the count of calls rises by one only.
  takeBack()
  expect({ keys: options.options.map(({ key }) => key), told: told.mock.calls.length }).toEqual({
    keys: ['notes:pin'],
    told: 3,
  })
})

test('they count as shown while somebody claims them, or for a while is expected to', () => {
  const options = new RecordOptions()
  const seen: boolean[] = []
  options.subscribe(() => void seen.push(options.isClaimed))
  options.expect(true)
  const release = options.claim()
  vi.advanceTimersByTime(EXPECTATION_MS)
  release()
  const cancel = options.expect(false)
  vi.advanceTimersByTime(EXPECTATION_MS * 2)
  cancel()
  // The claim outlasts the first expectation, so false comes only at its release. The second
  // expectation has no timer and holds until it is cancelled.
  expect(seen).toEqual([true, false, true, false])
})
