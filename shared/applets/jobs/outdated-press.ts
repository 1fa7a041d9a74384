import { isOutdatedPress } from '@quendal/kit/time-since'
import { type AppletRefusal, appletRefusal } from '../contract'

const OUTDATED = appletRefusal(
  'lost_before_start',
  'Your computer went to sleep before this was sent, so nothing was. Try again if you still mean it.',
  { retryable: true },
)

/** Why a press no longer does what it was for. */
export const refusalOfOutdated = (pressedAt: number): AppletRefusal | undefined =>
  isOutdatedPress(pressedAt) ? OUTDATED : undefined
