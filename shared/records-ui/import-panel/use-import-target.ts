import { useRecordsClient, useTable, useTableFields } from '../reads'
import { useTableRights } from '../rights'

/** The table that the rows go into, and what the person may do with it. */
export function useImportTarget(tableId: string) {
  const client = useRecordsClient()
  const table = useTable(tableId)
  const fields = useTableFields(tableId)
  const rights = useTableRights(table.data)
  return { client, table, fields, rights }
}

export type ImportTarget = ReturnType<typeof useImportTarget>
