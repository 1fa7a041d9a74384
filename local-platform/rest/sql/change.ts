/*
 * Writes inserts, updates and deletes as one SQL statement that changes rows and also answers with
 * an `Outcome`. `changeSql` puts the write into a step called `changed`, then either counts that
 * step or has `rowsSql` read it as if it were the table. Request values go in as parameters, and
 * column names pass through `columnOf`, which refuses those the table lacks.
 */
import type { Column, Table } from '../catalog'
import { RestError } from '../errors'
import type { Query } from '../parse/tree'
import { rowsSql, type Wanted } from './plan'
import { whereSql } from './select'
import { identifier, type Statement, tableName } from './statement'

export type Change =
  | {
      readonly kind: 'insert'
      /** A JSON list of rows. */
      readonly json: string
      readonly columns: readonly string[]
      /** Whether a column that a row leaves out gets its default instead of null. */
      readonly defaults: boolean
      readonly duplicates: 'merge' | 'ignore' | undefined
      readonly conflictColumns: readonly string[] | undefined
    }
  | { readonly kind: 'update'; readonly json: string; readonly columns: readonly string[] }
  | { readonly kind: 'delete' }

function columnOf(table: Table, name: string): Column {
  const column = table.columns.find((candidate) => candidate.name === name)
  if (!column)
    throw new RestError('PGRST204', `Could not find the '${name}' column of '${table.name}' in the schema cache`)
  return column
}

const namesSql = (table: Table, names: readonly string[]) => names.map((name) => identifier(columnOf(table, name).name))

function insertSql(statement: Statement, table: Table, insert: Change & { kind: 'insert' }): string {
  const names = namesSql(table, insert.columns)
  const values = insert.columns.map((name) => {
    // `jsonb_populate_record` gives null both for a missing key and for an explicit null, so the
    // key itself is looked for. Where a column has a default, a row `{}` gets that default, while
    // `{"note": null}` keeps its null.
    const fallback = insert.defaults && columnOf(table, name).default
    const value = `given.${identifier(name)}`
    return fallback ? `case when element ? ${statement.value(name, 'text')} then ${value} else ${fallback} end` : value
  })
  // `update set` needs at least one column, so a merge without any falls back to `nothing`. Rows
  // skipped that way are not returned by the insert, and so are not counted either.
  const merge = insert.duplicates === 'merge' && names.length > 0
  const resolution = merge ? `update set ${names.map((name) => `${name} = excluded.${name}`)}` : 'nothing'
  return `insert into ${tableName(table)} as target ${names.length ? `(${names})` : ''}
    select ${values} from jsonb_array_elements(${statement.value(insert.json, 'jsonb')}) element,
      jsonb_populate_record(null::${tableName(table)}, element) given
    ${insert.duplicates ? `on conflict (${namesSql(table, insert.conflictColumns ?? table.primaryKey)}) do ${resolution}` : ''}`
}

function writeSql(statement: Statement, table: Table, change: Change, query: Query): string {
  if (change.kind === 'insert') return insertSql(statement, table, change)
  // Without a filter the condition would be just `true` and the write would reach the whole table.
  if (query.filters.length === 0) throw new RestError('21000', `${change.kind.toUpperCase()} requires a WHERE clause`)
  const where = whereSql(statement, { relation: table, alias: 'target' }, query)
  if (change.kind === 'delete') return `delete from ${tableName(table)} target where ${where}`
  const given = `jsonb_populate_record(null::${tableName(table)}, ${statement.value(change.json, 'jsonb')})`
  const assignments = namesSql(table, change.columns).map((name) => `${name} = given.${name}`)
  return `update ${tableName(table)} target set ${assignments} from ${given} given where ${where}`
}

export function changeSql(
  statement: Statement,
  table: Table,
  change: Change,
  query: Query,
  wanted: Wanted & { rows: boolean },
): string {
  // `set` with nothing after it is not valid SQL. An empty select with the table's columns takes
  // the place of the update, so the steps after it work unchanged and report 0 rows.
  const nothingToWrite = change.kind === 'update' && change.columns.length === 0
  const changed = nothingToWrite
    ? `select * from ${tableName(table)} where false`
    : `${writeSql(statement, table, change, query)} returning ${wanted.rows ? 'target.*' : '1'}`
  const before = `with changed as (${changed})`
  if (!wanted.rows) {
    return `${before} select null as body, count(*)::integer as rows, ${wanted.count ? 'count(*)::integer' : 'null'} as total from changed`
  }
  // The filters chose the rows as they were; the changed rows need not pass them again.
  const everyRow = { ...query, filters: [], limit: undefined, offset: undefined }
  // An update may move a row out of its own filter, as when rows with `done` false are set to
  // true. The raised `maxRows` lifts the usual cap on a page, because `rows` is counted from the
  // page and has to cover all changed rows.
  return rowsSql(statement, everyRow, wanted, {
    relation: table,
    before,
    from: 'changed',
    maxRows: Number.MAX_SAFE_INTEGER,
  })
}
