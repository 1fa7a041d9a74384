/*
 * Checks how `TaskWriter` lines up ticks and joins them with the texts that the page draws. The
 * saves stay open until a test ends them, so each test sets the order of saving, failing and
 * drawing, and then compares the texts that were handed to `save`.
 */
import { expect, test } from 'vitest'
import { TaskWriter } from './task-source'

const tick = (text: string, index: number) => ({ text, index, checked: true })

/** A writer whose saves end when the test says so. */
function writerOf(source: string) {
  // In the order of the calls: `saves[1]` belongs to the second text that was saved.
  const saves: { next: string; end: PromiseWithResolvers<void> }[] = []
  const save = (next: string) => {
    const end = Promise.withResolvers<void>()
    saves.push({ next, end })
    return end.promise
  }
  return { writer: new TaskWriter({ source, save }), save, saves }
}

test('a tick waits for the one before, and neither undoes the other', async () => {
  const { writer, save, saves } = writerOf('- [ ] a\n- [ ] b\n- [ ] c')
  const ticks = [writer.toggle(tick('a', 0)), writer.toggle(tick('b', 1))]
  // Two ticks were given but one save has begun, as the second waits for the first to end. It
  // polls because `toggle` loads code before it saves.
  await expect.poll(() => saves.length).toBe(1)
  saves[0]?.end.resolve()
  await expect.poll(() => saves.length).toBe(2)
  // The page draws what the first tick has saved only now, and once more for another reason.
  writer.follow({ source: '- [x] a\n- [ ] b\n- [ ] c', save })
  // The same text with another `save` swaps only the function. If it reset the text too, the third
  // tick would lose the one on b.
  writer.follow({ source: '- [x] a\n- [ ] b\n- [ ] c', save: (next) => save(next) })
  saves[1]?.end.resolve()
  expect(await Promise.all(ticks)).toEqual([true, true])
  const third = writer.toggle(tick('c', 2))
  await expect.poll(() => saves.length).toBe(3)
  saves[2]?.end.resolve()
  await third
  expect(saves.map(({ next }) => next)).toEqual([
    '- [x] a\n- [ ] b\n- [ ] c',
    '- [x] a\n- [x] b\n- [ ] c',
    '- [x] a\n- [x] b\n- [x] c',
  ])
})

test('a text that the page skipped is somebody else’s when it comes later', async () => {
  const { writer, save, saves } = writerOf('- [ ] a\n- [ ] b')
  const ticks = [writer.toggle(tick('a', 0)), writer.toggle({ ...tick('a', 0), checked: false })]
  for (const index of [0, 1]) {
    await expect.poll(() => saves.length).toBe(index + 1)
    saves[index]?.end.resolve()
  }
  await Promise.all(ticks)
  // The second save led back to the drawn text, so nothing is awaited any more. This text
  // therefore counts as a foreign change, and the tick on b builds on it.
  writer.follow({ source: '- [x] a\n- [ ] b', save })
  void writer.toggle(tick('b', 1))
  await expect.poll(() => saves[2]?.next).toBe('- [x] a\n- [x] b')
})

test('a tick that could not be saved is taken back, and only that one', async () => {
  const { writer, saves } = writerOf('- [ ] a\n- [ ] b')
  const [first, second] = [writer.toggle(tick('a', 0)), writer.toggle(tick('b', 1))]
  await expect.poll(() => saves.length).toBe(1)
  saves[0]?.end.reject(new Error('away'))
  await expect(first).rejects.toThrow('away')
  // The failure restored the text from before the first tick, and the queue went on: a is open
  // again, b is ticked.
  await expect.poll(() => saves[1]?.next).toBe('- [ ] a\n- [x] b')
  saves[1]?.end.resolve()
  expect(await second).toBe(true)
})

test('a change by somebody else is kept, and a task that it took away is not found', async () => {
  const { writer, save, saves } = writerOf('- [ ] a\n- [ ] b')
  writer.follow({ source: '- [ ] b\n- [ ] new', save })
  expect(await writer.toggle(tick('a', 0))).toBe(false)
  // The tick still names index 1 although b has moved up to 0, and it is found all the same.
  const found = writer.toggle(tick('b', 1))
  await expect.poll(() => saves[0]?.next).toBe('- [x] b\n- [ ] new')
  saves[0]?.end.resolve()
  expect(await found).toBe(true)
})
