import { useDndMonitor } from '@dnd-kit/core'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { draggedColumn } from './drag-kinds'

const SLIDE: KeyframeAnimationOptions = { duration: 180, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' }

const cellsOf = (table: HTMLElement, part = '') =>
  table.querySelectorAll<HTMLElement>(`${part} [data-orvek-table-column-id]`)

/** Where the heads stand, without the way that they may still have to slide. */
const placesOf = (table: HTMLElement): ReadonlyMap<string, number> =>
  new Map([...cellsOf(table, 'thead')].map((head) => [head.dataset.orvekTableColumnId ?? '', head.offsetLeft]))

const slideUnderWay = (head: Element) => new DOMMatrix(getComputedStyle(head).transform).m41

interface ColumnMotionProps {
  table: RefObject<HTMLElement | null>
  /** Changes with the order of the columns. */
  order: string
}

/** An order that changes later than that after a drop has another cause. */
const DROP_MS = 1000

/** Slides columns to their new places when one of them is dropped among them. It draws nothing, and holds no drag up. */
export function ColumnMotion({ table, order }: ColumnMotionProps) {
  const before = useRef<ReadonlyMap<string, number>>(undefined)
  const droppedAt = useRef(Number.NEGATIVE_INFINITY)
  const slides = useRef<readonly Animation[]>([])
  useDndMonitor({
    onDragEnd({ active }) {
      if (!table.current || draggedColumn(active, 'column-header') === undefined) return
      before.current = placesOf(table.current)
      droppedAt.current = performance.now()
    },
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another order moves columns.
  useLayoutEffect(() => {
    const [element, from] = [table.current, before.current]
    before.current = undefined
    if (!element || !from || performance.now() - droppedAt.current > DROP_MS) return
    const to = placesOf(element)
    const offsets = new Map<string, number>()
    for (const head of cellsOf(element, 'thead')) {
      const id = head.dataset.orvekTableColumnId ?? ''
      const [left, next] = [from.get(id), to.get(id)]
      if (left !== undefined && next !== undefined) offsets.set(id, left - next + slideUnderWay(head))
    }
    for (const slide of slides.current) slide.cancel()
    slides.current = prefersReducedMotion()
      ? []
      : [...cellsOf(element)].flatMap((cell) => {
          const offset = offsets.get(cell.dataset.orvekTableColumnId ?? '')
          return offset ? cell.animate([{ transform: `translateX(${offset}px)` }, { transform: 'none' }], SLIDE) : []
        })
  }, [order])

  useEffect(
    () => () => {
      for (const slide of slides.current) slide.cancel()
    },
    [],
  )
  return null
}
