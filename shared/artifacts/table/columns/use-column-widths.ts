import { startPointerDrag } from '@quendal/design-system/window-drag'
import { type PointerEvent, useState } from 'react'

const LEAST_PX = 48

/** Widths that the person has dragged. They last as long as the view. */
export function useColumnWidths() {
  const [widths, setWidths] = useState<ReadonlyMap<number, number>>(new Map())
  const setWidth = (column: number, width: number) =>
    setWidths((now) => new Map(now).set(column, Math.max(LEAST_PX, Math.round(width))))

  /** `forward` is -1 where columns grow to the left. */
  function startResize(column: number, press: PointerEvent, startWidth: number, forward: 1 | -1): void {
    startPointerDrag(press, {
      cursor: 'col-resize',
      onMove: ({ dx }) => setWidth(column, startWidth + forward * dx),
    })
  }
  function resetWidth(column: number): void {
    setWidths((now) => new Map([...now].filter(([other]) => other !== column)))
  }
  return { widths, setWidth, startResize, resetWidth }
}

export type ColumnWidths = ReturnType<typeof useColumnWidths>
