import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { globalSlot } from '../../values/global-slot'
import { type IdleSchedulerState, registerIdleTask } from '.'
import type { IdleWindow } from './moments'

const SLOT = 'quendal.kit.idle-scheduler-state'

/** A window that draws a frame only when told to, and has only the given ways to wait for idle time. */
function stubWindow(document = { readyState: 'complete', visibilityState: 'visible' }, ways: Partial<IdleWindow> = {}) {
  const frames = new Map<number, () => void>()
  let lastFrame = 0
  const page = Object.assign(new EventTarget(), ways, {
    document,
    requestAnimationFrame: (callback: () => void) => frames.set(++lastFrame, callback) && lastFrame,
    cancelAnimationFrame: (frame: number) => frames.delete(frame),
  })
  vi.stubGlobal('window', page)
  const drawFrame = async () => {
    const due = [...frames.values()]
    frames.clear()
    for (const callback of due) callback()
    await vi.advanceTimersByTimeAsync(1)
  }
  return { page, drawFrame }
}

const schedulerState = () => globalSlot<IdleSchedulerState>(SLOT, () => expect.unreachable())

let ran: string[]
const register = (key: string, priority = 1, says = key) => registerIdleTask(key, priority, () => ran.push(says))

beforeEach(() => {
  ran = []
  vi.useFakeTimers()
})

afterEach(() => {
  Reflect.deleteProperty(globalThis, Symbol.for(SLOT))
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('tasks wait for the load and a frame, then run by priority; a key keeps its first place', async () => {
  const { page, drawFrame } = stubWindow({ readyState: 'loading', visibilityState: 'visible' })
  register('a', 4)
  register('b', 1)
  register('c', 4)
  register('a', 4, 'a again')
  register('taken back')()
  await vi.advanceTimersByTimeAsync(60_000)
  await drawFrame()
  expect(page.__idleSched?.()).toEqual({ flushState: 'waiting', pendingCount: 3, pendingKeys: ['a', 'b', 'c'] })

  page.dispatchEvent(new Event('load'))
  await drawFrame()
  expect(ran).toEqual(['b', 'a again', 'c'])
  expect(vi.getTimerCount()).toBe(0)
})

test.for([
  ['hidden', 250],
  ['visible', 1500],
] as const)('a %s page that draws no frame is waited for %i ms', async ([visibilityState, waitMs]) => {
  stubWindow({ readyState: 'complete', visibilityState })
  register('a')
  await vi.advanceTimersByTimeAsync(waitMs - 1)
  expect(ran).toEqual([])
  await vi.advanceTimersByTimeAsync(2)
  expect(ran).toEqual(['a'])
})

test('tasks run one at a time, and what fails is logged and stops nothing', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { drawFrame } = stubWindow()
  const slow = Promise.withResolvers()
  registerIdleTask('slow', 1, () => slow.promise)
  register('next', 2)
  schedulerState()
    .flushListeners.add(() => JSON.parse('{'))
    .add(() => ran.push('listener'))
  await drawFrame()
  register('during the flush')
  expect(ran).toEqual([])

  slow.reject('no')
  await vi.advanceTimersByTimeAsync(1)
  await drawFrame()
  expect(ran).toEqual(['next', 'listener', 'during the flush'])
  expect(logged.mock.calls).toEqual([
    ['[IdleScheduler] Task "slow" failed:', 'no'],
    ['[IdleScheduler] Flush listener failed:', expect.any(SyntaxError)],
  ])
})

test('after the flush a task runs on its own after the next frame, and cannot be taken back', async () => {
  const { drawFrame } = stubWindow()
  register('first')
  await drawFrame()
  register('late')()
  expect(ran).toEqual(['first'])
  await drawFrame()
  expect(ran).toEqual(['first', 'late'])
})

test('the task scheduler is preferred to idle callbacks, at background priority', async () => {
  const postTask = vi.fn(async (task: () => void) => task())
  const requestIdleCallback = vi.fn(() => 1)
  const { drawFrame } = stubWindow(undefined, { scheduler: { postTask }, requestIdleCallback })
  register('a')
  await drawFrame()
  expect(ran).toEqual(['a'])
  expect(postTask).toHaveBeenCalledExactlyOnceWith(expect.any(Function), { priority: 'background' })
  expect(requestIdleCallback).not.toHaveBeenCalled()
})

test('without a window a task is only queued', () => {
  register('a')
  expect([schedulerState().flushState, [...schedulerState().queue.keys()]]).toEqual(['idle', ['a']])
})
