import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { defaultCopySpec } from '@quendal/data-table/rules/copy/copy-settings'
import type { TableCopySpec } from '@quendal/data-table/rules/copy/copy-spec'
import { hasCopyControls } from '@quendal/design-system/copy-buttons'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { useId, useMemo } from 'react'
import type { TableBase } from './table-base'

export interface TableCopy<Row> {
  readonly spec: TableCopySpec<Row>
  /** The host gave no spec, so the columns say how rows are copied. */
  readonly isDefault: boolean
  /** Tells the table from others of the page. */
  readonly sourceId: string
  /** Those that nobody has hidden when it is called. A narrow window shows some of them only in a row's details. */
  columns(): readonly TableColumn<Row>[]
}

/** Nothing where the host wants no copying, or the page can't copy. */
export function useTableCopy<Row>({ settings, columns, addressId }: TableBase<Row>): TableCopy<Row> | undefined {
  const { copy, tableId, grouping } = settings
  const isBound = hasCopyControls(useOrvekDataTableHost())
  const ownId = useId()
  const sourceId = tableId ?? addressId ?? ownId
  const noun = grouping?.rowNoun
  const wanted = useLatestRef(columns.wanted)
  return useMemo(() => {
    if (copy === false || !isBound) return undefined
    const wantedNow = () => wanted.current
    const own = defaultCopySpec<Row>(wantedNow, noun)
    const spec = copy ? { ...copy, label: copy.label ?? own.label, humanRow: copy.humanRow ?? own.humanRow } : own
    return {
      // "row view.csv" would say nothing of what is in it.
      spec: tableId ? { ...spec, export: { fileName: tableId, ...spec.export } } : spec,
      isDefault: copy === undefined,
      sourceId,
      columns: wantedNow,
    }
  }, [copy, isBound, noun, tableId, sourceId, wanted])
}
