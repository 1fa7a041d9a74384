import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { failure, type RecordsClient, type RecordsResult, success } from '@quendal/records'
import { stopClock } from '@quendal/records/testing/clock'
import { expect, test, vi } from 'vitest'
import { changedCells } from './changed-cells'
import { ReadCache } from './read-cache'
import { sharedAnswer } from './shared-answers'

const REFUSED = failure({ code: 'door', message: 'Ask Mara for access.' })
const NEVER_SENT = failure({ code: 'internal', message: 'session custody read: unavailable' })

function pageOf(actor = { actor: 'user' }) {
  const sessions = new Set<() => void>()
  const onSession = (listener: () => void) => {
    sessions.add(listener)
    return () => void sessions.delete(listener)
  }
  const client = { config: { dataSource: { onSession }, organizationId: 'org', actor } } as unknown as RecordsClient
  return { client, signIn: () => [...sessions].forEach((listener) => void listener()) }
}

/** A read that gives these answers in turn, the last one for good. */
const answering = (...answers: RecordsResult<unknown>[]) =>
  vi.fn(async () => (answers.length > 1 ? answers.shift() : answers[0]) as RecordsResult<unknown>)

const settled = () => vi.advanceTimersByTimeAsync(0)

test('components share one read, and its answer outlives them for five minutes', async () => {
  stopClock()
  const [cache, { client }, run] = [new ReadCache(), pageOf(), answering(success([1]))]
  const entry = cache.entryFor(client, 'tables', run)
  const leave = [entry.hold(), cache.entryFor(client, 'tables', run).hold()]
  await settled()
  for (const go of leave) go()
  await vi.advanceTimersByTimeAsync(299_000)
  const again = cache.entryFor(client, 'tables', run)
  again.hold()()
  expect([again.snapshot, run.mock.calls.length]).toEqual([{ data: [1], loading: false }, 1])
  await vi.advanceTimersByTimeAsync(300_000)
  cache.entryFor(client, 'tables', run).hold()
  expect(run).toHaveBeenCalledTimes(2)
})

test('of those that nobody shows, 24 stay', async () => {
  stopClock()
  const [cache, { client }] = [new ReadCache(), pageOf()]
  const entries = Array.from({ length: 26 }, (_, index) =>
    cache.entryFor(client, `table:${index}`, answering(success(1))),
  )
  await vi.advanceTimersByTimeAsync(1000)
  expect(entries.map(({ isClosed }) => isClosed)).toEqual([true, true, ...Array(24).fill(false)])
})

test('a page of many reads asks each of them once', async () => {
  stopClock()
  const [cache, { client }, run] = [new ReadCache(), pageOf(), answering(success(1))]
  const keys = Array.from({ length: 30 }, (_, index) => `level:${index}`)
  const drawn = [...keys, ...keys].map((key) => cache.entryFor(client, key, run))
  for (const entry of drawn) entry.hold()
  await settled()
  expect(run).toHaveBeenCalledTimes(30)
})

test('a failed read again keeps what is on screen, and says so until it succeeds', async () => {
  stopClock()
  const [toasts, heard] = [recordToasts(), heardConsole()]
  const run = answering(success([1]), REFUSED, success([1]))
  const entry = new ReadCache().entryFor(pageOf().client, 'tables', run)
  entry.hold()
  await settled()
  const { data } = entry.snapshot
  await entry.read()
  expect([entry.snapshot.data === data, entry.snapshot.error, heard.error.length]).toEqual([true, undefined, 1])
  await entry.read()
  expect(entry.snapshot.data).toBe(data)
  expect(toasts).toEqual([
    ['error', 'Not refreshed', expect.objectContaining({ description: 'Ask Mara for access.' })],
    ['dismiss', 'records-reread-failed'],
  ])
})

test('a read that came before its session is asked again with it', async () => {
  stopClock()
  const [page, run] = [pageOf(), answering(NEVER_SENT, success('orders'))]
  const entry = new ReadCache().entryFor(page.client, 'tables', run)
  entry.hold()
  await settled()
  expect(entry.snapshot.error?.code).toBe('internal')
  page.signIn()
  await settled()
  expect([entry.snapshot.data, run.mock.calls.length]).toEqual(['orders', 2])
})

test('the next person of the page sees nothing of the former one', async () => {
  stopClock()
  const cache = new ReadCache()
  const slow = Promise.withResolvers<RecordsResult<unknown>>()
  const run = vi.fn(async () => success('hers') as RecordsResult<unknown>)
  const entry = cache.entryFor(pageOf().client, 'tables', run)
  entry.hold()
  await settled()
  run.mockImplementationOnce(() => slow.promise)
  const late = entry.read()
  run.mockImplementation(async () => success('his'))
  cache.forgetPerson()
  expect(entry.snapshot).toEqual({ loading: true })
  slow.resolve(success('hers'))
  await late
  await settled()
  expect(entry.snapshot.data).toBe('his')
})

test('changed cells are found by record', () => {
  const same = { id: 'c', document: { a: 1 } }
  const before = { rows: [{ id: 'a', document: { name: 'A', tags: ['x'] } }, same, { id: 'd', document: 'text' }] }
  const after = {
    rows: [{ id: 'a', document: { name: 'A', tags: ['y'], due: 1 } }, { id: 'b' }, same, { id: 'd', document: {} }],
  }
  expect([...changedCells(before, after)]).toEqual([['a', ['tags', 'due']]])
})

test('a shared answer is kept for its time, a failed one not at all', async () => {
  stopClock()
  const [{ client }, ask] = [pageOf(), answering(REFUSED, success('options'))]
  const options = () => sharedAnswer(client, 'field_options:f', ask, 10_000)
  await Promise.all([options(), options()])
  expect(ask).toHaveBeenCalledTimes(1)
  await options()
  await vi.advanceTimersByTimeAsync(9_000)
  await options()
  expect(ask).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(2_000)
  await options()
  expect(ask).toHaveBeenCalledTimes(3)
})
