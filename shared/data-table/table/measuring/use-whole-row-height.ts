import { wholeRowHeight } from '@quendal/data-table/rules/rows/whole-rows'
import { type RefObject, useLayoutEffect } from 'react'

const heightOf = (element: Element | null) => element?.getBoundingClientRect().height ?? 0

/**
 * Ends the box in which rows scroll below a whole one, so that none is cut. It writes the height by hand: the box has it
 * in the frame that shows its new size, and nothing is drawn anew.
 */
export function useWholeRowHeight(box: RefObject<HTMLElement | null>, isWanted: boolean): void {
  useLayoutEffect(() => {
    const element = box.current
    const table = element?.closest('[data-orvek-table]')
    if (!element || !table?.parentElement || !isWanted) return
    function endBelowRow(scroller: HTMLElement) {
      const { scrollTop } = scroller
      // Its own room is only known without the former height.
      scroller.style.maxHeight = ''
      const { clientHeight, offsetHeight, scrollHeight } = scroller
      const whole =
        scrollHeight > clientHeight + 1 &&
        wholeRowHeight({
          height: clientHeight,
          frame: offsetHeight - clientHeight,
          header: heightOf(scroller.querySelector('thead')),
          row: heightOf(scroller.querySelector('tbody > [data-row-id]')),
        })
      if (whole) scroller.style.maxHeight = `${whole.maxHeight}px`
      if (scroller.scrollTop !== scrollTop) scroller.scrollTop = scrollTop
    }
    const sizes = new ResizeObserver(() => endBelowRow(element))
    // What is around decides how much room there is.
    sizes.observe(table)
    sizes.observe(table.parentElement)
    return () => {
      sizes.disconnect()
      element.style.maxHeight = ''
    }
  }, [box, isWanted])
}
