/*
 * Shows a dialog in which columns are listed, shown, hidden and reordered on a draft. Rows, drags
 * and Reset all change that draft alone; Apply hands its order, hidden and kept ids to the caller
 * and then closes, while Cancel only closes. Drags arrive through the surrounding drag context, so
 * the dialog must be rendered inside one.
 */
import { useDndMonitor } from '@dnd-kit/core'
import {
  completeOrder,
  withColumnBeside,
  withColumnMoved,
  without,
  withValue,
} from '@quendal/data-table/rules/columns/arrangement'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnLabel, columnsById } from '@quendal/data-table/rules/columns/read-column'
import { Button } from '@quendal/design-system/control-button'
import {
  Dialog,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
} from '@quendal/design-system/dialog'
import { InfoHint } from '@quendal/design-system/hints/info-hint'
import { useState } from 'react'
import { draggedColumn } from '../drag/drag-kinds'
import { ManagedColumnRow } from './managed-column-row'

type Ids = ReadonlySet<string>

export interface ColumnManagerProps {
  open: boolean
  onOpenChange(open: boolean): void
  columns: readonly TableColumn<never>[]
  order: readonly string[]
  hidden: Ids
  /** Ids of the columns that show in the details of each row, for lack of room. */
  folded: readonly string[]
  /**
   * Folded columns that are to stay in the table all the same. An id in here is not counted as
   * shown in the details.
   */
  kept: Ids
  onApply(order: readonly string[], hidden: Ids, kept: Ids): void
  /** Where "Reset" leads. The columns as they are defined when absent. */
  defaults?: { readonly order?: readonly string[]; readonly hidden?: Ids }
}

const PURPOSE = 'Show, hide and order columns'

export function ColumnManagerDialog(props: ColumnManagerProps) {
  const { open, onOpenChange } = props
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogContent size="sm">
        <DialogHeader>
          <DialogTitle row>
            Columns <InfoHint text={PURPOSE} label="About columns" />
          </DialogTitle>
          <DialogDescription className="sr-only">{PURPOSE}</DialogDescription>
        </DialogHeader>
        <Manager {...props} />
      </DialogContent>
    </Dialog>
  )
}

interface Draft {
  readonly order: readonly string[]
  readonly hidden: Ids
  readonly kept: Ids
}

/** What is being arranged. A change from elsewhere, such as another view, begins it anew. */
function useDraft({ order, hidden, kept }: Draft) {
  // `from` remembers the props that the draft was copied from, so that a later render can tell
  // whether they were replaced.
  const [draft, setDraft] = useState({ order, hidden, kept, from: { order, hidden, kept } })
  const { from } = draft
  // Compares by identity, not content. A caller that passes a new array or set with equal content
  // also discards what has been arranged so far. Setting state while rendering makes React render
  // again at once, and as `from` then matches, it does not loop.
  if (from.order !== order || from.hidden !== hidden || from.kept !== kept) {
    setDraft({ order, hidden, kept, from: { order, hidden, kept } })
  }
  return [draft, (change: Partial<Draft>) => setDraft((before) => ({ ...before, ...change }))] as const
}

function Manager(props: ColumnManagerProps) {
  const { columns, folded, defaults, onOpenChange, onApply } = props
  const [draft, change] = useDraft(props)
  const { order, hidden, kept } = draft
  const known = columnsById(columns)
  // Leaves out ids without a definition, and columns that can be neither hidden nor moved, as
  // their row would offer nothing to do. Their ids remain in `order`, so applying the draft does
  // not lose their places.
  const isListed = (id: string) => {
    const column = known.get(id)
    return column !== undefined && !(column.hideable === false && column.reorderable === false)
  }
  const listed = order.filter(isListed)
  useDndMonitor({
    onDragEnd({ active, over }) {
      // The same context reports drags of heads and rows. Those give undefined here and leave the
      // draft alone.
      const [id, target] = [draggedColumn(active, 'column-manager'), draggedColumn(over, 'column-manager')]
      if (id !== undefined && target !== undefined) change({ order: withColumnBeside(order, id, target, 'before') })
    },
  })

  // A folded column must also be kept: taking it out of `hidden` alone would leave it in the
  // details and its box unchecked.
  const show = (id: string) =>
    change({ hidden: without(hidden, id), ...(folded.includes(id) && { kept: withValue(kept, id) }) })
  // Hiding also drops the id from `kept`, so a column is not left both hidden and kept.
  const hide = (id: string) => change({ hidden: withValue(hidden, id), kept: without(kept, id) })
  // Without default hidden ids, the columns' own `hidden` flags decide. Nothing is kept
  // afterwards, so folded columns go back to the details.
  const reset = () =>
    change({
      order: completeOrder(defaults?.order ?? [], [...known.keys()]),
      hidden: defaults?.hidden ?? new Set(columns.filter((column) => column.hidden).map(columnId)),
      kept: new Set(),
    })

  return (
    <>
      <ul className="-mx-2 flex max-h-[55dvh] flex-col overflow-y-auto">
        {listed.map((id, place) => {
          const column = known.get(id)
          if (!column) return null
          // With `total` folded and neither hidden nor kept, this is true and the row counts as
          // not shown; checking its box adds `total` to `kept` and makes it false.
          const isInDetails = !hidden.has(id) && folded.includes(id) && !kept.has(id)
          // Moves work on the full order, which also holds unlisted ids, so the rule is given
          // `isListed` to tell them apart.
          const move = (by: -1 | 1) => change({ order: withColumnMoved(order, id, by, isListed) })
          return (
            <ManagedColumnRow
              key={id}
              id={id}
              name={columnLabel(column, id)}
              isShown={!hidden.has(id) && !isInDetails}
              isInDetails={isInDetails}
              canHide={column.hideable !== false}
              canMove={column.reorderable !== false}
              isFirst={place === 0}
              isLast={place === listed.length - 1}
              onShownChange={(isShown) => (isShown ? show(id) : hide(id))}
              onMove={move}
            />
          )
        })}
      </ul>
      <DialogFooter>
        <Button variant="quiet" className="sm:me-auto" onClick={reset}>
          Reset
        </Button>
        <Button variant="outline" onClick={() => onOpenChange(false)}>
          Cancel
        </Button>
        <Button
          variant="primary"
          onClick={() => {
            onApply(order, hidden, kept)
            onOpenChange(false)
          }}
        >
          Apply
        </Button>
      </DialogFooter>
    </>
  )
}
