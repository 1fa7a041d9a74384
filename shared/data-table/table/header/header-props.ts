import type { ColumnAlign, HeaderMenuItem, SortDirection } from '@quendal/data-table/rules/columns/column'
import type { ColumnMarker } from '@quendal/data-table/rules/columns/markers'
import type { ColumnFilter, ColumnFilterKind } from '@quendal/data-table/rules/filters/column-filter'
import type { TableMenuIcon } from '@quendal/design-system/table-contexts'
import type { ReactNode } from 'react'
import type { FilterEditorProps } from './filters/editor-props'

export interface ColumnHeaderProps {
  label: ReactNode
  /** The label in ordinary case and size. */
  plainLabel?: boolean
  labelLines?: 1 | 2
  labelText?: string
  align?: ColumnAlign
  className?: string
  compact?: boolean
  marker?: ColumnMarker
  helpText?: string

  sortable?: boolean
  /** Says why the column can't be sorted. */
  sortRefusal?: string
  /** Says which rows the sort has seen. */
  sortScope?: string
  isSorted?: boolean
  sortDirection?: SortDirection
  /** Its place among several sorts. */
  sortRank?: number
  onSortAsc?(): void
  onSortDesc?(): void
  onClearSort?(): void
  labelSorts?: boolean
  onHeaderSortClick?(event: { readonly shiftKey: boolean }): void

  filterKind?: ColumnFilterKind
  filterValue?: ColumnFilter
  onFilterChange?(filter: ColumnFilter | undefined): void
  selectOptions?: FilterEditorProps['options']
  selectSingle?: boolean
  selectAllowCustom?: boolean
  filterValueClass?: FilterEditorProps['valueClass']
  filterValueLabel?: FilterEditorProps['valueLabel']
  filterUnit?: FilterEditorProps['unit']
  /** Any of these three has the menu keep the changes until its button is pressed. */
  filterApplyLabel?: string
  filterShowCancel?: boolean
  filterFooterHint?: ReactNode
  allowNegation?: boolean
  allowNullModes?: boolean
  facets?: FilterEditorProps['facets']
  facetsLoading?: boolean
  facetsError?: string | null
  rowNoun?: string
  onFilterOpen?(): void
  onFilterClose?(): void

  /** The header can be dragged to another place. */
  reorderColumn?: { readonly id: string; readonly label: string }
  menuItems?: readonly HeaderMenuItem[]
  MenuIcon?: TableMenuIcon
}
