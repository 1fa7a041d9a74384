import { whenDrawn } from '@quendal/kit/when-drawn'
import { useEffect, useState } from 'react'

/** Longer than between the presses of a fast hand. */
const CALM_MS = 500

/**
 * Whether nobody has pressed anything for a moment since the dialog was seen. Whoever chooses the moment of a question could
 * else have the person press fast where its yes will be.
 */
export function useCalm(isWanted: boolean): boolean {
  const [isCalm, setCalm] = useState(false)
  useEffect(() => {
    if (!isWanted || isCalm) return
    const watching = new AbortController()
    let isSeen = false
    let timer: ReturnType<typeof setTimeout>
    const wait = () => {
      clearTimeout(timer)
      if (isSeen) timer = setTimeout(() => setCalm(true), CALM_MS)
    }
    whenDrawn(() => {
      isSeen = !watching.signal.aborted
      wait()
    })
    for (const type of ['pointerdown', 'keydown']) {
      window.addEventListener(type, wait, { capture: true, passive: true, signal: watching.signal })
    }
    return () => {
      watching.abort()
      clearTimeout(timer)
    }
  }, [isWanted, isCalm])
  return isCalm || !isWanted
}
