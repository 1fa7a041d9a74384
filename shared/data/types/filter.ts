/** A node of a filter tree. Its arguments are nodes, field references `{field}`, constants `{const}` or plain values. */
export interface RecordFilterNode {
  readonly op: string
  readonly args: readonly unknown[]
}

/** A condition for each field key: a plain value, a list of values, a relative window or a range. */
export type WhereClause = Readonly<Record<string, unknown>>

export type RecordFilter = RecordFilterNode | WhereClause
