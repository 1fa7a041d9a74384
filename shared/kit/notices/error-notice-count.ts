// Apart from `notify`, so that a button can read the count without loading the notices.
import { globalSlot } from '../values/global-slot'

const counter = () => globalSlot('quendal.kit.error-notice-count', () => ({ count: 0 }))

/** How many error notices this page has shown. When it rose during an action, the failure has been told. */
export function errorNoticeCount(): number {
  return counter().count
}

export function countErrorNotice(): void {
  counter().count += 1
}
