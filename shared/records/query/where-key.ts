import type { RecordFilter } from '@quendal/data/types'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { isFilterNode } from './filter-tree'

/** A condition with its members in one fixed order. */
function inFixedOrder(condition: unknown): unknown {
  if (!isPlainRecord(condition)) return condition ?? null
  const { relative, n = null, from = null, to = null, gt, gte, lt, lte } = condition
  return typeof relative === 'string' ? { relative, n } : { from, to, gt, gte, lt, lte }
}

/** The where clause as a text for cache keys. The order of its conditions does not matter. */
export function whereKeyOf(where: RecordFilter | null | undefined): string {
  if (isFilterNode(where)) return JSON.stringify(where)
  const pairs = Object.entries(where ?? {})
    .toSorted(([one], [other]) => (one < other ? -1 : 1))
    .map(([key, condition]) => `${JSON.stringify(key)}:${JSON.stringify(inFixedOrder(condition))}`)
  return `{${pairs.join(',')}}`
}
