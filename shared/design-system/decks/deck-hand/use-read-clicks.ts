import { doublePressBeganAt, isSecondPress } from '@quendal/design-system/press/double-press'
import { useCallback, useRef, useState } from 'react'

interface Click {
  /** The first of a series counts 1, and a key's 0. */
  readonly detail: number
}

/** Whether a click comes right after another one. The engine counts a mouse's clicks, but not a finger's taps. */
export const isSecondClick = ({ detail }: Click): boolean => detail > 1 || (detail === 1 && isSecondPress())

/**
 * Whether the person can have read what they click. The second click of the double click that has brought this piece has
 * read nothing. The engine counts quick presses on and on, so what tells is whether the first of them came here.
 */
export function useReadClicks(): (click: Click) => boolean {
  const [shownAt] = useState(() => performance.now())
  const beganHere = useRef(false)
  return useCallback(
    (click) => {
      const isFirst = !isSecondClick(click) || (click.detail === 1 && (doublePressBeganAt() ?? 0) >= shownAt)
      beganHere.current ||= isFirst
      return beganHere.current
    },
    [shownAt],
  )
}
