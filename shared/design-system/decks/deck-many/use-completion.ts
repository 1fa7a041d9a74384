/*
 * Calls `onComplete` when the saved condition turns true and is ready again once it turns false,
 * so a new callback alone never causes a second call.
 */
import type { DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import { useEffect, useRef } from 'react'

/** Tells each time that everything is answered and saved. */
export function useCompletion(view: DeckView, isAllAnswered: boolean, onComplete: (() => void) | undefined): void {
  const isSaved = isAllAnswered && !view.answering && view.refusals.size === 0
  const wasTold = useRef(false)
  useEffect(() => {
    if (isSaved && !wasTold.current) onComplete?.()
    wasTold.current = isSaved
  }, [isSaved, onComplete])
}
