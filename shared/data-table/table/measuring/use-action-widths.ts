import { type RefObject, useLayoutEffect, useState } from 'react'

interface ActionBoxes {
  /** Of the column at the end of each row. */
  readonly actions: number
  /** Of each column with the host's own buttons. */
  readonly custom: ReadonlyMap<string, number>
}

/** Around the buttons. */
const MARGIN_PX = 12
/** Rows have mostly the same buttons; the first ones tell of all. */
const MOST_WATCHED = 12

const NOTHING: ActionBoxes = { actions: 0, custom: new Map() }
const BOXES =
  ':scope > tbody > tr > td [data-orvek-table-row-actions], :scope > tbody > tr > td [data-orvek-table-custom-actions]'

function measure(table: HTMLTableElement, known: ActionBoxes): ActionBoxes {
  let { actions } = known
  const custom = new Map(known.custom)
  for (const box of table.querySelectorAll<HTMLElement>(BOXES)) {
    if (box.closest('table') !== table || box.offsetWidth === 0) continue
    const width = box.offsetWidth + MARGIN_PX
    const id = box.closest<HTMLElement>('[data-orvek-table-column-id]')?.dataset.orvekTableColumnId
    if (id === undefined) actions = Math.max(actions, width)
    else custom.set(id, Math.max(custom.get(id) ?? 0, width))
  }
  const isSame = actions === known.actions && [...custom].every(([id, width]) => known.custom.get(id) === width)
  return isSame ? known : { actions, custom }
}

/**
 * How wide the buttons of the rows are. They come from hosts, and some late, so the first ones are watched. A width only
 * grows: rows that are scrolled to change no column.
 */
export function useActionWidths(table: RefObject<HTMLTableElement | null>, drawnFor: unknown): ActionBoxes {
  const [boxes, setBoxes] = useState(NOTHING)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows and columns bring other buttons.
  useLayoutEffect(() => {
    const element = table.current
    if (!element) return
    const read = () => setBoxes((known) => measure(element, known))
    const sizes = new ResizeObserver(read)
    const watch = () => {
      const boxes = [...element.querySelectorAll(BOXES)].slice(0, MOST_WATCHED)
      for (const box of boxes) sizes.observe(box)
      if (boxes.length > 0) read()
      return boxes.length > 0
    }
    // Of many rows, the first are drawn only once it is known which are in view.
    const firstRows = new MutationObserver(() => watch() && firstRows.disconnect())
    if (!watch()) firstRows.observe(element, { childList: true, subtree: true })
    return () => {
      firstRows.disconnect()
      sizes.disconnect()
    }
  }, [table, drawnFor])
  return boxes
}
