// The events of one feed, gathered until they are worked through together.
import type { LiveEvent, Values } from './source'

export interface Noticed {
  /** The row that the event carried. Unset once an event came without the row, since then only a read can tell. */
  readonly carried?: Values
  readonly change?: string | null
}

export interface Batch {
  /** The feed could not tell which rows changed. */
  isUnknown: boolean
  /** In the order in which they came. */
  readonly ids: Map<string, Noticed>
}

export const emptyBatch = (): Batch => ({ isUnknown: false, ids: new Map() })

export function addToBatch(
  batch: Batch,
  event: LiveEvent,
  versionOf: (row: Values) => number | null | undefined,
): void {
  const { ids } = event
  batch.isUnknown ||= !ids
  const inStep = <Entry>(entries?: readonly Entry[]) => (entries?.length === ids?.length ? entries : undefined)
  const rank = (row: Values) => versionOf(row) ?? Number.NEGATIVE_INFINITY
  for (const [index, id] of (ids ?? []).entries()) {
    const before = batch.ids.get(id)
    const carried = inStep(event.rows)?.[index]
    if (!carried) batch.ids.set(id, {})
    else if (!before || (before.carried && rank(carried) >= rank(before.carried))) {
      batch.ids.set(id, { carried, change: inStep(event.events)?.[index] })
    }
  }
}
