/*
 * Builds selects from a parsed query, with embedded relations as subqueries. `selectSql` wraps
 * columns, order and limit around a `rows` text that already holds the conditions from `whereSql`;
 * for an embed it is called again with the embed's own query, as deep as the request nests.
 * `embedded` ties an embed to its outer row, and serves columns, existence tests and ordering
 * alike. One `Statement` has to be passed through it all, since it numbers aliases and parameters.
 */
import { RestError } from '../errors'
import { type Embed, embedIn, type Filter, type Ordering, type Query, type Selected } from '../parse/tree'
import { fieldSql, testSql } from './conditions'
import { relationshipOf } from './relationships'
import { identifier, type Source, type Statement, tableName } from './statement'

const MAX_ROWS = 1000

/** The rows of an embed that belong to the outer row, as what follows a `from`. */
function embedded(statement: Statement, outer: Source, embed: Embed) {
  const { target, pairs, toOne } = relationshipOf(statement.schemas, outer.relation, embed)
  // Each call takes a fresh alias, so an embed that is filtered by, ordered by and shown appears
  // three times in the statement without a clash, even when a table embeds itself.
  const source = statement.source(target)
  const joins = pairs.map(([own, other]) => `${source.alias}.${identifier(other)} = ${outer.alias}.${identifier(own)}`)
  const rows = `${tableName(target)} ${source.alias} where ${joins.join(' and ')} and ${whereSql(statement, source, embed.query)}`
  return { source, rows, toOne }
}

const hasRows = (statement: Statement, outer: Source, embed: Embed) =>
  `exists (select from ${embedded(statement, outer, embed).rows})`

function filterSql(statement: Statement, source: Source, query: Query, filter: Filter): string {
  const not = filter.negated ? 'not ' : ''
  if (filter.kind !== 'test') {
    return `${not}(${filter.filters.map((inner) => filterSql(statement, source, query, inner)).join(` ${filter.kind} `)})`
  }
  const embed = embedIn(query, filter.field.column)
  // A null test on an embed's name asks whether related rows exist, not for a column. `is null`
  // keeps outer rows without any, and its negation keeps those that have some.
  if (embed && filter.test.kind === 'is' && filter.test.value === 'null')
    return `${not}(not ${hasRows(statement, source, embed)})`
  return `${not}(${testSql(statement, fieldSql(statement, source, filter.field), filter.test)})`
}

export function whereSql(statement: Statement, source: Source, query: Query): string {
  // The leading `true` keeps the text valid after `where` when there are no filters.
  return [
    'true',
    ...query.filters.map((filter) => filterSql(statement, source, query, filter)),
    ...query.select.flatMap((item) => (item.kind === 'embed' && item.inner ? [hasRows(statement, source, item)] : [])),
  ].join(' and ')
}

function orderingSql(
  statement: Statement,
  source: Source,
  query: Query,
  { field, embed, descending, nulls }: Ordering,
) {
  const direction = `${descending ? 'desc' : 'asc'}${nulls ? ` nulls ${nulls}` : ''}`
  if (!embed) return `${fieldSql(statement, source, field).sql} ${direction}`
  const item = embedIn(query, embed)
  if (!item) throw new RestError('PGRST108', `'${embed}' is not an embedded resource in this request`)
  const related = embedded(statement, source, item)
  // The subquery in `order by` may give only one value per outer row, which a to-many relationship
  // cannot promise.
  if (!related.toOne) throw new RestError('PGRST118', `A related order on '${embed}' is not possible`)
  return `(select ${fieldSql(statement, related.source, field).sql} from ${related.rows}) ${direction}`
}

function columnSql(statement: Statement, source: Source, item: Selected): string {
  if (item.kind === 'all') return `${source.alias}.*`
  const key = identifier(item.key)
  if (item.kind === 'field')
    return `${fieldSql(statement, source, item.field).sql}${item.cast ? `::${item.cast}` : ''} as ${key}`
  const related = embedded(statement, source, item)
  // `json_agg` over no rows is null, so a to-many embed falls back to an empty list. A to-one
  // embed without a match stays null.
  const json = related.toOne ? 'to_json(item.*)' : `coalesce(json_agg(item.*), '[]')`
  return `(select ${json} from (${selectSql(statement, related.source, item.query, related.rows)}) item) as ${key}`
}

/** `rows` is what follows the `from`, conditions included. */
export function selectSql(
  statement: Statement,
  source: Source,
  query: Query,
  rows: string,
  maxRows = MAX_ROWS,
): string {
  const embeds = query.select.filter((item) => item.kind === 'embed')
  // An embed without columns is dropped from the output below, and may not be used in a filter
  // either. Resolving each one here refuses an unknown or ambiguous relationship in that case too.
  for (const embed of embeds) relationshipOf(statement.schemas, source.relation, embed)
  // An embed without columns is there only to be filtered by.
  const shown = query.select.filter((item) => item.kind !== 'embed' || item.query.select.length > 0)
  const order = query.order.map((ordering) => orderingSql(statement, source, query, ordering))
  // The request can lower the cap but not raise it: with the default, a limit of 5000 gives 1000
  // and one of 20 gives 20. Embeds use the default, which then holds for each outer row.
  const limit = Math.min(query.limit ?? maxRows, maxRows)
  return `select ${shown.map((item) => columnSql(statement, source, item))} from ${rows}
    ${order.length ? `order by ${order}` : ''}
    limit ${statement.value(String(limit), 'bigint')} offset ${statement.value(String(query.offset ?? 0), 'bigint')}`
}
