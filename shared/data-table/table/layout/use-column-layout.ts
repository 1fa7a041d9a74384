import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnsById } from '@quendal/data-table/rules/columns/read-column'
import { useMemo, useState } from 'react'
import { type ColumnArrangement, completeOrder } from './arrangement'

export type { ColumnArrangement }

export interface ColumnLayout<Row> extends ColumnArrangement {
  readonly all: readonly TableColumn<Row>[]
  readonly byId: ReadonlyMap<string, TableColumn<Row>>
  /** Neither hidden nor folded, in order. */
  readonly shown: readonly TableColumn<Row>[]
  /** Ids of the columns for which there was no room, in order. */
  readonly folded: readonly string[]
  /** As the table began. */
  readonly defaults: Pick<ColumnArrangement, 'order' | 'hidden'>
  setFolded(ids: readonly string[]): void
  arrange(change: Partial<ColumnArrangement>): void
  /** Without a width the column gets its own again. */
  setWidth(id: string, width: number | undefined): void
}

export interface ColumnLayoutSettings<Row> {
  readonly columns: readonly TableColumn<Row>[]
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

/** The order, widths and visibility of a table's columns. */
export function useColumnLayout<Row>(settings: ColumnLayoutSettings<Row>): ColumnLayout<Row> {
  const { columns, columnState, foldColumns = true } = settings
  const hostHidden = JSON.stringify(columnState?.hidden ?? [])
  const [arranged, setArranged] = useState(() => freshArrangement(hostHidden))
  if (arranged.hostHidden !== hostHidden) setArranged({ ...arranged, hostHidden, hides: new Map() })
  const [measuredFold, setFolded] = useState(NOTHING_FOLDED)
  const folded = foldColumns ? measuredFold : NOTHING_FOLDED

  const byId = useMemo(() => columnsById(columns), [columns])
  const defaults = useMemo(() => {
    const hidden = new Set<string>(JSON.parse(hostHidden))
    for (const column of columns) if (column.hidden) hidden.add(columnId(column))
    return { order: [...byId.keys()], hidden }
  }, [columns, byId, hostHidden])
  const { hides, kept, widths } = arranged
  const order = useMemo(() => completeOrder(arranged.order, defaults.order), [arranged.order, defaults])
  const hidden = useMemo(
    () => new Set(order.filter((id) => hides.get(id) ?? defaults.hidden.has(id))),
    [order, hides, defaults],
  )
  const shown = useMemo(() => {
    const isFolded = (id: string) => folded.includes(id) && !kept.has(id)
    return order.filter((id) => !hidden.has(id) && !isFolded(id)).flatMap((id) => byId.get(id) ?? [])
  }, [order, hidden, folded, kept, byId])

  const arrange = ({ hidden: nextHidden, ...change }: Partial<ColumnArrangement>) =>
    setArranged((before) => ({
      ...before,
      ...change,
      ...(nextHidden && { hides: new Map(order.map((id) => [id, nextHidden.has(id)])) }),
    }))
  const setWidth = (id: string, width: number | undefined) =>
    setArranged((before) => {
      const next = new Map(before.widths)
      if (width === undefined) next.delete(id)
      else next.set(id, width)
      return { ...before, widths: next }
    })
  return { all: columns, byId, order, hidden, kept, widths, shown, folded, defaults, setFolded, arrange, setWidth }
}
