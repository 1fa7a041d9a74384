import type { Relation } from '../catalog'
import type { Query } from '../parse/tree'
import { selectSql, whereSql } from './select'
import type { Statement } from './statement'

/** The one row that every statement answers. */
export interface Outcome {
  /** JSON text, made by the database so that no number loses a digit. Null when there is nothing to answer. */
  readonly body: string | null
  readonly rows: number
  readonly total: number | null
}

export interface Wanted {
  readonly count: boolean
  /** One object instead of a list. */
  readonly single: boolean
}

interface Rows {
  readonly relation: Relation
  /** A table's name, or the name of a step in `before`. */
  readonly from: string
  readonly before?: string
  /** The SQL expression for one row of the answer. By default it is the whole row. */
  readonly element?: string
  readonly maxRows?: number
}

/** The statement that answers a query over some rows with an `Outcome`. */
export function rowsSql(statement: Statement, query: Query, wanted: Wanted, given: Rows): string {
  const { relation, from, before = '', element = 'page.*', maxRows } = given
  const source = statement.source(relation)
  const rows = `${from} ${source.alias} where ${whereSql(statement, source, query)}`
  const body = wanted.single ? `json_agg(${element}) -> 0` : `coalesce(json_agg(${element}), '[]')`
  return `${before} select (${body})::text as body, count(*)::integer as rows,
    ${wanted.count ? `(select count(*)::integer from ${rows})` : 'null'} as total
    from (${selectSql(statement, source, query, rows, maxRows)}) page`
}
