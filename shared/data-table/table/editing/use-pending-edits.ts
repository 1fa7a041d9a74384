import { useOwnStore } from '@quendal/data-table/table/core/live/stores'
import type { TableBase } from '@quendal/data-table/table/core/table-model'
import type { Store } from '@quendal/kit/listeners'

/** By row id, then by the key of the field. */
export type EditedValues = ReadonlyMap<string, Readonly<Record<string, unknown>>>

/** What was changed in place and isn't saved yet. */
export interface PendingEdits<Row> {
  /** For rows: each reads its own values. */
  readonly store: Store<EditedValues>
  /** The row as it reads with its edits. */
  withEdits(row: Row): Row
  /** A sentence refuses the value. */
  commit(rowId: string, fieldKey: string, value: unknown): string | undefined
  discard(rowId: string): void
  /** Changes wait for somebody to save them. */
  readonly canSave: boolean
  /** Of one row, or all. */
  save(rowId?: string): void
  /** Some cell of the row can be changed. */
  canEdit(row: Row): boolean
  /** Opens the row's first editor. */
  begin(rowId: string): void
}

export function usePendingEdits<Row>(_table: TableBase<Row>): PendingEdits<Row> {
  const store = useOwnStore<EditedValues>(() => new Map())
  return {
    store,
    withEdits: (row) => row,
    commit: () => undefined,
    discard() {},
    canSave: false,
    save() {},
    canEdit: () => false,
    begin() {},
  }
}
