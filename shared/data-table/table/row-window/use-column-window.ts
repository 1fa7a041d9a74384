/*
 * Cuts a wide table down to its frozen columns and those near the visible part, and gives the
 * width of the left-out ones as two spacers. The place of the first and last column is held in
 * state, measured once before painting and again at each scroll. Until widths are known, or with
 * few columns, all of them are passed through.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import type { FittedTable } from '@quendal/data-table/table/measuring/use-table-fit'
import { type RefObject, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'

interface DrawnColumns<Row> {
  readonly columns: readonly TableColumn<Row>[]
  /** The room of those that aren't drawn, in pixels. */
  readonly spacers: { readonly start: number; readonly end: number }
}

/** Fewer cost less than finding out which of them are in view. */
const MOST_DRAWN = 30
const BEYOND_EDGE_PX = 300
const NO_SPACERS = { start: 0, end: 0 }

/** The columns in view, from the first free one on. Those that stay in view sideways are always drawn. */
function columnsInView(widths: readonly number[], frozenCount: number, from: number, width: number) {
  const [start, end] = [from - BEYOND_EDGE_PX, from + width + BEYOND_EDGE_PX]
  let left = 0
  // Starts as an empty range. If no free column is in view, both ends come out as `frozenCount`,
  // and nothing but the frozen ones is drawn.
  let [first, last] = [widths.length, frozenCount]
  for (const [place, own] of widths.entries()) {
    const right = left + own
    // With 40 columns of 100 pixels, 2 of them frozen, scrolled by 1000 in a box of 500, the
    // stretch is 700 to 1800. Places 7 to 17 meet it, so `first` is 7 and `last`, the place after,
    // is 18.
    if (place >= frozenCount && right > start && left < end) {
      first = Math.min(first, place)
      last = place + 1
    }
    left = right
  }
  return { first: Math.min(first, last), last }
}

const sum = (widths: readonly number[]) => widths.reduce((total, width) => total + width, 0)

interface ColumnWindowOptions<Row> {
  scrollBox: RefObject<HTMLElement | null>
  fit: FittedTable<Row>
}

/** Of a table with very many columns, those in view. */
export function useColumnWindow<Row>({ scrollBox, fit }: ColumnWindowOptions<Row>): DrawnColumns<Row> {
  const { columns, widths, frozenCount } = fit
  const isOn = widths !== undefined && columns.length > MOST_DRAWN
  // Empty until the layout effect below has measured the box, which happens before the browser
  // paints.
  const [view, setView] = useState({ first: 0, last: 0 })
  // A column without a known width counts as 0, so it adds nothing to the spacers.
  const each = useMemo(
    () => (isOn ? columns.map((column) => widths?.get(columnId(column)) ?? 0) : []),
    [isOn, columns, widths],
  )
  useLayoutEffect(() => {
    const box = scrollBox.current
    if (!isOn || !box) return
    const next = columnsInView(each, frozenCount, Math.abs(box.scrollLeft), box.clientWidth)
    // Handing back the old object lets React skip the render while the same columns stay in view.
    setView((before) => (before.first === next.first && before.last === next.last ? before : next))
  }, [isOn, each, frozenCount, scrollBox])
  useEffect(() => {
    const box = scrollBox.current
    if (!isOn || !box) return
    const read = () => {
      // From right to left, the engine counts below zero.
      const next = columnsInView(each, frozenCount, Math.abs(box.scrollLeft), box.clientWidth)
      // Drawn at once, before the listener returns, so a scroll doesn't show empty room while
      // React waits for its turn.
      flushSync(() => setView((before) => (before.first === next.first && before.last === next.last ? before : next)))
    }
    box.addEventListener('scroll', read)
    return () => box.removeEventListener('scroll', read)
  }, [isOn, each, frozenCount, scrollBox])

  return useMemo(() => {
    if (!isOn) return { columns, spacers: NO_SPACERS }
    const { first, last } = view
    // Frozen columns are taken from the front, and `Math.max` keeps them from being drawn twice.
    // In the example of 40 columns, the spacers are 500 for places 2 to 6 and 2200 for 18 to 39,
    // so the full width stays 4000.
    return {
      columns: [...columns.slice(0, frozenCount), ...columns.slice(Math.max(first, frozenCount), last)],
      spacers: { start: sum(each.slice(frozenCount, Math.max(first, frozenCount))), end: sum(each.slice(last)) },
    }
  }, [isOn, columns, view, each, frozenCount])
}
