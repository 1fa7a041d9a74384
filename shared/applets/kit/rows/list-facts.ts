import type { ListOptions } from '@quendal/data/entity'
import type { AppletError } from '../../contract'

/** What is known of a list beside the rows that have come so far. */
interface ListFacts {
  /** What the applet has asked for. */
  readonly options: ListOptions
  /** Of all rows that match; null while it is not known. */
  readonly total: number | null
  readonly hasMore: boolean
  readonly loadingMore: boolean
  readonly error: AppletError | null
  loadMore(): Promise<void>
  refresh(): Promise<void>
}

const factsOf = new WeakMap<readonly unknown[], ListFacts>()

/**
 * Applets hand on the rows of a list alone. Whoever draws them finds the rest here, and takes the first page for no whole.
 */
export function noteListFacts(rows: readonly unknown[], facts: ListFacts): void {
  factsOf.set(rows, facts)
}

/** Nothing for rows that the applet has picked out itself. */
export const listFactsOf = (rows: readonly unknown[]): ListFacts | undefined => factsOf.get(rows)
