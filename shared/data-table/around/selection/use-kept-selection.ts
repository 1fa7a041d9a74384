import { type KeptRows, keepSelectedRows } from '@quendal/data-table/rules/rows/kept-rows'
import { useEffect, useMemo, useRef } from 'react'

interface KeptSelectionInput<Row> {
  /** Those at hand. */
  readonly rows: readonly Row[]
  readonly selectedIds: ReadonlySet<string>
  idOf(row: Row): string
  readonly tableId?: string
  /** Another one forgets the rows of the one before. */
  readonly scope?: string
}

/**
 * The selected rows in the order of their ids, also those that aren't at hand now. Left out are those that the table has
 * never seen.
 */
export function useKeptSelection<Row>(input: KeptSelectionInput<Row>): readonly Row[] {
  const { rows, selectedIds, idOf, tableId = '', scope = '' } = input
  const before = useRef<KeptRows<Row>>(undefined)
  const kept = useMemo(
    () => keepSelectedRows(before.current, JSON.stringify([tableId, scope]), rows, selectedIds, idOf),
    [rows, selectedIds, idOf, tableId, scope],
  )
  // A draw that never shows leaves no trace.
  useEffect(() => {
    before.current = kept
  }, [kept])
  return useMemo(() => [...selectedIds].flatMap((id) => kept.rows.get(id) ?? []), [selectedIds, kept])
}
