import type { Slices } from '../../source/json-text/format'

/** About half a frame. */
const WORK_MS = 8

/** Runs long work with pauses in which the page draws and hears the person. Answers a function that gives it up. */
export function runInSlices<Result>(work: Slices<Result>, done: (result: Result) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  function goOn(): void {
    const end = performance.now() + WORK_MS
    do {
      const step = work.next()
      if (step.done) {
        done(step.value)
        return
      }
    } while (performance.now() < end)
    timer = setTimeout(goOn)
  }
  timer = setTimeout(goOn)
  return () => clearTimeout(timer)
}
