import { rowScroller } from '@quendal/data-table/table/row-window/body-view'
import { watchIntersection } from '@quendal/kit/page-hooks'
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'

/** How many cards come and go together. */
export const CARDS_PER_STRETCH = 20
/** Of a card that nobody has seen yet, in rem. */
const GUESSED_REM = 8
/** So far beyond what can be seen, cards are drawn already. */
const MARGIN = '800px 0px'

interface CardStretchProps {
  scrollBox: RefObject<HTMLElement | null>
  count: number
  /** The first ones are drawn at once. */
  isFirst: boolean
  /** Draws them wherever they are. */
  isPrinting: boolean
  draw(): ReactNode
}

/** Some cards of a long list. Out of view, only their room is there. */
export function CardStretch({ scrollBox, count, isFirst, isPrinting, draw }: CardStretchProps) {
  const [isNear, setNear] = useState(isFirst)
  const element = useRef<HTMLDivElement>(null)
  const height = useRef<number>(undefined)
  useLayoutEffect(() => {
    const box = element.current
    if (!box) return
    return watchIntersection(box, MARGIN, (isSeen) => {
      // What the person writes in, or has the keyboard in, stays. So does what they may have written in an opened card.
      const isKept = box.contains(document.activeElement) || box.querySelector('[data-orvek-table-expanded-detail]')
      if (!isSeen && isKept) return
      if (!isSeen) height.current = box.offsetHeight
      setNear(isSeen)
    })
  }, [])
  const before = useRef({ isNear, height: 0 })
  useLayoutEffect(() => {
    const box = element.current
    if (!box) return
    const now = box.offsetHeight
    const grown = now - before.current.height
    // Cards that turn out higher than guessed, above the view, would push what is in it.
    if (before.current.isNear !== isNear && grown !== 0 && box.getBoundingClientRect().bottom - grown < 0) {
      const scroller = scrollBox.current && rowScroller(scrollBox.current)
      if (scroller) scroller.scrollTop += grown
    }
    before.current = { isNear, height: now }
  }, [isNear, scrollBox])
  const room = height.current === undefined ? `${count * GUESSED_REM}rem` : `${height.current}px`
  const isDrawn = isNear || isPrinting
  return (
    <div ref={element} data-orvek-card-stretch="" style={isDrawn ? undefined : { height: room }}>
      {isDrawn && draw()}
    </div>
  )
}
