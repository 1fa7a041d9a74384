import type { LayerField } from '@quendal/data-table/rules/filters/edit-layers'
import type { FilterLayer } from '@quendal/data-table/rules/filters/filter-layer'
import type { FieldRoles } from '@quendal/data-table/rules/search/field-role'
import type { SearchScope } from '@quendal/data-table/rules/search/search-fields'
import type { ReactNode } from 'react'

export interface ChoiceFacetOption {
  readonly value: string
  readonly label: string
  readonly icon?: ReactNode
  readonly count?: number | null
  readonly ariaLabel?: string
}

export interface ChoiceFacet {
  readonly id: string
  readonly type: 'button-group'
  readonly label?: string
  readonly value: string
  /** The first option when absent. */
  readonly defaultValue?: string
  readonly options: readonly ChoiceFacetOption[]
  onChange(value: string): void
  /** "wrap" when absent. */
  readonly overflow?: 'wrap' | 'scroll'
  /** The room that counts keep, in characters. */
  readonly countSlot?: number
}

interface CustomFacet {
  readonly id: string
  readonly type: 'custom'
  render(): ReactNode
}

export type ToolbarFacet = ChoiceFacet | CustomFacet

/** The kind is the column's when absent. */
export type ToolbarLayerField = Omit<LayerField, 'kind'> & Partial<Pick<LayerField, 'kind'>>

export interface ToolbarSettings {
  readonly title?: ReactNode
  readonly titleCount?: { readonly value: number; readonly label: string }
  readonly actions?: ReactNode
  readonly add?: { onAdd(): unknown; readonly disabled?: boolean; readonly disabledReason?: string }
  readonly refresh?: { readonly label?: string; onRefresh(): unknown }
  readonly leading?: ReactNode
  readonly facets?: readonly ToolbarFacet[]
  readonly facetCountState?: 'known' | 'pending' | 'failed'
  readonly anyOf?: {
    readonly placeholder?: string
    /** The columns that are searched. All when absent. */
    readonly columnIds?: readonly string[]
    onChange?(text: string): void
  }
  readonly layeredFilters?: {
    /** The table's columns when absent. */
    readonly fields?: readonly ToolbarLayerField[]
    readonly maxRules?: number
    readonly label?: string
    onChange?(layers: readonly FilterLayer[]): void
  }
  /** False: no search field. */
  readonly search?: boolean
  readonly customSearch?: ReactNode
  readonly searchPlaceholder?: string
  readonly searchAriaLabel?: string
  /** Offers to look for whole words. */
  readonly searchMatch?: boolean
  /** Offers to search one kind of field alone. */
  readonly searchScopes?: boolean | readonly SearchScope[]
  /** Of fields whose keys don't say it. */
  readonly searchRoles?: FieldRoles
  onSearchChange?(text: string): void
  readonly singleRow?: boolean
  /** False hides the "Columns" button. */
  readonly columns?: boolean
  readonly overflow?: {
    /** "inline" when absent. */
    readonly mode?: 'inline' | 'menu' | 'sheet'
    readonly primary?: ReactNode
    readonly pinned?: ReactNode
    readonly sheetExtras?: ReactNode
    readonly keepOnRow?: { readonly before?: ReactNode; readonly after?: ReactNode }
    readonly sheetTop?: ReactNode
    readonly label?: string
  }
  readonly portalInto?: Element | null
  /** The toolbar fills the element that it is drawn into. */
  readonly fillSlot?: boolean
  readonly tabsPortalInto?: Element | null
  readonly kept?: {
    readonly before?: ReactNode
    readonly after?: ReactNode
    readonly group?: boolean
    readonly columns?: boolean
  }
}
