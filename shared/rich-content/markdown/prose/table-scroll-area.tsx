import { sizeWatch } from '@quendal/design-system/chat-clamp/size-watch'
import { cn } from '@quendal/design-system/cn'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'

/** Content that is wider by no more than this fits. */
const TOLERANCE = 2
const LEAST_STEP = 240

const ScrollButtons = clientLazy(
  () => loadWithRecovery(async () => (await import('@quendal/design-system/table/scroll-buttons')).TableScrollButtons),
  { loading: () => <span aria-hidden className="h-11" /> },
)

interface MarkdownTableScrollAreaProps {
  children?: ReactNode
  className?: string
  /** Holds back the buttons that scroll, as while the table still arrives. */
  holdControls?: boolean
}

/** A box in which a wide table scrolls by itself. */
export function MarkdownTableScrollArea({ children, className, holdControls = false }: MarkdownTableScrollAreaProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const [canScrollLeft, setCanScrollLeft] = useState(false)
  const [canScrollRight, setCanScrollRight] = useState(false)
  const canScroll = canScrollLeft || canScrollRight

  useLayoutEffect(() => {
    const box = scroller.current
    if (!box) return
    function measure(scrolled: Element) {
      const room = scrolled.scrollWidth - scrolled.clientWidth
      // From right to left the place is counted from 0 down.
      const isFromRight = getComputedStyle(scrolled).direction === 'rtl'
      const fromLeft = isFromRight ? room + scrolled.scrollLeft : scrolled.scrollLeft
      const hasLeft = fromLeft > TOLERANCE
      const hasRight = fromLeft < room - TOLERANCE
      return () => {
        setCanScrollLeft(hasLeft)
        setCanScrollRight(hasRight)
      }
    }
    const measureBox = () => measure(box)
    const watched = [box, ...(box.firstElementChild ? [box.firstElementChild] : [])]
    const watch = sizeWatch()
    for (const element of watched) watch.watch(element, measureBox)
    const follow = () => measure(box)()
    box.addEventListener('scroll', follow, { passive: true })
    return () => {
      for (const element of watched) watch.forget(element)
      box.removeEventListener('scroll', follow)
    }
  }, [])

  useEffect(() => {
    // The buttons will be wanted soon. Without them the table scrolls by keyboard and touch.
    if (holdControls && canScroll) ScrollButtons.preload().catch(() => {})
  }, [holdControls, canScroll])

  function scroll(direction: -1 | 1) {
    const box = scroller.current
    if (!box) return
    box.scrollBy({
      left: direction * Math.max(LEAST_STEP, box.clientWidth * 0.75),
      behavior: prefersReducedMotion() ? 'auto' : 'smooth',
    })
  }

  return (
    <div data-markdown-table-scroll-area="" className="relative min-w-0">
      <div
        ref={scroller}
        className={cn('focus-ring overflow-x-auto overscroll-x-contain', className)}
        {...(canScroll && { tabIndex: 0, role: 'group', 'aria-label': 'Scrollable table' })}
      >
        {children}
      </div>
      {canScroll && !holdControls && (
        <div role="toolbar" aria-label="Table horizontal scroll controls" className="flex justify-end print:hidden">
          <ScrollButtons canScrollLeft={canScrollLeft} canScrollRight={canScrollRight} scroll={scroll} />
        </div>
      )}
    </div>
  )
}
