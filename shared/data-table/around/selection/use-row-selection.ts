import { useMirrorStore } from '@quendal/data-table/table/core/live/stores'
import type { SelectionSettings } from '@quendal/data-table/table/core/settings/selection-settings'
import type { TableBase } from '@quendal/data-table/table/core/table-model'
import type { Store } from '@quendal/kit/listeners'
import { useMemo } from 'react'

/** Which rows are ticked. */
export interface RowSelection<Row> {
  readonly settings: SelectionSettings<Row> | undefined
  /** Selection ids, for rows: each reads whether it is among them. */
  readonly store: Store<ReadonlySet<string>>
  readonly ids: ReadonlySet<string>
  idOf(row: Row): string
  isSelectable(row: Row): boolean
  /** With a range, also all rows since the one that was ticked last. */
  toggleRow(rowId: string, isRange: boolean): void
  set(ids: readonly string[]): void
}

const NO_IDS: readonly string[] = []

export function useRowSelection<Row>({ settings: { selection, getRowId }, rows }: TableBase<Row>): RowSelection<Row> {
  const settings = selection || undefined
  const selectedIds = settings?.selectedIds ?? NO_IDS
  const ids = useMemo(() => new Set(selectedIds), [selectedIds])
  const store = useMirrorStore<ReadonlySet<string>>(ids)
  const idOf = settings?.getSelectionId ?? getRowId
  const set = (next: readonly string[]) => settings?.onSelectedIdsChange(next)
  return {
    settings,
    store,
    ids,
    idOf,
    isSelectable: (row) => settings !== undefined && (settings.isRowSelectable?.(row) ?? true),
    toggleRow(rowId) {
      const row = rows.page.find((other) => getRowId(other) === rowId)
      if (!row) return
      const id = idOf(row)
      set(ids.has(id) ? selectedIds.filter((other) => other !== id) : [...selectedIds, id])
    },
    set,
  }
}
