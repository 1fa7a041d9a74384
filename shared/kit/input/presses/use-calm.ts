import { useEffect, useState } from 'react'
import { whenDrawn } from '../../pages/when-drawn'
import { CALM_MS } from './times'

/**
 * Whether the question has been seen for a moment. Whoever chooses the moment of a question could else have the person press where
 * its yes will be.
 */
export function useCalm(isWanted: boolean): boolean {
  const [isCalm, setCalm] = useState(false)
  useEffect(() => {
    if (!isWanted) return
    let timer: ReturnType<typeof setTimeout> | undefined
    whenDrawn(() => {
      timer = setTimeout(setCalm, CALM_MS, true)
    })
    return () => clearTimeout(timer)
  }, [isWanted])
  return isCalm || !isWanted
}
