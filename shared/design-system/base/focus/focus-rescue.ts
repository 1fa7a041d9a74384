import { useCallback, useLayoutEffect, useRef } from 'react'
import { focusedElement, focusInPlace, tabbablesIn, triggerOf } from './focus-moves'

/** An element and what stood beside it. A removed element no longer knows. */
interface Place {
  readonly element: HTMLElement
  readonly neighbours: readonly (Element | null)[]
}

function placesUpFrom(start: HTMLElement | null | undefined): Place[] {
  const places: Place[] = []
  for (let element = start; element && element !== document.body; element = element.parentElement) {
    places.push({ element, neighbours: [element.nextElementSibling, element.previousElementSibling] })
  }
  return places
}

function firstStopIn(element: Element | null): HTMLElement | undefined {
  if (!(element instanceof HTMLElement) || !element.isConnected) return undefined
  return element.tabIndex >= 0 && !element.matches(':disabled') ? element : tabbablesIn(element)[0]
}

/**
 * Answers what to call once the content has closed. When its opener has left the page meanwhile (a row of a live
 * table) and nothing has the keyboard, the next row gets it, or whatever is nearest.
 */
export function useFocusRescue(content: HTMLElement | null): () => void {
  const places = useRef<Place[]>([])
  useLayoutEffect(() => {
    if (content) places.current = placesUpFrom(triggerOf(content) ?? focusedElement())
  }, [content])

  return useCallback(() => {
    const remembered = places.current
    places.current = []
    const gone = remembered.findLast(({ element }) => !element.isConnected)
    if (!gone || focusedElement()) return
    const around = remembered.map(({ element }) => element).filter((element) => element.isConnected)
    for (const candidate of [...gone.neighbours, ...around]) {
      const stop = firstStopIn(candidate)
      if (stop) return focusInPlace(stop)
    }
  }, [])
}
