/*
 * A full start runs against a test engine: the rows are resolved, handed to `start`, and the
 * request that it posts is read back. The receipt that comes with the answer is then laid over the
 * same rows, so one set of values is followed from rule to display.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { engineFor } from '../../testing/service'
import { applyReceiptToRows, type ContextMismatch, type ContextRow, resolveContextRow } from '.'

// Loading takes real time, which a fake clock doesn't wait for.
beforeAll(() => import('../../start'))
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const rowOf = (row: Partial<ContextRow>) =>
  resolveContextRow({ key: 'note', label: 'Note', origin: 'page', value: 'Short 💧', ...row }, {})

/**
 * In order: short enough to go inline, longer than the usual 200, limited to 0 and so only on
 * request, and kept back by the page.
 */
const ROWS = [
  rowOf({}),
  rowOf({ key: 'long', value: 'x'.repeat(300) }),
  rowOf({ key: 'asked', layers: { surface: { max_inline_chars: 0 } } }),
  rowOf({ key: 'own', layers: { surface: { own: true } } }),
]

test('the service receives of each value what the rules say, and the page can show it', async () => {
  const { engine, posts } = engineFor({}, { answerLine: 0 })
  const told: ContextMismatch[] = []
  const starting = engine.start({
    initiation: 'user',
    surfaceKey: 'test',
    agentId: 'demo',
    input: { text: 'Hi' },
    contextRows: ROWS,
    onContextMismatch: (mismatches: readonly ContextMismatch[]) => told.push(...mismatches),
  })
  // The clock stands still unless it is moved, so awaiting the start before this would hang on any
  // timer it waits for.
  await vi.advanceTimersByTimeAsync(5000)
  const run = await starting
  await vi.advanceTimersByTimeAsync(5000)
  expect(JSON.parse(posts()[0]?.body ?? '')).toMatchObject({
    context: { note: { content: 'Short 💧' }, asked: { max_inline_chars: 0 } },
    context_withheld: ['own'],
  })
  const received = applyReceiptToRows(ROWS, 'message' in run ? run.message?.getSnapshot().contextReceipt : null)
  // The short text counts 7 because the emoji is one character, though its `length` is two.
  expect(received.map(({ delivered, onRequest }) => [delivered?.chars, onRequest?.chars])).toEqual([
    [7, undefined],
    [undefined, 300],
    [undefined, 7],
    [undefined, undefined],
  ])
  // Mismatches are pushed as they come, so an empty list means that the rules and the receipt
  // agreed.
  expect(told).toEqual([])
})
