import { type ColumnArrangement, completeOrder } from '@quendal/data-table/rules/columns/arrangement'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnsById } from '@quendal/data-table/rules/columns/read-column'
import { useMemo, useState } from 'react'

export type { ColumnArrangement }

type Placed = Pick<ColumnArrangement, 'order' | 'hidden'>

interface WholeColumns extends Placed {
  readonly defaults: Placed
}

export interface ColumnLayout<Row> extends ColumnArrangement {
  readonly all: readonly TableColumn<Row>[]
  readonly byId: ReadonlyMap<string, TableColumn<Row>>
  /** All but the hidden ones, in order. */
  readonly wanted: readonly TableColumn<Row>[]
  /** Those for which there is room. */
  readonly shown: readonly TableColumn<Row>[]
  /** Ids of the columns for which there was no room, in order. */
  readonly folded: readonly string[]
  /** As the table began. */
  readonly defaults: Placed
  /** The order and the hidden ones as views keep them: with the columns that a drill leaves out for now. */
  readonly whole: WholeColumns
  setFolded(ids: readonly string[]): void
  arrange(change: Partial<ColumnArrangement>): void
  /** Without a width the column gets its own again. */
  setWidth(id: string, width: number | undefined): void
}

interface ColumnLayoutSettings<Row> {
  readonly columns: readonly TableColumn<Row>[]
  readonly undrilledColumns?: readonly TableColumn<Row>[]
  readonly columnState?: { readonly hidden?: readonly string[] }
  readonly foldColumns?: boolean
}

interface Arranged extends Omit<ColumnArrangement, 'hidden'> {
  /** What the person decided. Columns that come later still begin as they say. */
  readonly hides: ReadonlyMap<string, boolean>
  /** The host's own list at that time: a new one counts again. */
  readonly hostHidden: string
}

const NOTHING_FOLDED: readonly string[] = []

const freshArrangement = (hostHidden: string): Arranged => ({
  order: [],
  hides: new Map(),
  hostHidden,
  kept: new Set(),
  widths: new Map(),
})

function usePlacedColumns<Row>(
  columns: readonly TableColumn<Row>[],
  { order: wanted, hides, hostHidden }: Arranged,
): WholeColumns {
  const defaults = useMemo(() => {
    const hidden = new Set<string>(JSON.parse(hostHidden))
    for (const column of columns) if (column.hidden) hidden.add(columnId(column))
    return { order: [...columnsById(columns).keys()], hidden }
  }, [columns, hostHidden])
  return useMemo(() => {
    const order = completeOrder(wanted, defaults.order)
    return { order, hidden: new Set(order.filter((id) => hides.get(id) ?? defaults.hidden.has(id))), defaults }
  }, [wanted, hides, defaults])
}

/** The order, widths and visibility of a table's columns. */
export function useColumnLayout<Row>(settings: ColumnLayoutSettings<Row>): ColumnLayout<Row> {
  const { columns, columnState, foldColumns = true } = settings
  const hostHidden = JSON.stringify(columnState?.hidden ?? [])
  const [arranged, setArranged] = useState(() => freshArrangement(hostHidden))
  if (arranged.hostHidden !== hostHidden) setArranged({ ...arranged, hostHidden, hides: new Map() })
  const [measuredFold, setFolded] = useState(NOTHING_FOLDED)
  const folded = foldColumns ? measuredFold : NOTHING_FOLDED

  const byId = useMemo(() => columnsById(columns), [columns])
  const { kept, widths } = arranged
  const own = usePlacedColumns(columns, arranged)
  const whole = usePlacedColumns(settings.undrilledColumns ?? columns, arranged)
  const { order, hidden, defaults } = own
  const wanted = useMemo(
    () => order.filter((id) => !hidden.has(id)).flatMap((id) => byId.get(id) ?? []),
    [order, hidden, byId],
  )
  const shown = useMemo(() => {
    const isFolded = (id: string) => folded.includes(id) && !kept.has(id)
    return wanted.filter((column) => !isFolded(columnId(column)))
  }, [wanted, folded, kept])

  const arrange = ({ hidden: nextHidden, ...change }: Partial<ColumnArrangement>) =>
    setArranged((before) => ({
      ...before,
      ...change,
      ...(nextHidden && {
        hides: new Map([...before.hides, ...(change.order ?? order).map((id) => [id, nextHidden.has(id)] as const)]),
      }),
    }))
  const setWidth = (id: string, width: number | undefined) =>
    setArranged((before) => {
      const next = new Map(before.widths)
      if (width === undefined) next.delete(id)
      else next.set(id, width)
      return { ...before, widths: next }
    })
  return {
    all: columns,
    byId,
    order,
    hidden,
    kept,
    widths,
    wanted,
    shown,
    folded,
    defaults,
    whole,
    setFolded,
    arrange,
    setWidth,
  }
}
