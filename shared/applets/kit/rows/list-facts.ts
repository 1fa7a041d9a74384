import type { ListOptions } from '@quendal/data/entity'
import type { AppletError } from '../../contract'

/** What is known of a list besides the rows that have been read. */
export interface ListFacts {
  /** What the applet has asked for. */
  readonly options: ListOptions
  /** The number of all rows that match; null while it isn't known. */
  readonly total: number | null
  readonly hasMore: boolean
  readonly loadingMore: boolean
  readonly error: AppletError | null
  loadMore(): Promise<void>
  refresh(): Promise<void>
}

const factsOf = new WeakMap<readonly unknown[], ListFacts>()

/**
 * Applets pass on only the rows of a list. Here, whoever draws the rows finds the rest, and sees that there are more.
 */
export function noteListFacts(rows: readonly unknown[], facts: ListFacts): void {
  factsOf.set(rows, facts)
}

/** Nothing for rows that the applet has picked out itself. */
export const listFactsOf = (rows: readonly unknown[]): ListFacts | undefined => factsOf.get(rows)
