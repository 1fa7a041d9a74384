import { type RefObject, useEffect } from 'react'

const ROWS = 'tbody > tr[data-row-id]'
const CONTENTS = '[data-orvek-cell-content]'
/** What each row whose text stands on more than one line is marked with. */
const MARK = 'data-orvek-row-lines'
const SEVERAL = 'several'

/** Part of a line: letters of one line may stand a little higher or lower. */
const LINE_SHARE = 0.75
const UNKNOWN_LINE_PX = 10

function wraps(content: Element): boolean {
  const texts = document.createRange()
  texts.selectNodeContents(content)
  const clipped = content.getBoundingClientRect().bottom - 1
  const tops = [...texts.getClientRects()].filter(({ width, top }) => width > 0 && top < clipped).map(({ top }) => top)
  const lineHeight = Number.parseFloat(getComputedStyle(content).lineHeight)
  const least = lineHeight ? lineHeight * LINE_SHARE : UNKNOWN_LINE_PX
  return Math.max(...tops) - Math.min(...tops) >= least
}

function markRows(table: Element): void {
  const rows = [...table.querySelectorAll(ROWS)]
  // All are measured before one is marked: a mark may change how its row is drawn.
  const marked = rows.map((row) =>
    [...row.querySelectorAll<HTMLElement>(CONTENTS)].some(
      (content) => content.dataset.orvekCellLines !== 'one' && wraps(content),
    ),
  )
  for (const [at, row] of rows.entries()) {
    if (marked[at] === row.hasAttribute(MARK)) continue
    if (marked[at]) row.setAttribute(MARK, SEVERAL)
    else row.removeAttribute(MARK)
  }
}

/** Marks the rows whose text wraps, once each change of them or of their room has been laid out. */
export function useRowLineMarks(scrollBox: RefObject<HTMLElement | null>, isReady: boolean): void {
  useEffect(() => {
    const box = scrollBox.current
    if (!box || !isReady) return
    let frame = 0
    const measure = () => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => markRows(box))
    }
    const sizes = new ResizeObserver(measure)
    const contents = new MutationObserver(measure)
    sizes.observe(box)
    contents.observe(box, { childList: true, subtree: true, characterData: true })
    return () => {
      cancelAnimationFrame(frame)
      sizes.disconnect()
      contents.disconnect()
    }
  }, [scrollBox, isReady])
}
