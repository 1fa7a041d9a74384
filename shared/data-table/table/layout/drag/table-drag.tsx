// The old line of its library, which only gets mends. The new one, `@dnd-kit/react`, has other sensors and measures anew.
import {
  DndContext,
  type DragEndEvent,
  type DragMoveEvent,
  MeasuringStrategy,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import type { ColumnLayout } from '@quendal/data-table/model/columns/use-column-layout'
import { withColumnBeside } from '@quendal/data-table/rules/columns/arrangement'
import { type ReactNode, type RefObject, useEffect, useState } from 'react'
import { COLUMN_DRAG_KINDS, draggedColumn } from './drag-kinds'
import { createEdgeScroll } from './edge-scroll'
import { QuickPointerSensor } from './quick-pointer-sensor'

const INSTRUCTIONS = {
  draggable:
    'Drag with a pointer. To reorder columns with a keyboard, open Columns and use Move earlier or Move later.',
}
const MEASURING = { droppable: { strategy: MeasuringStrategy.WhileDragging } }
/** A hand that shakes slips by some pixels while it presses a head, which must still sort. */
const DRAG_FROM_PX = 12
const SHADOW = 'data-orvek-column-drag-shadow'

interface HeaderDrop {
  readonly id: string
  readonly target: string
  readonly side: 'before' | 'after'
}

const centreOf = ({ left, width }: { left: number; width: number }) => left + width / 2

/** Where the dragged head would land; nothing while no other head lies beneath it. */
function headerDrop({ active, over }: DragMoveEvent, isRightToLeft: boolean): HeaderDrop | undefined {
  const [id, target] = [draggedColumn(active, 'column-header'), draggedColumn(over, 'column-header')]
  const moved = active.rect.current.translated
  if (id === undefined || target === undefined || !moved || !over) return undefined
  const distance = centreOf(moved) - centreOf(over.rect)
  return { id, target, side: (isRightToLeft ? distance <= 0 : distance >= 0) ? 'after' : 'before' }
}

interface TableDragProps {
  columns: Pick<ColumnLayout<never>, 'order' | 'arrange'>
  scrollBox: RefObject<HTMLElement | null>
  children?: ReactNode
}

/**
 * The one drag context of a table: for the heads of columns, the column manager and the rows. Rows listen for themselves,
 * by `useDndMonitor`. What it holds is drawn by others, so that a drag draws none of it anew.
 */
export function TableDrag({ columns, scrollBox, children }: TableDragProps) {
  const sensors = useSensors(useSensor(QuickPointerSensor, { activationConstraint: { distance: DRAG_FROM_PX } }))
  const [edgeScroll] = useState(createEdgeScroll)
  const [isColumnDrag, setColumnDrag] = useState(false)
  useEffect(() => edgeScroll.stop, [edgeScroll])

  const headerCells = () => [
    ...(scrollBox.current?.querySelectorAll<HTMLElement>('[data-orvek-table-column-id]') ?? []),
  ]
  /** Marks the cells by hand: they are many, and nothing else of them changes. */
  const mark = (id: string | undefined) => {
    for (const cell of headerCells()) {
      if (cell.dataset.orvekTableColumnId === id) cell.setAttribute(SHADOW, 'true')
      else cell.removeAttribute(SHADOW)
    }
  }
  const dropOf = (event: DragMoveEvent) => {
    const box = scrollBox.current
    return headerDrop(event, box !== null && getComputedStyle(box).direction === 'rtl')
  }
  const finish = () => {
    edgeScroll.stop()
    mark(undefined)
    setColumnDrag(false)
  }

  return (
    <DndContext
      sensors={sensors}
      measuring={MEASURING}
      // Heads scroll the table sideways by their own rule.
      autoScroll={!isColumnDrag}
      accessibility={{ screenReaderInstructions: INSTRUCTIONS }}
      onDragStart={({ active }) =>
        setColumnDrag(COLUMN_DRAG_KINDS.some((kind) => draggedColumn(active, kind) !== undefined))
      }
      onDragMove={(event) => {
        if (draggedColumn(event.active, 'column-header') === undefined) return
        const drop = dropOf(event)
        mark(drop?.id)
        const moved = event.active.rect.current.translated
        if (drop && moved) edgeScroll.follow(scrollBox.current, centreOf(moved))
        else edgeScroll.stop()
      }}
      onDragCancel={finish}
      onDragEnd={(event: DragEndEvent) => {
        finish()
        const drop = dropOf(event)
        if (drop) columns.arrange({ order: withColumnBeside(columns.order, drop.id, drop.target, drop.side) })
      }}
    >
      {children}
    </DndContext>
  )
}
