import { useLayoutEffect } from 'react'
import { outdatePresses } from './outdated-presses'

/** For what opens or comes under the pointer: no press that was meant for what was there reaches it, nor what it leaves behind. */
export function useArrival(isThere = true): void {
  useLayoutEffect(() => {
    if (!isThere) return
    outdatePresses()
    return outdatePresses
  }, [isThere])
}
