import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { CARDS_PER_STRETCH } from '@quendal/data-table/table/cards/card-stretch'
import { upperEdge } from '@quendal/data-table/table/measuring/use-head-in-view'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { rowScroller } from './body-view'

/** Rows that have come into view may still change their heights. */
const FRAMES_AT_REST = 3
/** The row may be gone. */
const MOST_FRAMES = 30

/** The element of a card has no box of its own. */
function boxOf(row: Element): DOMRect {
  const range = document.createRange()
  range.selectNode(row)
  return range.getBoundingClientRect()
}

/** Where rows come into view: at the edge of what scrolls them, or below the heads that stand still there. */
const edgeOf = (box: HTMLElement): number =>
  Math.max(
    upperEdge(box),
    box.getBoundingClientRect().top,
    box.querySelector('thead th')?.getBoundingClientRect().bottom ?? 0,
  )

function firstInView(box: HTMLElement): string | undefined {
  const edge = edgeOf(box)
  const rows = [...box.querySelectorAll<HTMLElement>('[data-orvek-row-key]')]
  return rows.find((row) => boxOf(row).bottom > edge + 1)?.dataset.orvekRowKey
}

/** Scrolls the row to the edge. False while it isn't there yet. */
function bringToEdge(box: HTMLElement, entries: readonly RowEntry<unknown>[], place: number): boolean {
  const row = box.querySelector(`[data-orvek-row-key="${CSS.escape(entries[place]?.key ?? '')}"]`)
  const [scroller, rows] = [rowScroller(box), box.querySelector('tbody')?.getBoundingClientRect()]
  const top = row
    ? boxOf(row).top
    : rows
      ? rows.top + (place / entries.length) * rows.height
      : box.children[Math.floor(place / CARDS_PER_STRETCH)]?.getBoundingClientRect().top
  if (!scroller || top === undefined) return false
  const before = scroller.scrollTop
  scroller.scrollTop += top - edgeOf(box)
  return row !== null && Math.abs(scroller.scrollTop - before) < 1
}

interface KeptPlaceOptions {
  scrollBox: RefObject<HTMLElement | null>
  entries: readonly RowEntry<unknown>[]
  showsCards: boolean
}

/** Whoever makes the window narrow, or wide again, goes on at the row where they were: cards and rows have other heights. */
export function useKeptPlace({ scrollBox, entries, showsCards }: KeptPlaceOptions): void {
  const latest = useLatestRef(entries)
  const top = useRef<string>(undefined)
  const isMoving = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows may have another one at the top.
  useEffect(() => {
    let request = 0
    const note = (framesLeft: number) => {
      if (!scrollBox.current || isMoving.current) return
      top.current = firstInView(scrollBox.current)
      // Cards are drawn only once their place has come into view.
      if (top.current === undefined && framesLeft > 0) request = requestAnimationFrame(() => note(framesLeft - 1))
    }
    // After all others have heard of it, and have drawn the rows of the new place.
    const noteSoon = () => {
      cancelAnimationFrame(request)
      request = requestAnimationFrame(() => note(MOST_FRAMES))
    }
    const scroll = ({ target }: Event) => {
      if (target instanceof Node && target.contains(scrollBox.current)) noteSoon()
    }
    noteSoon()
    window.addEventListener('scroll', scroll, true)
    return () => {
      window.removeEventListener('scroll', scroll, true)
      cancelAnimationFrame(request)
    }
  }, [scrollBox, entries])
  const drawn = useRef(showsCards)
  useLayoutEffect(() => {
    if (drawn.current === showsCards) return
    drawn.current = showsCards
    const place = latest.current.findIndex(({ key }) => key === top.current)
    if (place <= 0) return
    let [request, frames, atRest] = [0, 0, 0]
    isMoving.current = true
    const move = () => {
      const rests = scrollBox.current && bringToEdge(scrollBox.current, latest.current, place)
      frames += 1
      atRest = rests ? atRest + 1 : 0
      isMoving.current = atRest < FRAMES_AT_REST && frames < MOST_FRAMES
      if (isMoving.current) request = requestAnimationFrame(move)
    }
    move()
    return () => {
      isMoving.current = false
      cancelAnimationFrame(request)
    }
  }, [showsCards, latest, scrollBox])
}
