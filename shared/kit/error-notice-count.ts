// Apart from `notify`, so that a button can read the count without loading the notices.
import { globalSlot } from './global-slot'

/** Long enough to draw a notice, and too short for anything else to happen. */
const SAME_MOMENT_MS = 50

const counter = () =>
  globalSlot('quendal.kit.error-notice-count', () => ({ count: 0, lastAt: Number.NEGATIVE_INFINITY }))

/** How many error notices this page has shown. When it rose during an action, the failure has been told. */
export function errorNoticeCount(): number {
  return counter().count
}

/** Whether the code that has just run showed one. */
export function errorNoticeJustShown(): boolean {
  return performance.now() - counter().lastAt < SAME_MOMENT_MS
}

export function countErrorNotice(): void {
  counter().count += 1
  counter().lastAt = performance.now()
}
