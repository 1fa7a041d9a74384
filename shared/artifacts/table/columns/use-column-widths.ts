import { useState } from 'react'

const LEAST_PX = 48

/** Widths that the person has dragged. They last as long as the view. */
export function useColumnWidths() {
  const [widths, setWidths] = useState<ReadonlyMap<number, number>>(new Map())
  const setWidth = (column: number, width: number) =>
    setWidths((now) => new Map(now).set(column, Math.max(LEAST_PX, Math.round(width))))

  /** `forward` is -1 where columns grow to the left. */
  function startResize(column: number, startX: number, startWidth: number, forward: 1 | -1): void {
    const dragging = new AbortController()
    const { style } = document.documentElement
    const former = { cursor: style.cursor, userSelect: style.userSelect }
    Object.assign(style, { cursor: 'col-resize', userSelect: 'none' })
    const { signal } = dragging
    const end = () => {
      Object.assign(style, former)
      dragging.abort()
    }
    const drag = ({ clientX }: PointerEvent) => setWidth(column, startWidth + forward * (clientX - startX))
    window.addEventListener('pointermove', drag, { signal })
    window.addEventListener('pointerup', end, { signal })
    window.addEventListener('pointercancel', end, { signal })
  }
  function resetWidth(column: number): void {
    setWidths((now) => new Map([...now].filter(([other]) => other !== column)))
  }
  return { widths, setWidth, startResize, resetWidth }
}

export type ColumnWidths = ReturnType<typeof useColumnWidths>
