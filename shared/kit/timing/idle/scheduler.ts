import { globalSlot } from '../../values/global-slot'
import {
  type Cancel,
  type IdleWindow,
  idleWindow,
  NOTHING_TO_CANCEL,
  whenIdle,
  whenLoaded,
  whenPainted,
} from './moments'

interface IdleTask {
  readonly key: string
  readonly priority: number
  readonly callback: () => unknown
}

export interface IdleSchedulerState {
  readonly queue: Map<string, IdleTask>
  flushState: 'idle' | 'waiting' | 'flushing' | 'done'
  /** Each calls off one step of the wait for the flush. */
  readonly cleanupFns: Cancel[]
  /** Called once, after the flush. */
  readonly flushListeners: Set<() => void>
}

/**
 * Runs optional work once the page has loaded and painted, lower priorities first. A key registered again
 * replaces its task. Answers a function that takes a task which still waits out of the queue.
 */
export function registerIdleTask(key: string, priority: number, callback: () => unknown): Cancel {
  const page = idleWindow()
  const state = globalSlot('quendal.kit.idle-scheduler-state', () => createState(page))
  const task = { key, priority, callback }
  if (page && state.flushState === 'done') {
    runSoon(page, task)
    return NOTHING_TO_CANCEL
  }
  state.queue.set(key, task)
  if (page && state.flushState === 'idle') awaitFlush(page, state)
  return () => {
    state.queue.delete(key)
  }
}

function createState(page: IdleWindow | undefined): IdleSchedulerState {
  const state: IdleSchedulerState = { queue: new Map(), flushState: 'idle', cleanupFns: [], flushListeners: new Set() }
  if (page) {
    // For a developer at the console.
    page.__idleSched = () => ({
      flushState: state.flushState,
      pendingCount: state.queue.size,
      pendingKeys: [...state.queue.keys()],
    })
  }
  return state
}

function awaitFlush(page: IdleWindow, state: IdleSchedulerState): void {
  state.flushState = 'waiting'
  const wait = (when: typeof whenIdle, then: () => void) => state.cleanupFns.push(when(page, then))
  wait(whenLoaded, () => wait(whenPainted, () => wait(whenIdle, () => void flush(page, state))))
}

async function flush(page: IdleWindow, state: IdleSchedulerState): Promise<void> {
  if (state.flushState !== 'waiting') return
  state.flushState = 'flushing'
  for (const task of takeQueued(state)) await run(task)
  state.flushState = 'done'
  for (const task of takeQueued(state)) runSoon(page, task)
  for (const listener of state.flushListeners) {
    try {
      listener()
    } catch (error) {
      console.error('[IdleScheduler] Flush listener failed:', error)
    }
  }
  state.flushListeners.clear()
}

function takeQueued({ queue }: IdleSchedulerState): IdleTask[] {
  const tasks = [...queue.values()].sort((a, b) => a.priority - b.priority)
  queue.clear()
  return tasks
}

function runSoon(page: IdleWindow, task: IdleTask): void {
  page.requestAnimationFrame(() => whenIdle(page, () => void run(task)))
}

async function run({ key, callback }: IdleTask): Promise<void> {
  try {
    await callback()
  } catch (error) {
    console.error(`[IdleScheduler] Task "${key}" failed:`, error)
  }
}
