import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnsById } from '@quendal/data-table/rules/columns/read-column'
import { useMemo, useState } from 'react'

/** How a person has arranged the columns. */
export interface ColumnArrangement {
  /** Ids of all columns. */
  readonly order: readonly string[]
  readonly hidden: ReadonlySet<string>
  /** Shown although the table would fold them away for lack of room. */
  readonly kept: ReadonlySet<string>
  /** In pixels, only of columns that somebody resized. */
  readonly widths: ReadonlyMap<string, number>
}

export interface ColumnLayout<Row> extends ColumnArrangement {
  readonly all: readonly TableColumn<Row>[]
  readonly byId: ReadonlyMap<string, TableColumn<Row>>
  /** Neither hidden nor folded, in order. */
  readonly shown: readonly TableColumn<Row>[]
  /** Ids of the columns for which there was no room, in order. */
  readonly folded: readonly string[]
  setFolded(ids: readonly string[]): void
  arrange(change: Partial<ColumnArrangement>): void
  /** Without a width the column gets its own again. */
  setWidth(id: string, width: number | undefined): void
}

const NOTHING_FOLDED: readonly string[] = []

/** A column that came after the person's order was made stands at its end. */
function orderNow(order: readonly string[], ids: readonly string[]): readonly string[] {
  const known = new Set(ids)
  return [...new Set([...order.filter((id) => known.has(id)), ...ids])]
}

export interface ColumnLayoutSettings<Row> {
  readonly columns: readonly TableColumn<Row>[]
  readonly columnState?: { readonly hidden?: readonly string[] }
}

const firstHidden = <Row>({ columns, columnState }: ColumnLayoutSettings<Row>): ReadonlySet<string> =>
  new Set([...columns.filter(({ hidden }) => hidden).map(columnId), ...(columnState?.hidden ?? [])])

/** The order, widths and visibility of a table's columns. */
export function useColumnLayout<Row>(settings: ColumnLayoutSettings<Row>): ColumnLayout<Row> {
  const { columns } = settings
  const [arranged, setArranged] = useState<ColumnArrangement>(() => ({
    order: [],
    hidden: firstHidden(settings),
    kept: new Set(),
    widths: new Map(),
  }))
  const [folded, setFolded] = useState(NOTHING_FOLDED)
  const drawn = useMemo(() => {
    const byId = columnsById(columns)
    const order = orderNow(arranged.order, [...byId.keys()])
    const isAway = new Set([...arranged.hidden, ...folded.filter((id) => !arranged.kept.has(id))])
    return { byId, order, shown: order.filter((id) => !isAway.has(id)).flatMap((id) => byId.get(id) ?? []) }
  }, [columns, arranged, folded])

  const arrange = (change: Partial<ColumnArrangement>) => setArranged((before) => ({ ...before, ...change }))
  const setWidth = (id: string, width: number | undefined) =>
    setArranged((before) => {
      const widths = new Map(before.widths)
      if (width === undefined) widths.delete(id)
      else widths.set(id, width)
      return { ...before, widths }
    })
  return { ...arranged, ...drawn, all: columns, folded, setFolded, arrange, setWidth }
}
