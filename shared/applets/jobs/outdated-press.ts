import { ageOf } from '@quendal/kit/age'
import { type AppletRefusal, appletRefusal } from '../contract'

/** Longer than all that is read before something is sent, also in a silent network. After it, the computer has slept in between. */
const MEANT_FOR_MS = 600_000

const OUTDATED = appletRefusal(
  'lost_before_start',
  'Your computer went to sleep before this was sent, so nothing was. Try again if you still mean it.',
  { retryable: true },
)

/** Why a press no longer does what it was for: whoever opens the lid on Monday would pay for "Order lunch for today". */
export const refusalOfOutdated = (pressedAt: number): AppletRefusal | undefined =>
  ageOf(pressedAt) > MEANT_FOR_MS ? OUTDATED : undefined
