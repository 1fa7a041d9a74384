import type { ColumnChoice } from '@quendal/data-table/rules/columns/column'
import type { ColumnMarker } from '@quendal/data-table/rules/columns/markers'
import type { ColumnFilter, ColumnFilterKind } from '@quendal/data-table/rules/filters/column-filter'
import type { FacetSummary } from '@quendal/data-table/rules/filters/facets'

export interface FilterEditorProps {
  kind: ColumnFilterKind
  value: ColumnFilter | undefined
  onChange(filter: ColumnFilter | undefined): void
  /** Of a choice filter. */
  options?: readonly ColumnChoice[]
  /** One choice at a time. */
  single?: boolean
  allowCustom?: boolean
  /** Offers the states "null" and "not null". */
  allowNullModes?: boolean
  /** The class of a value's chip. */
  valueClass?(value: string, label: string): string | undefined
  /** A value as the column shows it. */
  valueLabel?(value: string): string
  facets?: FacetSummary | null
  facetsLoading?: boolean
  /** A sentence. */
  facetsError?: string | null
  rowNoun?: string
  marker?: ColumnMarker
  /** The currency of a column of money. */
  unit?: string
  /** Enter in the field of a text filter. */
  onSubmit?(): void
}
