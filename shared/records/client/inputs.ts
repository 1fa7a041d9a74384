// Members that the arguments of many methods share.
import type { RecordFilter } from '@quendal/data/types'

export interface OfTable {
  readonly table_id: string
}

export interface Window {
  readonly limit?: number
  readonly offset?: number
}

export interface Filtered {
  readonly filter?: RecordFilter | null
}

export interface SortSpec {
  /** A field's key or id. */
  readonly field: string
  readonly direction?: 'asc' | 'desc'
  readonly as?: 'number' | 'date' | 'text'
}

export interface Searched extends Filtered {
  readonly search?: string | null
  readonly sort?: readonly SortSpec[] | null
}
