import { QUESTION_EVENT } from '@quendal/kit/question-event'
import { useEffect } from 'react'

let questions = 0

function count(change: 1 | -1): void {
  questions += change
  window.dispatchEvent(new CustomEvent(QUESTION_EVENT, { detail: questions > 0 }))
}

/** While this is wanted, the window shows nothing of framed pages above this one, such as the bubbles of their fields. */
export function useNothingAbove(isWanted: boolean): void {
  useEffect(() => {
    if (!isWanted) return
    count(1)
    return () => count(-1)
  }, [isWanted])
}
