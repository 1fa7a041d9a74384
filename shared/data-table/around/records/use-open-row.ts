import { useTable } from '@quendal/data-table/model/table-model'
import { useMemo, useState } from 'react'

export interface OpenRow<Row> {
  readonly row: Row
  /** Among the rows of the page. */
  readonly index: number
}

/**
 * The row with the id. Whoever reads it keeps it, also when a filter or another page takes it from the table; "missing"
 * is one that the table has never had, "pending" one that may still come.
 */
export function useOpenRow<Row>(id: string): OpenRow<Row> | 'missing' | 'pending' {
  const { rows, settings } = useTable<Row>()
  const { loaded, page, idOf } = rows
  // biome-ignore lint/correctness/useExhaustiveDependencies: hosts make `idOf` anew at every draw.
  const found = useMemo(() => {
    const row = loaded.find((other) => idOf(other) === id)
    return row === undefined ? undefined : { id, row, index: Math.max(0, page.indexOf(row)) }
  }, [id, loaded, page])
  const [kept, setKept] = useState(found)
  if (found && found !== kept) setKept(found)
  const known = found ?? (kept?.id === id ? kept : undefined)
  if (known) return known
  return rows.isPending || settings.read?.status === 'error' ? 'pending' : 'missing'
}
