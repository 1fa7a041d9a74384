import { toast } from '@quendal/kit/notify'
import { useEffect, useRef } from 'react'

interface End {
  /** What has become of the rows. */
  readonly sentence: string
  /** Rows are missing. */
  readonly isPartial: boolean
}

/**
 * Rows still go in when their dialog is closed. A request without an answer is then given up by itself, and the person
 * hears of the end in a notice.
 */
export function useImportStop() {
  const stop = useRef(new AbortController())
  const now = useRef({ isGone: false, isSilent: false })
  useEffect(() => {
    now.current.isGone = false
    return () => {
      now.current.isGone = true
      if (now.current.isSilent) stop.current.abort()
    }
  }, [])
  return {
    begin(): AbortSignal {
      stop.current = new AbortController()
      return stop.current.signal
    },
    stop: () => stop.current.abort(),
    silence(isSilent: boolean): void {
      now.current.isSilent = isSilent
      if (isSilent && now.current.isGone) stop.current.abort()
    },
    tellIfGone({ sentence, isPartial }: End): void {
      if (!now.current.isGone) return
      if (!isPartial) toast.success(sentence)
      else {
        const description = 'Save the same rows to the same table again to go on. No row comes twice.'
        toast.warning(sentence, { description, duration: Number.POSITIVE_INFINITY })
      }
    },
  }
}
