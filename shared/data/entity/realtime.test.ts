/*
 * Checks how change notices are gathered into batches and how subscriptions share a channel. Fake
 * timers fix the clock, so the tests compare exact moments: by default a batch is told 150 ms
 * after its last notice, and at most 1000 ms after its first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeChannels } from '../live/testing/fake-channels'
import { consoleLines } from '../testing/console'
import { createEntityRealtime, type EntityListener } from '.'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const TOPIC = 'ov:entity-changes:a:project'

function watching() {
  const manager = fakeChannels()
  const realtime = createEntityRealtime({ manager })
  const began = Date.now()
  function watch(listener: Partial<EntityListener> = {}, token = 'project') {
    const told: unknown[] = []
    const stop = realtime.subscribe(
      { token, organizationIds: ['a', 'a'] },
      { rows: (ids) => told.push([Date.now() - began, ids]), lost: (id) => told.push(`lost ${id}`), ...listener },
    )
    return { told, stop }
  }
  return { manager, watch, send: (notice: unknown) => manager.send(TOPIC, 'entity.changed', notice) }
}

// The first notice is sent at 0 ms. In the first case the second follows at 100, so the batch is
// told at 250. In the steady run the longest wait ends at 1000, just before the eleventh notice,
// which is told alone at 1150.
test.each([
  ['ids once each', [{ ids: ['a', 'b'] }, { ids: ['b'] }], [[250, ['a', 'b']]]],
  ['everything for a notice that names none', [{ ids: ['a'] }, { ids: [] }, { ids: ['b'] }], [[350, null]]],
  ['everything for what cannot be read', [null], [[150, null]]],
  ['nothing of another type', [{ entity_type: 'task', ids: ['a'] }], []],
  [
    'a steady run after a second',
    Array(11).fill({ ids: ['a'] }),
    [
      [1000, ['a']],
      [1150, ['a']],
    ],
  ],
])('notices 100 ms apart are told as %s', (_what, notices, batches) => {
  const { watch, send } = watching()
  const { told } = watch()
  for (const notice of notices) {
    send(notice)
    vi.advanceTimersByTime(100)
  }
  vi.runAllTimers()
  expect(told).toEqual(batches)
})

test('two subscriptions share a channel, which closes with the second', () => {
  const errors = consoleLines('error')
  const { manager, watch, send } = watching()
  // ENTITY_TABLES has no such type, so this opens no channel and adds nothing to the log.
  watch({}, 'sends_none')
  const first = watch()
  const second = watch({
    notice() {
      throw new Error('broken')
    },
  })
  send({ ids: ['a'] })
  first.stop()
  // The notice is still waiting in its batch. The reconnect backfills at once and cancels that
  // timer, hence the single null at 0 ms.
  manager.disconnect()
  manager.reconnect()
  vi.runAllTimers()
  expect({ first: first.told, second: second.told, topics: manager.topics() }).toEqual({
    first: [],
    second: ['lost a', [0, null]],
    topics: [TOPIC],
  })
  second.stop()
  expect(manager.log).toEqual([`open ${TOPIC}`, `close ${TOPIC}`])
  expect(errors[0]?.[0]).toBe('[@quendal/data/entity] a reader of project notices threw; the list still re-reads')
})
