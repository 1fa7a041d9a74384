import { textsOf } from '../guide/values'
import type { ItemSort } from './ranking'

/** How a person has arranged a comparison. It is stored. */
export interface ComparisonViewState extends ItemSort {
  /** The names of criteria. */
  readonly hiddenColumns: readonly string[]
  readonly showScores: boolean
}

export function readComparisonState(stored: Readonly<Record<string, unknown>>): ComparisonViewState {
  const { sortBy, sortDirection, hiddenColumns, showScores } = stored
  return {
    sortBy: typeof sortBy === 'string' ? sortBy : null,
    sortDirection: sortDirection === 'asc' || sortDirection === 'desc' ? sortDirection : null,
    hiddenColumns: textsOf(hiddenColumns),
    showScores: showScores === true,
  }
}
