import type { RecordFilter, RecordFilterNode } from '@quendal/data/types'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { recordFilter } from '@quendal/records'
import { isFilterNode } from '@quendal/records/query/filter-tree'
import type { MetricBlock } from './block'
import { isEmptyGroup } from './groups'
import { bucketKeyOf } from './points'
import { bucketWindow } from './windows'

/** A filter tree names fields by their ids, an answer by their keys. */
type FieldIdOf = (key: string) => string

function conditionOf(field: string, value: unknown): RecordFilterNode {
  if (Array.isArray(value)) return recordFilter.or(...value.map((one) => recordFilter.compare('eq', field, one)))
  // An object is a range, unless it has an id: then it is a link to a record.
  if (isPlainRecord(value) && !('id' in value)) return recordFilter.range(field, value)
  return isEmptyGroup(value) ? recordFilter.empty(field) : recordFilter.compare('eq', field, value)
}

/** Which records one point of the chart stands for. It is a tree, since several conditions can hold for one field. */
export function drillFilter(
  block: MetricBlock,
  groups: Readonly<Record<string, unknown>>,
  idOf: FieldIdOf,
): RecordFilter | undefined {
  const { filter, compare, bucket } = block
  const nodes = isFilterNode(filter)
    ? [filter]
    : Object.entries(filter ?? {}).map(([key, value]) => conditionOf(idOf(key), value))
  if (compare?.key && compare.window) nodes.push(recordFilter.range(idOf(compare.key), { ...compare.window }))
  for (const [key, value] of Object.entries(groups)) {
    const ofBucket = bucket && key === bucketKeyOf(block) ? bucket : undefined
    const window = ofBucket && typeof value === 'string' ? bucketWindow(value, ofBucket.by) : undefined
    nodes.push(conditionOf(idOf(ofBucket?.key ?? key), window ? { ...window } : value))
  }
  return nodes.length > 1 ? recordFilter.and(...nodes) : nodes[0]
}
