import type { RecordFilterNode } from '@quendal/data/types'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'

/** Tells a filter tree from a where clause. A where clause never has both a text `op` and a list `args`. */
export function isFilterNode(value: unknown): value is RecordFilterNode {
  return isRecord(value) && typeof value.op === 'string' && Array.isArray(value.args)
}

interface PrunedFilter {
  /** Null when nothing is left. */
  readonly filter: RecordFilterNode | null
  /** The unknown fields, in the order met. */
  readonly dropped: readonly string[]
}

/** The filter without its conditions on fields that the table no longer has. `known` holds keys and ids. */
export function pruneUnknownFields(filter: RecordFilterNode, known: ReadonlySet<string>): PrunedFilter {
  const dropped: string[] = []

  function prune(node: RecordFilterNode): RecordFilterNode | null {
    const fields = node.args.map((arg) => fieldOf(arg, 'field')).filter((field) => typeof field === 'string')
    if (fields.length > 0) {
      const unknown = fields.filter((field) => !known.has(field))
      dropped.push(...unknown)
      return unknown.length === 0 ? node : null
    }
    const droppedBefore = dropped.length
    const args = node.args.flatMap((arg) => (isFilterNode(arg) ? (prune(arg) ?? []) : [arg]))
    if (dropped.length === droppedBefore) return node
    return args.some(isFilterNode) ? { ...node, args } : null
  }

  return { filter: prune(filter), dropped }
}
