import { useMirrorStore } from '@quendal/data-table/model/live/stores'
import type { SelectionSettings } from '@quendal/data-table/model/settings/selection-settings'
import type { TableBase } from '@quendal/data-table/model/table-base'
import type { Store } from '@quendal/kit/listeners'
import { useMemo, useRef } from 'react'
import { selectionAfterPress } from './pressed-row'
import { useAllMatching } from './use-all-matching'

export interface RowSelection<Row> {
  readonly settings: SelectionSettings<Row> | undefined
  /** Selection ids, for rows: each reads whether it is among them. */
  readonly store: Store<ReadonlySet<string>>
  /** With all rows at hand while all that match are selected. */
  readonly ids: ReadonlySet<string>
  /** Every row that matches is selected, also those that never came. */
  readonly isAllMatching: boolean
  /** How many rows match; absent where nobody knows. */
  readonly total: number | undefined
  /** Present while the whole page is selected, and more rows match. */
  selectAllMatching?(): unknown
  idOf(row: Row): string
  isSelectable(row: Row): boolean
  /** With a range, also all rows since the one that was ticked last. */
  toggleRow(rowId: string, isRange: boolean): void
  set(ids: readonly string[]): void
}

const NO_IDS: readonly string[] = []

export function useRowSelection<Row>(table: TableBase<Row>): RowSelection<Row> {
  const { settings: all, rows } = table
  const { selection, getRowId, tableId } = all
  const settings = selection || undefined
  const selectedIds = settings?.selectedIds ?? NO_IDS
  const idOf = settings?.getSelectionId ?? getRowId
  const isSelectable = (row: Row) => settings !== undefined && (settings.isRowSelectable?.(row) ?? true)

  const matching = useAllMatching(table, settings)
  const { isOn } = matching
  // biome-ignore lint/correctness/useExhaustiveDependencies: hosts make their functions anew at every draw.
  const ids = useMemo(
    () => new Set(isOn ? [...selectedIds, ...rows.loaded.filter(isSelectable).map(idOf)] : selectedIds),
    [selectedIds, isOn, isOn && rows.loaded],
  )
  const store = useMirrorStore<ReadonlySet<string>>(ids)

  const scope = JSON.stringify([tableId, settings?.scopeKey])
  const anchor = useRef<{ readonly rowId: string; readonly scope: string }>(undefined)
  const change = (next: readonly string[]) => {
    matching.turnOff()
    settings?.onSelectedIdsChange(next)
  }
  const set = (next: readonly string[]) => {
    anchor.current = undefined
    change(next)
  }

  const isPageSelected = () => {
    const tickable = rows.page.filter(isSelectable)
    return tickable.length > 0 && tickable.every((row) => ids.has(idOf(row)))
  }
  /** Where all rows are at hand, those that can't be ticked are no reason to offer more. */
  const hasUnticked = () =>
    matching.total !== rows.matching.length || rows.matching.some((row) => isSelectable(row) && !ids.has(idOf(row)))
  const offersAll =
    settings?.selectAllMatching !== false &&
    !isOn &&
    ids.size > 0 &&
    (matching.total ?? 0) > ids.size &&
    isPageSelected() &&
    hasUnticked()
  return {
    settings,
    store,
    ids,
    isAllMatching: isOn,
    total: matching.total,
    ...(offersAll && {
      selectAllMatching() {
        anchor.current = undefined
        if (settings?.selectAllMatching) return settings.selectAllMatching()
        if (matching.total !== rows.matching.length) return matching.turnOn()
        return change([...new Set([...ids, ...rows.matching.filter(isSelectable).map(idOf)])])
      },
    }),
    idOf,
    isSelectable,
    toggleRow(rowId, isRange) {
      const before = anchor.current?.scope === scope ? anchor.current.rowId : undefined
      const page = rows.page.map((row) => ({
        rowId: getRowId(row),
        selectionId: idOf(row),
        isSelectable: isSelectable(row),
      }))
      change(selectionAfterPress({ page, selected: ids, rowId, anchorId: isRange ? before : undefined }))
      anchor.current = { rowId, scope }
    },
    set,
  }
}
