import { QUESTION_EVENT } from '@quendal/kit/question-event'
import { useEffect } from 'react'

/** While this is wanted, the window shows nothing of framed pages above this one, such as the bubbles of their fields. */
export function useNothingAbove(isWanted: boolean): void {
  useEffect(() => {
    if (!isWanted) return
    const tell = (detail: boolean) => window.dispatchEvent(new CustomEvent(QUESTION_EVENT, { detail }))
    tell(true)
    return () => void tell(false)
  }, [isWanted])
}
