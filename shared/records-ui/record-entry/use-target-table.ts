import { type RecordsError, type RecordTable, success } from '@quendal/records'
import { useRecordsRead } from '../reads'
import { ownRefusal } from '../refusals'
import type { Relation } from './relation'

export interface TargetTable {
  /** Nothing while it is read, or when it can't be opened. */
  readonly table?: RecordTable
  readonly error?: RecordsError
  readonly nameOf: (tableId: string) => string
  readAgain(): unknown
}

const NO_TABLES: readonly RecordTable[] = []
const NOT_OPEN = ownRefusal(
  'door',
  'That Table is not one you can open, so a new record cannot be added to it from here.',
)

/** The table that the field points at, and the names of all. They are read only when somebody needs them. */
export function useTargetTable({ tableIds }: Pick<Relation, 'tableIds'>, needed: boolean): TargetTable {
  const { data, error, reload } = useRecordsRead(
    async (client) => (needed ? client.tableList() : success(NO_TABLES)),
    needed ? 'tables' : 'tables:none',
  )
  const tables = needed && data !== NO_TABLES ? data : undefined
  const table = tables?.find(({ id }) => id === tableIds[0])
  return {
    table,
    error: error ?? (tables && !table ? NOT_OPEN : undefined),
    nameOf: (tableId) => tables?.find(({ id }) => id === tableId)?.name?.trim() || 'A table',
    readAgain: reload,
  }
}

/** What one record of the table is called. */
export const nounOf = (table: RecordTable | undefined): string =>
  (typeof table?.label_singular === 'string' && table.label_singular.trim()) || table?.name?.trim() || 'record'
