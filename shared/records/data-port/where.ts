import type { WhereCondition } from '@quendal/data/entity'
import { success } from '@quendal/data/results'
import type { RecordFilterNode, RecordsResult } from '@quendal/data/types'
import { isIsoDay, parseInstant } from '@quendal/kit/format-time'
import { fieldOf, isFiniteNumber } from '@quendal/kit/unknown-value'
import { recordFilter } from '../query/filter-builders'
import { type ColumnFrame, findColumn, isComputed, orderOf } from './columns'
import { noSuchColumn, quoted, wrongRequest } from './refusals'

/** A condition as an applet wrote it. */
export interface WhereClause {
  readonly column: string
  readonly op: WhereCondition['op'] | (string & {})
  readonly value?: unknown
}

type Answer = RecordsResult<RecordFilterNode>

/**
 * The first moment that is later than all of the date's, which the store reads in UTC where it names no zone. Nothing
 * for a text that is no date.
 */
function stepAfter(date: string): string | undefined {
  const [day] = /^\d{4}-\d{2}-\d{2}/.exec(date) ?? []
  const moment = parseInstant(date)?.getTime()
  // JavaScript also reads "1" as a date, and 31 February as a day in March.
  if (moment === undefined || !Number.isNaN(Number(date)) || (day && !isIsoDay(day))) return undefined
  if (date !== day) return new Date(moment + 1).toISOString()
  return new Date(moment + 86_400_000).toISOString().slice(0, 10)
}

type OrderOp = 'lt' | 'lte' | 'gt' | 'gte'
const ORDER_OPS: readonly string[] = ['lt', 'lte', 'gt', 'gte'] satisfies OrderOp[]

function dateFilter({ column, op, value }: WhereClause, field: string): Answer {
  const date = typeof value === 'string' ? value.trim() : ''
  const next = stepAfter(date)
  if (!date || !next) return wrongRequest(`${quoted(column)} is a date, so ${op} needs a date like 2026-10-06.`)
  const bounds = { lt: { to: date }, lte: { to: next }, gte: { from: date }, gt: { from: next } }[op as OrderOp]
  return success(recordFilter.range(field, bounds))
}

function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return isFiniteNumber(number) ? number : undefined
}

const isEmpty = (value: unknown) => value === null || value === undefined

/** One condition of an applet as a node of the store's filter. */
export function whereClauseFilter(clause: WhereClause, { columns, fields }: ColumnFrame): Answer {
  const { column: written, op, value } = clause
  const column = findColumn(columns, written)
  const field = column && fields.get(column.key)
  if (!column || !field) return noSuchColumn(written)
  const { id } = field
  const equals = (one: unknown) => (isEmpty(one) ? recordFilter.empty(id) : recordFilter.compare('eq', id, one))

  if (ORDER_OPS.includes(op)) {
    const order = orderOf(field)
    if (order === 'date') return dateFilter(clause, id)
    const number = numberOf(value)
    if (number === undefined) return wrongRequest(`${op} on ${quoted(written)} needs a number.`)
    if (order !== 'number' && !isComputed(field)) {
      return wrongRequest(`${quoted(written)} holds ${column.type}, so it cannot be compared with ${op}.`)
    }
    return success(recordFilter.compare(op as OrderOp, id, number))
  }
  switch (op) {
    case 'eq':
      return success(equals(value))
    case 'neq':
      return success(isEmpty(value) ? recordFilter.not(recordFilter.empty(id)) : recordFilter.compare('ne', id, value))
    case 'contains':
      if (isEmpty(value) || value === '') {
        return wrongRequest(`contains on ${quoted(written)} needs the words to look for.`)
      }
      return success(recordFilter.contains(id, String(value)))
    case 'in':
    case 'not_in': {
      if (!Array.isArray(value)) return wrongRequest(`${op} on ${quoted(written)} needs a list of values.`)
      const among = recordFilter.or(...value.map(equals))
      return success(op === 'in' ? among : recordFilter.not(among))
    }
    case 'empty':
      return success(value === false ? recordFilter.not(recordFilter.empty(id)) : recordFilter.empty(id))
    default:
      return wrongRequest(
        `${quoted(op)} is not a filter this store knows.`,
        'Use eq, neq, lt, lte, gt, gte, contains, in, not_in or empty.',
      )
  }
}

const isClause = (clause: unknown) => typeof fieldOf(clause, 'column') === 'string'

/** What an applet sent as its conditions, which may be anything. */
export function whereClausesOf(
  where: readonly WhereClause[] | null | undefined,
): RecordsResult<readonly WhereClause[]> {
  const clauses = where ?? []
  if (Array.isArray(clauses) && clauses.every(isClause)) return success(clauses)
  return wrongRequest('where needs a list of conditions, such as { column: "status", op: "eq", value: "Open" }.')
}

/** All conditions as one filter; nothing for none. */
export function whereListFilter(
  where: readonly WhereClause[] | null | undefined,
  frame: ColumnFrame,
): RecordsResult<RecordFilterNode | undefined> {
  const clauses = whereClausesOf(where)
  if (!clauses.ok) return clauses
  const nodes: RecordFilterNode[] = []
  for (const clause of clauses.data) {
    const node = whereClauseFilter(clause, frame)
    if (!node.ok) return node
    nodes.push(node.data)
  }
  return success(nodes.length > 1 ? recordFilter.and(...nodes) : nodes[0])
}
