import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type RefObject, useCallback, useEffect, useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { bodyView, rowScroller } from './body-view'
import { type DrawnRange, rowWindow } from './drawn-rows'
import { heightOfRows, type RowHeights, topOfRow } from './row-heights'
import { useIsPrinting } from './use-is-printing'

interface RowWindowOptions {
  scrollBox: RefObject<HTMLElement | null>
  body: RefObject<HTMLElement | null>
  heights: RowHeights
  /** False draws all rows. */
  isOn: boolean
}

export interface RowWindow {
  readonly range: DrawnRange
  /** Scrolls to a row that isn't drawn, and draws it. */
  reveal(place: number): void
}

/** Keeps the room of all rows, whichever are drawn. */
const ROWS_HEIGHT = '--orvek-rows-height'

const NOTHING: DrawnRange = { from: 0, to: 0 }

/** Follows which rows can be seen. Paper shows all. */
export function useRowWindow({ scrollBox, body, heights, isOn }: RowWindowOptions): RowWindow {
  const [inView, setInView] = useState(NOTHING)
  const isPrinting = useIsPrinting()
  const latest = useLatestRef(heights)
  const read = useCallback(() => {
    const [box, rows] = [scrollBox.current, body.current]
    if (!box || !rows) return
    const next = rowWindow(latest.current, bodyView(box, rows))
    setInView((before) => (before.from === next.from && before.to === next.to ? before : next))
  }, [scrollBox, body, latest])

  const height = heightOfRows(heights)
  // The height is written before rows are exchanged: the engine may lay out the table in the midst of that, and scrolls
  // back if it is too short then.
  useLayoutEffect(() => {
    const style = scrollBox.current?.style
    if (!isOn || !style) return
    style.setProperty(ROWS_HEIGHT, `${height}px`)
    return () => void style.removeProperty(ROWS_HEIGHT)
  }, [isOn, height, scrollBox])
  // biome-ignore lint/correctness/useExhaustiveDependencies: with other rows, others are in view.
  useLayoutEffect(() => {
    if (isOn) read()
  }, [isOn, read, height])
  useEffect(() => {
    if (!isOn) return
    const scroll = ({ target }: Event) => {
      // Drawn at once: the frame that shows the new place must have its rows.
      if (target instanceof Node && target.contains(scrollBox.current)) flushSync(read)
    }
    window.addEventListener('scroll', scroll, true)
    window.addEventListener('resize', read)
    const sizes = new ResizeObserver(read)
    if (scrollBox.current) sizes.observe(scrollBox.current)
    return () => {
      window.removeEventListener('scroll', scroll, true)
      window.removeEventListener('resize', read)
      sizes.disconnect()
    }
  }, [isOn, read, scrollBox])

  return {
    range: isOn && !isPrinting ? inView : { from: 0, to: heights.count },
    reveal(place) {
      const [box, rows] = [scrollBox.current, body.current]
      const scroller = box && rowScroller(box)
      if (!isOn || !box || !rows || !scroller) return
      const view = bodyView(box, rows)
      const top = topOfRow(latest.current, place)
      const beyond = top < view.offset ? top - view.offset : top + latest.current.rowHeight - view.offset - view.height
      if (top < view.offset || beyond > 0) scroller.scrollTop += beyond
      flushSync(read)
    },
  }
}
