/*
 * Turns dnd-kit's drag events into moves in the tree of rows. A listener keeps the pointer's
 * latest place in a ref; during the drag `dropAt` finds the element there, asks `hierarchyDrop`
 * where the row would land, and the result is drawn as an indicator. On release the place is
 * worked out once more and given to the host's `onMove`. Nothing here reorders the rows; that is
 * up to the host.
 */
import { type Active, useDndMonitor } from '@dnd-kit/core'
import { useTable } from '@quendal/data-table/model/table-model'
import { rowTitle } from '@quendal/data-table/rules/columns/row-words'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { runReported } from '@quendal/design-system/press/run-reported'
import { fieldOf } from '@quendal/kit/unknown-value'
import { type CSSProperties, useEffect, useRef, useState } from 'react'
import { type HierarchyDrop, hierarchyDrop, TOP_LEVEL } from './drop-rule'
import { ROW_DRAG } from './row-move-handle'

const DRAGGING = 'data-orvek-row-dragging'

/**
 * The monitor hears every drag in its context, so one that isn't of a row gives undefined, and the
 * handlers below leave it alone.
 */
function draggedRow({ data }: Active): string | undefined {
  const id = fieldOf(data.current, 'rowId')
  return fieldOf(data.current, 'orvekDragKind') === ROW_DRAG && typeof id === 'string' ? id : undefined
}

interface ShownDrop extends HierarchyDrop {
  readonly label: string
  /** Of the target row, in the box that scrolls. */
  readonly box: { readonly top: number; readonly left: number; readonly width: number; readonly height: number }
}

const WORDS = { before: 'Above', after: 'Below', inside: 'Inside' }

function Indicator({ position, depth, label, box }: ShownDrop) {
  // A drop on the top level shows in the dashed box of `RowMoves` instead, and `WORDS` has no
  // entry for it.
  if (position === 'root') return null
  const { top, left, width, height } = box
  const inset = 12 * depth
  const isInside = position === 'inside'
  const style: CSSProperties = isInside
    ? { top, left: left + 2, width: width - 4, height, paddingInlineStart: 30 + inset }
    : { top: position === 'before' ? top : top + height, left: left + 10 + inset, width: width - 18 - inset }
  return (
    <div
      aria-hidden
      data-orvek-hierarchy-indicator={position}
      style={style}
      className={cn(
        'pointer-events-none absolute z-20 font-medium text-footnote text-primary-ink',
        isInside ? 'flex items-center rounded-md outline-2 outline-primary' : 'h-0.5 -translate-y-px bg-primary',
      )}
    >
      {!isInside && <span className="absolute start-0 top-1/2 size-2 -translate-y-1/2 rounded-full bg-primary" />}
      <span
        className={cn(
          'rounded-xs bg-background px-1',
          !isInside && 'absolute start-3',
          position === 'before' && 'top-1',
          position === 'after' && 'bottom-1',
        )}
      >
        {WORDS[position]} {label}
      </span>
    </div>
  )
}

