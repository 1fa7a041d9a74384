import { viewCopySettings } from '@quendal/data-table/around/copy/copy-settings'
import { useTableCopy } from '@quendal/data-table/around/copy/use-table-copy'
import { isLayerComplete } from '@quendal/data-table/rules/filters/layers'
import { columnFilterActive } from '@quendal/data-table/rules/filters/match-column'
import { type TableModel, useTable } from '@quendal/data-table/table/core/table-model'
import { DeferredCopyButtons } from '@quendal/design-system/copy-buttons'

interface ViewCopyProps {
  /** The rows that are copied in place of all that match. */
  selected?: readonly unknown[]
}

function copiedRows({ rows, edits }: TableModel<unknown>, selected: ViewCopyProps['selected']) {
  const shown = selected ?? rows.matching
  const isEdited = edits.store.get().size > 0 || edits.kept.get().size > 0
  return isEdited ? shown.map((row) => edits.withEdits(row)) : shown
}

/** Copies or exports the rows that match, or those that are ticked, as they are when somebody presses it. */
export function ViewCopy({ selected }: ViewCopyProps) {
  const table = useTable<unknown>()
  const copy = useTableCopy(table)
  if (!copy) return null
  const { search, searchMatchMode, anyOf, columnFilters, layeredFilters, sort } = table.query.state
  const facts = {
    search,
    searchMatchMode,
    anyOf,
    filterCount:
      Object.values(columnFilters).filter(columnFilterActive).length + layeredFilters.filter(isLayerComplete).length,
    sort: sort ? `${sort.id}:${sort.direction}` : undefined,
    ...(selected && { scope: 'selected' as const }),
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a look of its own.
    <div role="group" aria-label={selected ? 'Copy or export the selection' : 'Copy or export'} className="inline-flex">
      <DeferredCopyButtons
        {...viewCopySettings({
          spec: copy.spec,
          isDefault: copy.isDefault,
          sourceId: `${copy.sourceId}:${selected ? 'selected' : 'view'}`,
          read: () => ({
            shown: copiedRows(table, selected),
            all: table.rows.loaded,
            columns: copy.columns(),
            facts,
          }),
        })}
      />
    </div>
  )
}
