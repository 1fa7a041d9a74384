import { nap } from './nap'

/**
 * A long task that pauses now and then, so that the page can answer in between. Whoever runs it decides whether it does:
 * `runAtOnce` for few rows, `runInSlices` for many.
 */
export type Steps<Result> = Generator<undefined, Result, undefined>

/** Rows between two pauses. Also the dearest step stays far below one frame. */
export const ROWS_PER_STEP = 2000
/** The same where each row is read as text. */
export const ROWS_READ_PER_STEP = 100

export function runAtOnce<Result>(steps: Steps<Result>): Result {
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value
}

export interface SliceClock {
  now(): number
  /** Gives way to what the page has to do. */
  pause(): Promise<void>
  /** The task has ended. */
  stop?(): void
}

const SLICE_MS = 8

/** People see a page that draws less often as stuttering. */
const DRAW_EVERY_MS = 50

/**
 * After most slices a message comes back at once, with what the person has typed before it. But no engine draws between
 * messages alone: every now and then a timer leaves it the time. Timers alone would take longer than the work.
 */
function pageClock(): SliceClock {
  const { port1, port2 } = new MessageChannel()
  let drawnAt = Number.NEGATIVE_INFINITY
  return {
    now: () => performance.now(),
    async pause() {
      if (performance.now() - drawnAt < DRAW_EVERY_MS) {
        await new Promise((resolve) => {
          port1.onmessage = resolve
          port2.postMessage(null)
        })
        return
      }
      await nap(0)
      drawnAt = performance.now()
    },
    stop: () => port1.close(),
  }
}

/** Runs the task in slices of a few milliseconds. An abort ends it at the next pause, with the signal's reason. */
export async function runInSlices<Result>(
  steps: Steps<Result>,
  signal?: AbortSignal,
  clock: SliceClock = pageClock(),
): Promise<Result> {
  try {
    await clock.pause()
    let ends = clock.now() + SLICE_MS
    for (;;) {
      signal?.throwIfAborted()
      const step = steps.next()
      if (step.done) return step.value
      if (clock.now() < ends) continue
      await clock.pause()
      ends = clock.now() + SLICE_MS
    }
  } finally {
    clock.stop?.()
  }
}
