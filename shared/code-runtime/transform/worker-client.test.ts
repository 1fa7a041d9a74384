/*
 * Drives `WorkerClient` against a scripted worker and a fake clock, so no thread and no compiler
 * take part. Each test starts a client through `start`, which records every worker made and every
 * reason told, then plays the worker's side with `say` or an event. Since requests are numbered
 * from 1 in order of asking, the tests can answer them by literal ids. An `undefined` result means
 * that the page has to compile for itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TransformAnswer } from './code-graph'
import { WorkerClient } from './worker-client'

/**
 * It extends `EventTarget` so that the client's own listeners work on it unchanged, while `posted`
 * and `isOver` record what the client did to it.
 */
class FakeWorker extends EventTarget {
  readonly posted: { id: number; entry: string }[] = []
  isOver = false
  postMessage(request: { id: number; entry: string }) {
    // It throws before recording, as a real worker does when a message can't be cloned.
    if (request.entry === 'unfit') throw new Error('unfit')
    this.posted.push(request)
  }
  terminate() {
    this.isOver = true
  }
  say(data: unknown) {
    this.dispatchEvent(new MessageEvent('message', { data }))
  }
}

const ANSWER: TransformAnswer = { ok: false, error: { code: 'compile_error', message: 'x', retryable: false } }

function start() {
  const workers: FakeWorker[] = []
  const reasons: string[] = []
  const create = () => {
    const worker = new FakeWorker()
    workers.push(worker)
    return worker as unknown as Worker
  }
  const client = new WorkerClient(create, (reason) => reasons.push(reason))
  return { workers, reasons, transform: (entry: string) => client.transform({ [entry]: '' }, entry, {}) }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('answers find their requests by number, in any order', async () => {
  const { workers, transform } = start()
  const answers = [transform('a'), transform('b')]
  const [worker] = workers
  // No request has the id 99, so this message settles nothing. It still counts as a sign of life
  // and moves the client to `loaded`.
  worker?.say({ id: 99, result: null })
  worker?.say({ id: 2, result: ANSWER })
  worker?.say({ id: 1, result: { ...ANSWER, first: true } })
  expect(await Promise.all(answers)).toEqual([{ ...ANSWER, first: true }, ANSWER])
  expect(workers).toHaveLength(1)
})

test('a source that takes too long is given up, and another worker takes the rest', async () => {
  const { workers, reasons, transform } = start()
  const [stuck, next] = [transform('stuck'), transform('next')]
  // 19s stays just inside the 20s for loading. The empty message then ends that limit and starts
  // 15s for `stuck`, so time runs out at 34s, counted from the first request.
  vi.advanceTimersByTime(19_000)
  workers[0]?.say({})
  vi.advanceTimersByTime(15_000)
  expect(await stuck).toMatchObject({ error: { code: 'compile_error', diagnostic: 'stuck' } })
  expect(workers.map(({ isOver, posted }) => [isOver, posted.map(({ entry }) => entry)])).toEqual([
    [true, ['stuck', 'next']],
    [false, ['next']],
  ])
  // `next` was posted again under its old id, 2, so the second worker's answer still finds it.
  workers[1]?.say({ id: 2, result: ANSWER })
  expect(await next).toBe(ANSWER)
  vi.advanceTimersByTime(60_000)
  expect(reasons).toEqual([])
})

test.for<[why: string, fail: (worker: FakeWorker | undefined) => void, reason: string]>([
  ['does not load', () => vi.advanceTimersByTime(20_000), 'the transform worker did not finish loading within 20s'],
  ['fails', (worker) => worker?.dispatchEvent(new Event('error')), 'the transform worker failed (it could not load)'],
])('a worker that %s leaves all to the page, for good', async ([, fail, reason]) => {
  const { workers, reasons, transform } = start()
  const waiting = [transform('a'), transform('b')]
  fail(workers[0])
  // `c` is asked for after the failure. It gets `undefined` at once, and no second worker is made.
  expect(await Promise.all([...waiting, transform('c')])).toEqual([undefined, undefined, undefined])
  expect(reasons).toEqual([reason])
  expect(workers.map(({ isOver }) => isOver)).toEqual([true])
})

test('without a worker the page is told why', async () => {
  const reasons: string[] = []
  const tell = (reason: string) => reasons.push(reason)
  const refuse = () => {
    throw new Error('no')
  }
  await new WorkerClient(undefined, tell).transform({}, '', {})
  await new WorkerClient(refuse, tell).transform({}, '', {})
  const { reasons: ofBody, transform } = start()
  await transform('unfit')
  expect([...reasons, ...ofBody]).toEqual([
    'this runtime has no Web Worker',
    'the transform worker could not start (no)',
    'the transform worker refused the body (unfit)',
  ])
})
