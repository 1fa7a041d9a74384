import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'
import { type RefObject, useEffect } from 'react'
import { headOffset } from './scroll-edges'

const OFFSET = '--orvek-document-sticky-offset'

/** Where the page, or a box around the table, begins to hide what is scrolled. */
export function upperEdge(box: HTMLElement): number {
  const owner = nearestScrollContainer(box)
  if (!owner) return 0
  return owner.getBoundingClientRect().top + (Number.parseFloat(getComputedStyle(owner).scrollPaddingTop) || 0)
}

/**
 * Keeps the head of the table in view while something around the table scrolls. In a box that scrolls by itself, the
 * style sheet does.
 */
export function useHeadInView(scrollBox: RefObject<HTMLElement | null>, isOn: boolean, isReady: boolean): void {
  useEffect(() => {
    const box = scrollBox.current
    const table = isReady && isOn ? box?.querySelector('table') : null
    const head = table?.tHead
    if (!box || !table || !head) return
    let shown = 0
    const follow = () => {
      const isItself = box.scrollHeight > box.clientHeight + 1
      const next = isItself ? 0 : headOffset(upperEdge(box), table.getBoundingClientRect(), head.offsetHeight)
      if (next === shown) return
      shown = next
      // On the table, every row would be styled anew at each step.
      head.style.setProperty(OFFSET, `${next}px`)
    }
    const scroll = ({ target }: Event) => {
      if (target instanceof Node && target !== box && target.contains(box)) follow()
    }
    follow()
    const sizes = new ResizeObserver(follow)
    sizes.observe(box)
    sizes.observe(table)
    window.addEventListener('scroll', scroll, true)
    window.addEventListener('resize', follow)
    return () => {
      sizes.disconnect()
      window.removeEventListener('scroll', scroll, true)
      window.removeEventListener('resize', follow)
      head.style.removeProperty(OFFSET)
    }
  }, [scrollBox, isOn, isReady])
}
