import { type RefObject, useEffect, useRef } from 'react'

/** The time after which the new card has come in. */
const AFTER_MS = 350
const MOST_LOOKED_AT = 5
/** Where the last card's top comes to lie, as a part of the height. */
const FROM_TOP = 0.25

const scrolls = (element: Element) => {
  const { overflowX, overflowY } = getComputedStyle(element)
  return /auto|scroll/.test(`${overflowX} ${overflowY}`) && element.scrollHeight > element.clientHeight
}

function scrollerOf(list: Element): Element {
  let around: Element | null = list
  for (let count = 0; around && count < MOST_LOOKED_AT; count++, around = around.parentElement) {
    if (scrolls(around)) return around
  }
  return list
}

/** Brings the last card of the list into view after each move. The first draw moves nothing: nobody has pressed yet. */
export function useScrollToLast(list: RefObject<HTMLElement | null>, moves: number): void {
  const seen = useRef(moves)
  useEffect(() => {
    if (seen.current === moves) return
    seen.current = moves
    const timer = setTimeout(() => {
      const last = list.current?.lastElementChild
      if (!list.current || !last) return
      const scroller = scrollerOf(list.current)
      const down = last.getBoundingClientRect().top - scroller.getBoundingClientRect().top
      const top = Math.max(0, down + scroller.scrollTop - FROM_TOP * scroller.clientHeight)
      const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches
      scroller.scrollTo({ top, behavior: isCalm ? 'auto' : 'smooth' })
    }, AFTER_MS)
    return () => clearTimeout(timer)
  }, [list, moves])
}
