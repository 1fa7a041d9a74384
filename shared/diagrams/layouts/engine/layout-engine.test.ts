/*
 * Checks how `LayoutEngine` queues runs and recovers from failures, using fake engines in place of
 * ELK. Each start of an engine takes the next turn from a list, and the fakes record which graphs
 * were begun and how often an engine was ended.
 */
import type { ElkNode } from 'elkjs/lib/elk-api'
import { afterEach, expect, test, vi } from 'vitest'
import { LayoutEngine, type StartedEngine } from './layout-engine'

afterEach(() => vi.useRealTimers())

const graph = (id: string): ElkNode => ({ id })

/** Engines that answer what is asked of them, or behave as their turn says. */
function engineWith(...turns: ('answers' | 'never answers' | 'breaks' | 'cannot load')[]) {
  const begun: string[] = []
  const ended = vi.fn()
  const engine = new LayoutEngine(async (onBreak): Promise<StartedEngine> => {
    // Once the turns are used up, each further engine answers, which lets the second run succeed.
    const turn = turns.shift() ?? 'answers'
    if (turn === 'cannot load') throw new Error('offline')
    return {
      end: ended,
      layout(asked) {
        begun.push(asked.id)
        if (turn === 'breaks') onBreak(new Error('out of memory'))
        return turn === 'answers' ? Promise.resolve(asked) : new Promise(() => {})
      },
    }
  }, 1000)
  return { engine, begun, ended }
}

test('runs that nobody waits for any more are never begun', async () => {
  const { engine, begun } = engineWith()
  const arriving = Array.from({ length: 50 }, (_, step) => {
    const controller = new AbortController()
    return { controller, run: engine.layout(graph(`step ${step}`), controller.signal) }
  })
  // Queued runs begin in a later microtask, so these aborts come early enough to stop even the
  // first one.
  for (const { controller } of arriving.slice(0, -1)) controller.abort()
  const outcomes = await Promise.allSettled(arriving.map(({ run }) => run))
  expect(begun).toEqual(['step 49'])
  expect(outcomes.filter(({ status }) => status === 'fulfilled')).toHaveLength(1)
})

// The last value counts calls of `end`: an engine that could not load leaves nothing to end.
test.for([
  ['cannot load', 'offline', 0],
  ['breaks', 'out of memory', 1],
  ['never answers', 'The layout engine did not answer.', 1],
] as const)('an engine that %s is replaced for the next run', async ([turn, message, timesEnded]) => {
  vi.useFakeTimers()
  const { engine, ended } = engineWith(turn)
  const first = engine.layout(graph('first'))
  const second = engine.layout(graph('second'))
  // Attached before the timers run, so that the rejection finds a handler.
  const failed = expect(first).rejects.toThrow(message)
  await vi.runAllTimersAsync()
  await failed
  await expect(second).resolves.toEqual({ id: 'second' })
  expect(ended).toHaveBeenCalledTimes(timesEnded)
})
