import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

const TABLE = '[data-orvek-table]'
/**
 * The first of these that is there gets the keyboard: a group of the new answer; where records are shown, the way back.
 */
const NEXT_FOCUS = ['[data-orvek-drill-into]', 'button[data-orvek-drill-crumb]', '[data-orvek-table-group-by]']

/**
 * Whoever goes into a group by key presses a button that is gone a moment later. The keyboard then goes on with what
 * took its place. The mark is any element of the table.
 */
export function useDrillKeyboard(mark: RefObject<Element | null>, questionKey: string): void {
  const last = useRef<Element>(null)
  useEffect(() => {
    const table = mark.current?.closest<HTMLElement>(TABLE)
    const remember = ({ target }: FocusEvent) => {
      last.current = target instanceof Element ? target : null
    }
    table?.addEventListener('focusin', remember)
    return () => table?.removeEventListener('focusin', remember)
  }, [mark])
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs with each new question.
  useLayoutEffect(() => {
    if (!last.current || last.current.isConnected || focusedElement()) return
    const table = mark.current?.closest(TABLE)
    const places = NEXT_FOCUS.map((selector) => table?.querySelector<HTMLElement>(selector))
    focusInPlace(places.find((place) => place != null))
  }, [questionKey])
}
