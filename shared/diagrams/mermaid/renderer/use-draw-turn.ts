import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'
import { type RefObject, useCallback, useEffect, useState } from 'react'
import { type DrawTurn, DrawTurns } from './draw-turns'
import { usePrintHold } from './print-hold'

/** Diagrams this near to view are drawn at once. */
const DRAW_ROOT_MARGIN = '1200px 0px'

const turns = new DrawTurns()

/** Says when the diagram in the element may be drawn, and takes notice that its turn has ended. */
export function useDiagramDrawTurn(element: RefObject<Element | null>) {
  const isPrinting = usePrintHold()
  const [isGranted, setGranted] = useState(false)
  const [turn] = useState((): DrawTurn => ({ wake: () => setGranted(true) }))
  const shouldDraw = isGranted || isPrinting

  useEffect(() => {
    turns.join(turn)
    return () => turns.end(turn)
  }, [turn])

  useEffect(() => {
    if (shouldDraw) turns.begin(turn)
  }, [turn, shouldDraw])

  useEffect(() => {
    if (shouldDraw) return
    const watched = element.current
    if (!watched || typeof IntersectionObserver === 'undefined') return setGranted(true)
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) setGranted(true)
      },
      { root: nearestScrollContainer(watched), rootMargin: DRAW_ROOT_MARGIN },
    )
    observer.observe(watched)
    return () => observer.disconnect()
  }, [element, shouldDraw])

  const endTurn = useCallback(() => turns.end(turn), [turn])
  return { shouldDraw, endTurn }
}