/** Follows a row that is dragged, says where it would land, and tells the host when it has. */
export function RowMoves() {
  const { settings, rows, scrollBox, columns } = useTable<unknown>()
  const { hierarchy } = settings
  const [draggedId, setDraggedId] = useState<string>()
  const [drop, setDrop] = useState<ShownDrop>()
  // A ref, since the handlers need the newest place at once, and a move of the pointer alone
  // needn't draw anything.
  const pointer = useRef({ x: 0, y: 0 })
  // What the drag tells of itself counts how far the box has scrolled, and is no place on the screen. A quick hand is
  // done before a listener of the drag's own would hear of it.
  useEffect(() => {
    // Other fingers are passed over, or a second one would carry the landing place off to where it
    // is.
    const follow = ({ clientX: x, clientY: y, isPrimary }: PointerEvent) => {
      if (isPrimary) pointer.current = { x, y }
    }
    // Capturing, so the place is noted before listeners further down hear of the move, and even if
    // one of them stops the event.
    document.addEventListener('pointermove', follow, true)
    return () => document.removeEventListener('pointermove', follow, true)
  }, [])

  const nameOf = (id: string | null | undefined) => {
    const row = id == null ? undefined : rows.tree?.byId.get(id)
    // With `||`, an empty label falls through to the next choice just as a missing one does.
    return row === undefined ? '' : hierarchy?.itemLabel?.(row) || rowTitle(row, columns.all) || 'row'
  }
  const mark = (id: string, isOn: boolean) => {
    // Ids come from the host and may hold quotes or other signs that would break the selector,
    // hence the escape. A row that isn't drawn is simply not marked.
    const row = scrollBox.current?.querySelector(`tr[data-row-id="${CSS.escape(id)}"]`)
    row?.toggleAttribute(DRAGGING, isOn)
  }

  // Gives undefined wherever a release would do nothing, such as outside the scroll box or between
  // rows.
  const dropAt = (dragged: string): ShownDrop | undefined => {
    const { tree } = rows
    const box = scrollBox.current
    const { x, y } = pointer.current
    // Finds whatever lies topmost. The indicator lets pointer events through, so it doesn't hide
    // the row beneath it.
    const under = document.elementFromPoint(x, y)
    if (!tree || !hierarchy || !box || !under || !box.contains(under)) return undefined
    // The box for the top level lies over the table, so it is asked first. It has to stand within
    // the scroll box, or the check above would turn it away.
    const isRoot = under.closest('[data-orvek-hierarchy-root]') !== null
    const element = under.closest<HTMLElement>('tr[data-row-id]')
    const overId = isRoot ? TOP_LEVEL : element?.dataset.rowId
    if (overId === undefined) return undefined
    const over = tree.byId.get(overId)
    if (over !== undefined && hierarchy.canReparent?.(over) === false) return undefined

    const { top, left, width, height } = (element ?? under).getBoundingClientRect()
    // The share picks above, inside or below: with a row top at 100, a height of 40 and the
    // pointer at 130 it is 0.75, so below. A row without height counts as hit in the middle.
    const found = hierarchyDrop({
      index: tree,
      shown: rows.page.map(rows.idOf),
      draggedId: dragged,
      overId,
      share: height > 0 ? (y - top) / height : 0.5,
      // The top level, which has no row, takes children, and so does any row if the host gives no
      // rule.
      canContain(id) {
        const row = id === null ? undefined : tree.byId.get(id)
        return row === undefined || (hierarchy.canContain?.(row) ?? true)
      },
    })
    if (!found) return undefined
    // Turns places on the screen into places in the scrolled content, so the indicator scrolls
    // along with its row. A row at 300 in a box at 100 that is scrolled by 50 gets a top of 250.
    const frame = box.getBoundingClientRect()
    return {
      ...found,
      label: nameOf(found.targetId),
      box: { top: top - frame.top + box.scrollTop, left: left - frame.left + box.scrollLeft, width, height },
    }
  }
  // Shared by cancel and end, so both leave the same state behind.
  const finish = (id: string) => {
    mark(id, false)
    setDraggedId(undefined)
    setDrop(undefined)
  }

  useDndMonitor({
    onDragStart({ active }) {
      const id = draggedRow(active)
      if (id === undefined) return
      mark(id, true)
      setDraggedId(id)
    },
    onDragMove({ active }) {
      const id = draggedRow(active)
      if (id !== undefined) setDrop(dropAt(id))
    },
    onDragCancel({ active }) {
      const id = draggedRow(active)
      if (id !== undefined) finish(id)
    },
    onDragEnd({ active }) {
      const id = draggedRow(active)
      if (id === undefined) return
      // Worked out anew from the ref, as `drop` may be a render behind when the release comes
      // quickly.
      const end = dropAt(id)
      finish(id)
      // The async wrapper turns an error thrown by the host into a rejected promise, so
      // `runReported` gets both kinds of failure the same way.
      if (end) void runReported(async () => hierarchy?.onMove?.(id, end.move))
    },
  })
  // Stands below the hooks, which have to run in every render, also while nothing is dragged.
  if (draggedId === undefined) return null
  return (
    <>
      {/* Over the heads of the columns, so that no row moves when a drag begins. */}
      <div className="sticky start-0 top-0 z-30 h-0 w-0">
        <div
          data-orvek-hierarchy-root=""
          data-over={flag(drop?.position === 'root')}
          className="absolute start-0 top-0 flex h-8 w-max max-w-72 items-center gap-2 rounded-md border border-primary border-dashed bg-background px-3 text-footnote data-over:border-solid data-over:bg-accent"
        >
          <strong className="truncate">{nameOf(draggedId)}</strong>
          <span className="shrink-0 text-muted-foreground">Move to top level</span>
        </div>
      </div>
      {drop && <Indicator {...drop} />}
    </>
  )
}
