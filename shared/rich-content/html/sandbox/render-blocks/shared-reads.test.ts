/*
 * Runs SharedReads against a reader that counts its calls, with fake timers so that the thirty
 * seconds pass at will. The tests follow one answer through its life: shared while it is fresh,
 * dropped when it fails, is refused or expires, and shut out when a change overtakes it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SharedReads } from './shared-reads'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function startReads(answers: Record<string, () => Promise<string>> = {}) {
  const reads = new SharedReads<string>((answer) => answer !== 'refused')
  // The number is the count of calls so far, this one included, so a repeated 'a 1' proves that
  // the reader was not called again.
  const reader = vi.fn((key: string) => answers[key]?.() ?? Promise.resolve(`${key} ${reader.mock.calls.length}`))
  return { reads, reader, read: (key = 'a') => reads.read(reader, key) }
}

test('an answer is shared for half a minute', async () => {
  const { reads, reader, read } = startReads()
  expect(await Promise.all([read(), read(), read('b')])).toEqual(['a 1', 'a 1', 'b 2'])
  await vi.advanceTimersByTimeAsync(29_000)
  expect([await read(), reads.settled(reader, 'a')]).toEqual(['a 1', 'a 1'])
  // The life is counted from when the answer settled, here at 0, so at 31,000 the timer set for
  // 30,000 has run.
  await vi.advanceTimersByTimeAsync(2000)
  expect([reads.settled(reader, 'a'), await read()]).toEqual([undefined, 'a 3'])
})

test('what failed, was refused or never came is asked for again', async () => {
  const { reader, read } = startReads({
    broken: () => Promise.reject(new Error('No.')),
    refused: () => Promise.resolve('refused'),
    hung: () => new Promise(() => {}),
  })
  for (const key of ['broken', 'refused']) for (let time = 0; time < 2; time++) await read(key).catch(() => {})
  void read('hung')
  await vi.advanceTimersByTimeAsync(31_000)
  void read('hung')
  expect(reader.mock.calls.flat()).toEqual(['broken', 'broken', 'refused', 'refused', 'hung', 'hung'])
})

test('a read that began before a change is not kept, and who shows it reads again', async () => {
  const first = Promise.withResolvers<string>()
  const answers = { a: () => first.promise }
  const { reads, reader, read } = startReads(answers)
  const readAgain = vi.fn()
  reads.listen({ key: 'a', readAgain })
  const old = read()
  // The read is still under way here, so its entry goes before it has an answer, and 'old' settles
  // into an entry that nobody can find.
  reads.change('a')
  reads.change('b')
  first.resolve('old')
  await old
  expect([reads.settled(reader, 'a'), readAgain.mock.calls]).toEqual([undefined, [[false]]])
  // Without `isOthers` the listeners hear nothing, which is why only one `true` is added.
  reads.forget()
  reads.forget({ isOthers: true })
  expect(readAgain.mock.calls).toEqual([[false], [true]])
})
