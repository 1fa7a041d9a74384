// What the hooks that read a source have in common.
import type { DataPortError } from '@quendal/data/entity'
import { useEffect, useLayoutEffect, useMemo } from 'react'
import type { AppletError } from '../../contract'
import { appletErrorOf } from '../../jobs/refusals'
import { useFrame } from '../frame/context'
import { reportOnce } from '../frame/report-once'

export type ReadStatus = 'idle' | 'loading' | 'saving' | 'ready' | 'error'

export function readStatusOf(at: {
  readonly error: unknown
  readonly loading: boolean
  readonly saving?: boolean
}): ReadStatus {
  // First, since forms go by it: whoever pressed a second time while the rows cannot be read would save twice.
  if (at.saving) return 'saving'
  if (at.error) return 'error'
  return at.loading ? 'loading' : 'ready'
}

/** Keeps the applet hidden until this first read has answered. */
export function useFirstAnswer(isWaiting: boolean): void {
  const { firstAnswer } = useFrame()
  // Before the first paint, or the applet would show for a moment.
  useLayoutEffect(() => (isWaiting ? firstAnswer.hold() : undefined), [firstAnswer, isWaiting])
}

/** A refused read as the applet's error. The host hears of it once, however many parts show the same source. */
export function useReadError(refusal: DataPortError | null | undefined, where: string): AppletError | null {
  const { channel } = useFrame()
  const error = useMemo(() => (refusal ? appletErrorOf(refusal) : null), [refusal])
  useEffect(() => {
    // Some applets ask whether something can be done here, so "not supported" is no fault.
    if (refusal && error && error.code !== 'not_supported') reportOnce(channel, refusal, error, where)
  }, [channel, refusal, error, where])
  return error
}
