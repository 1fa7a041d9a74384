import { nap } from '@quendal/kit/nap'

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
}

const SLICE_MS = 8

/** A timer leaves the page time to draw. The messages of a channel would come one after another before it. */
const PAGE_CLOCK: SliceClock = { now: () => performance.now(), pause: () => nap(0) }

/** Runs the task in slices of a few milliseconds. An abort ends it at the next pause, with the signal's reason. */
export async function runInSlices<Result>(
  steps: Steps<Result>,
  signal: AbortSignal,
  clock: SliceClock = PAGE_CLOCK,
): Promise<Result> {
  await clock.pause()
  let ends = clock.now() + SLICE_MS
  for (;;) {
    signal.throwIfAborted()
    const step = steps.next()
    if (step.done) return step.value
    if (clock.now() < ends) continue
    await clock.pause()
    ends = clock.now() + SLICE_MS
  }
}
