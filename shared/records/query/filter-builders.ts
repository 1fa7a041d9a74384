import type { RecordFilterNode } from '@quendal/data/types'
import { patternInAnyCase } from '@quendal/kit/any-case'
import { withoutUndefined } from '@quendal/kit/without-undefined'

export type FilterComparison = 'eq' | 'ne' | 'lt' | 'lte' | 'gt' | 'gte'

const condition = (op: string, field: string, value: unknown): RecordFilterNode => ({
  op,
  args: [{ field }, { const: value }],
})

/** The builders of filter trees. A field is named by its id. */
export const recordFilter = {
  compare: (op: FilterComparison, field: string, value: unknown) => condition(op, field, value),
  /** The field holds these words somewhere, in any case. They are never read as a pattern. */
  contains: (field: string, words: string) => condition('matches', field, patternInAnyCase(words)),
  empty: (field: string): RecordFilterNode => ({ op: 'empty', args: [{ field }] }),
  /** `from` is inside, `to` is not. A relative window may stand in their place. */
  range: (field: string, bounds: { from?: unknown; to?: unknown } | { relative: string; n?: number }) =>
    condition('within', field, withoutUndefined(bounds)),
  and: (...nodes: RecordFilterNode[]): RecordFilterNode => ({ op: 'and', args: nodes }),
  /** Of no nodes, it matches nothing. */
  or: (...nodes: RecordFilterNode[]): RecordFilterNode => ({ op: 'or', args: nodes }),
  not: (node: RecordFilterNode): RecordFilterNode => ({ op: 'not', args: [node] }),
}
