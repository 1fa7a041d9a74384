/*
 * Answers a totals question over a built-in table with a single drill question, and turns the
 * reply back into groups. The measures, asOf, the limit and the conditions are checked first, so a
 * refused question costs no read. The conditions are folded into one entry for each column, which
 * is the form that the drill question gets them in.
 */
import { failure, mapData, success } from '@quendal/data/results'
import type { RecordsResult } from '@quendal/data/types'
import { aggregateQuestionOf, builtInMeasureProblem, drillAnswerOf, drillRowsOf } from '../../aggregates'
import type { RecordsClient } from '../../client'
import { quoted, wrongRequest } from '../refusals'
import { type WhereClause, whereClausesOf } from '../where'
import { checkMeasures, isGrouped, limitOf, type TotalsAnswer, type TotalsQuestion } from './question'

type Match = Readonly<Record<string, unknown>>

const notSupported = (message: string) => failure({ code: 'not_supported', message })

/**
 * With these, gte 3 and lt 9 on one column become { from: 3, to: 9 }.
 */
const BOUNDS: Readonly<Record<string, 'from' | 'to' | undefined>> = { gte: 'from', lt: 'to' }

/** What a built-in table's totals are narrowed by: a value, a list or a range for each column. */
export function builtInTotalsMatch(where: readonly WhereClause[] | null | undefined): RecordsResult<Match | undefined> {
  const clauses = whereClausesOf(where)
  if (!clauses.ok) return clauses
  if (clauses.data.length === 0) return success(undefined)
  const match = new Map<string, unknown>()
  const ranges = new Map<string, { from?: unknown; to?: unknown }>()
  for (const { column, op, value } of clauses.data) {
    // The own-key check keeps an op such as "toString" from finding an inherited member of BOUNDS
    // and passing for a bound.
    const bound = Object.hasOwn(BOUNDS, op) ? BOUNDS[op] : undefined
    // Empty with the value false asks for filled columns, which a match cannot say, so it is
    // refused as unknown.
    const isKnown = bound || op === 'eq' || op === 'in' || (op === 'empty' && value !== false)
    if (!isKnown) {
      return wrongRequest(
        `A built-in table's totals narrow by eq, in, empty, gte and lt; ${quoted(op)} on ${quoted(column)} is not one of them.`,
      )
    }
    const range = ranges.get(column)
    // Only the two ends of one range can hold together. The store would keep the last of any others.
    if (match.has(column) && !(bound && range && !Object.hasOwn(range, bound))) {
      return wrongRequest(
        `A built-in table's totals take one condition for each column, and ${quoted(column)} has two.`,
      )
    }
    if (bound) {
      const joined = { ...range, [bound]: value }
      ranges.set(column, joined)
      match.set(column, joined)
    } else if (op === 'in') match.set(column, Array.isArray(value) ? value : [value])
    else match.set(column, op === 'empty' ? null : (value ?? null))
  }
  return success(Object.fromEntries(match))
}

/** Totals over a table that is built into the platform. The question's order is not used. */
export async function askBuiltInTableTotals(
  records: RecordsClient,
  token: string,
  question: TotalsQuestion,
  organization?: string,
): Promise<RecordsResult<TotalsAnswer>> {
  const checked = checkMeasures(question)
  if (!checked.ok) return checked
  const problem = builtInMeasureProblem(question.measures)
  if (problem) return notSupported(problem)
  if (question.asOf !== undefined) {
    return notSupported(
      'A built-in table answers its totals now; a question about the past (asOf) works on your own tables.',
    )
  }
  const limit = limitOf(question)
  if (!limit.ok) return limit
  const match = builtInTotalsMatch(question.where)
  if (!match.ok) return match

  const { groupBy, measures, bucket, compare, totals } = question
  const asked = aggregateQuestionOf({
    by: groupBy ?? [],
    measures,
    bucket,
    where: match.data,
    compare,
    limit: limit.data,
    organization,
  })
  const read = await records.drillAsk({ source: { kind: 'entity', token }, question: asked })
  return mapData(read, (answer) => {
    const { rows, total } = drillAnswerOf(answer, { grouped: isGrouped(question), bucket, keepOther: false })
    // A row of kind "other" holds groups that were folded together. The number of groups is then
    // unknown, so groupsTotal is left out.
    const truncated = drillRowsOf(answer).some(({ kind }) => kind === 'other')
    return {
      groups: rows,
      truncated,
      ...(!truncated && { groupsTotal: rows.length }),
      ...(totals && total && { totals: { measures: total.measures, row_count: total.row_count } }),
    }
  })
}
