import type { RecordTable } from '@quendal/records'
import { useMemo } from 'react'
import { useMyLevel } from '../reads'
import { levelFromAnswer, type TableRights, tableRights, UNKNOWN_TABLE_RIGHTS, withAdmin } from './rights'

/** What the signed-in person may do on the table. */
export function useTableRights(table: RecordTable | null | undefined): TableRights {
  const { data, error, loading, isFormer } = useMyLevel(table?.id)
  return useMemo(() => {
    // While the level on another table still shows, nothing is known of this one.
    if (!table || isFormer || (loading && data === undefined)) return UNKNOWN_TABLE_RIGHTS
    return withAdmin(tableRights(table, levelFromAnswer(error, data), true))
  }, [table, data, error, loading, isFormer])
}
