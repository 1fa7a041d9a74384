/*
 * Answers totals over an organization's own table: written column names become keys, the store is
 * asked by those keys, and the groups get their written names back. A question with asOf goes to
 * askPastTotals. Any other is probed for one group more than its limit, and may need a further
 * call for the totals over all groups. The first refusal on the way is returned as it is.
 * askPastTotals can also be called directly, but then the caller has to supply the keys and a
 * limit that is already checked.
 */
import { mapData, success } from '@quendal/data/results'
import type { AggregateRow, Measure, RecordsError, RecordsResult } from '@quendal/data/types'
import { isDerivedMeasure, metricNameOf, storedKeyOf } from '../../aggregates'
import type { RecordsClient } from '../../client'
import type { AggregateInput } from '../../client/aggregates'
import { type ColumnFrame, findColumn } from '../columns'
import { noSuchColumn, wrongRequest } from '../refusals'
import { whereClausesOf, whereListFilter } from '../where'
import { checkMeasures, isGrouped, limitOf, rankByMeasure, type TotalsAnswer, type TotalsQuestion } from './question'

/** The part of a records client that answers totals. Rows that visitors see have only this part. */
export type TotalsClient = Pick<RecordsClient, 'recordAggregate' | 'recordAggregateAsOf'>

/** The first call never asks for more groups. */
const FIRST_CALL_MOST = 1000

/** These ops have a value for each group, but none for all groups together. */
const WITHOUT_TOTAL = ['running_total', 'active']

/**
 * Takes a lone name as well as a list: "City" gives ["City"], and a missing groupBy gives an empty
 * list.
 */
const groupNamesOf = ({ groupBy }: TotalsQuestion): readonly string[] => [groupBy ?? []].flat()

/** The columns that a measure works on. */
const keysOf = ({ key, of, per, start, target }: Measure): string[] =>
  [key, start, target?.field, ...(of ? keysOf(of) : []), ...(per ? keysOf(per) : [])].filter((name): name is string =>
    Boolean(name),
  )

/**
 * The question with the keys of its columns, which may be written by their labels. Its measures keep the names that they
 * have as written.
 */
function withKeys(question: TotalsQuestion, { columns }: ColumnFrame): RecordsResult<TotalsQuestion> {
  const { bucket, measures } = question
  const groupBy = groupNamesOf(question)
  // All names are looked up before any is replaced, so the fallback in keyOf does not let an
  // unknown name through. Columns in where are not looked up here; they stay as written until the
  // filter or the past match is built from the frame.
  const names = [...groupBy, ...(bucket ? [bucket.key] : []), ...measures.flatMap(keysOf)]
  const unknown = names.find((name) => !findColumn(columns, name))
  if (unknown !== undefined) return noSuchColumn(unknown)
  const keyOf = (name: string) => findColumn(columns, name)?.key ?? name
  // Calls itself for of and per, so the parts of a ratio get their keys too.
  const measureOf = <Given extends Measure>(measure: Given): Given => ({
    ...measure,
    ...(measure.key && { key: keyOf(measure.key) }),
    ...(measure.start && { start: keyOf(measure.start) }),
    ...(measure.of && { of: measureOf(measure.of) }),
    ...(measure.per && { per: measureOf(measure.per) }),
    ...(measure.target?.field && { target: { ...measure.target, field: keyOf(measure.target.field) } }),
  })
  return success({
    ...question,
    groupBy: groupBy.map(keyOf),
    measures: measures.map((measure) => {
      // The name is taken before the keys go in. A sum of "Fee" is called sum_Fee, but with the
      // key "fee" it would become sum_fee, so the written name is fixed in as. Ranking later looks
      // for the measure by that written name.
      const [keyed, name] = [measureOf(measure), metricNameOf(measure)]
      return metricNameOf(keyed) === name ? keyed : { ...keyed, as: name }
    }),
    ...(bucket && { bucket: { ...bucket, key: keyOf(bucket.key) } }),
  })
}

/** The most groups that the store gives, where its refusal says so. */
function storeLimitIn({ code, message, hint = '', detail }: RecordsError): number | undefined {
  // Under any other code a number in the message says nothing about groups, so the caller passes
  // the error on.
  if (code !== 'store_limit' && code !== 'invalid_argument') return undefined
  // A number in the detail goes before one read from the wording.
  const told = (detail as { limit?: unknown } | undefined)?.limit
  if (typeof told === 'number') return told
  // From "at most 2,000 groups" this takes "2,000", and the comma is dropped below.
  const words = /\b(?:at most|up to|limit (?:is|of)|maximum (?:is|of)|between 1 and|1 to)\s+([\d,]+)/i.exec(
    `${message} ${hint}`,
  )
  const number = Number(words?.[1]?.replaceAll(',', ''))
  // Without a match the number is NaN, which fails this comparison and so gives undefined.
  return number >= 1 ? number : undefined
}

/**
 * The groups are kept with the number asked for, because a count alone cannot tell a full reply
 * from a complete one.
 */
interface Probe {
  readonly groups: readonly AggregateRow[]
  /** How many the last call asked for. */
  readonly asked: number
}

/** Asks for one group more than wanted, which tells whether there are more. */
async function probeGroups(records: TotalsClient, input: AggregateInput, limit: number): Promise<RecordsResult<Probe>> {
  const wanted = limit + 1
  const ask = async (asked: number) =>
    mapData(await records.recordAggregate({ ...input, limit: asked }), (groups): Probe => ({ groups, asked }))

  const first = Math.min(wanted, FIRST_CALL_MOST)
  const probe = await ask(first)
  if (!probe.ok) {
    const most = storeLimitIn(probe.error)
    // Asks again only if the store's limit is lower than what was just refused. This happens once,
    // and a second refusal is returned.
    return most !== undefined && most < first ? ask(most) : probe
  }
  // Either the first call already asked for all that is wanted, or it came back short, which means
  // that there are no more groups.
  if (first === wanted || probe.data.groups.length < first) return probe
  // For a limit of 2500, the first call asks for 1000. If all 1000 come back, this one asks for
  // 2501.
  const whole = await ask(wanted)
  if (whole.ok) return whole
  const most = storeLimitIn(whole.error)
  if (most === undefined) return whole
  // If 2501 is refused with a limit of 2000, 2000 are asked for. If the limit is no higher than
  // the first call, the groups already in hand are the answer.
  return most > first ? ask(most) : probe
}

const totalsOf = (row: AggregateRow | undefined): Pick<TotalsAnswer, 'totals'> =>
  row ? { totals: { measures: row.measures, row_count: row.row_count } } : {}

/** The answer with its groups under the names that the applet wrote. */
function asWritten(answer: TotalsAnswer, written: TotalsQuestion, sent: TotalsQuestion): TotalsAnswer {
  const namesOf = (question: TotalsQuestion) => [
    ...groupNamesOf(question),
    ...(question.bucket ? [storedKeyOf(question.bucket)] : []),
  ]
  // Names are paired by position: city and due_month with City and Due on_month. This holds
  // because withKeys keeps the order of the groups, and the bucket comes last on both sides.
  const names = new Map(namesOf(sent).map((key, index) => [key, namesOf(written)[index] ?? key]))
  const renamed = (groups: AggregateRow['groups']) =>
    Object.fromEntries(Object.entries(groups).map(([key, value]) => [names.get(key) ?? key, value]))
  const groups = answer.groups.map((row) => ({
    ...row,
    groups: renamed(row.groups),
    ...(row.prior_groups && { prior_groups: renamed(row.prior_groups) }),
  }))
  return { ...answer, groups }
}

/** Totals over an organization's own table. */
export async function askOwnTableTotals(
  records: TotalsClient,
  tableId: string,
  frame: ColumnFrame,
  question: TotalsQuestion,
): Promise<RecordsResult<TotalsAnswer>> {
  // Has to come first, since withKeys walks through the measures and their parts.
  const checked = checkMeasures(question)
  if (!checked.ok) return checked
  const known = withKeys(question, frame)
  if (!known.ok) return known
  const answer = await askByKeys(records, tableId, frame, known.data)
  return mapData(answer, (totals) => asWritten(totals, question, known.data))
}

async function askByKeys(
  records: TotalsClient,
  tableId: string,
  frame: ColumnFrame,
  question: TotalsQuestion,
): Promise<RecordsResult<TotalsAnswer>> {
  const limit = limitOf(question)
  if (!limit.ok) return limit
  if (question.asOf !== undefined) return askPastTotals(records, tableId, frame, question, limit.data)
  const measures = rankByMeasure(question.measures, question.order)
  if (!measures.ok) return measures
  const filter = whereListFilter(question.where, frame)
  if (!filter.ok) return filter

  const { groupBy = [], bucket, compare, totals } = question
  const base = {
    table_id: tableId,
    measures: measures.data,
    ...(filter.data && { filter: filter.data }),
    ...(compare && { compare }),
  }
  const probe = await probeGroups(records, { ...base, groupBy, ...(bucket && { bucket }) }, limit.data)
  if (!probe.ok) return probe
  const { groups, asked: last } = probe.data
  // With a limit of 200, 201 groups mean more and 150 mean that is all. If the store gave at most
  // 100, the extra group could not be asked for, so a full 100 counts as truncated, while 60 is
  // still the whole.
  const truncated = last <= limit.data ? groups.length >= last : groups.length > limit.data
  const answer = {
    groups: groups.slice(0, limit.data),
    truncated,
    ...(!truncated && { groupsTotal: groups.length }),
  }

  // If this leaves no measures, there is nothing to total and no further call is made.
  const summed = measures.data.filter(({ op }) => !WITHOUT_TOTAL.includes(op))
  if (!totals || summed.length === 0) return success(answer)
  // Without groups the one row already covers the whole table, so it serves as the totals.
  if (!isGrouped(question)) return success({ ...answer, ...totalsOf(groups[0]) })
  // Keeps the filter and the comparison of the first call, so the totals cover the same rows.
  const all = await records.recordAggregate({ ...base, measures: summed, groupBy: [], limit: 1 })
  return mapData(all, ([row]) => ({ ...answer, ...totalsOf(row) }))
}

const PAST_RULE =
  "A question about the past (asOf) takes one measure of the store's twelve and at most one group, with no period and no comparison."

/** Equal values by column key, as a question about the past takes them. */
function pastMatchOf({ where }: TotalsQuestion, { columns }: ColumnFrame) {
  const clauses = whereClausesOf(where)
  if (!clauses.ok) return clauses
  const match = new Map<string, unknown>()
  for (const { column: written, op, value } of clauses.data) {
    if (op !== 'eq') {
      return wrongRequest('A question about the past (asOf) can only narrow by equal values (op "eq").')
    }
    const column = findColumn(columns, written)
    if (!column) return noSuchColumn(written)
    // Compared by key, so conditions on "Fee" and "fee" count as two on the same column.
    if (match.has(column.key)) {
      return wrongRequest(
        `A question about the past (asOf) takes one condition for each column, and "${written}" has two.`,
      )
    }
    match.set(column.key, value ?? null)
  }
  return success(Object.fromEntries(match))
}

/** Totals of the table as it stood. The question names its columns by their keys. */
export async function askPastTotals(
  records: TotalsClient,
  tableId: string,
  frame: ColumnFrame,
  question: TotalsQuestion,
  limit: number,
): Promise<RecordsResult<TotalsAnswer>> {
  const { measures, groupBy = [], bucket, compare, asOf = '', totals } = question
  const [measure] = measures
  // The store's call for the past has room for one op, one column and one group, so anything
  // beyond that is refused before it is sent.
  if (!measure || measures.length > 1 || isDerivedMeasure(measure) || groupBy.length > 1 || bucket || compare) {
    return wrongRequest(PAST_RULE)
  }
  const match = pastMatchOf(question, frame)
  if (!match.ok) return match

  // The measure and the match were checked above, but TypeScript does not carry that into a
  // function declaration. The fallbacks inside are there for the types and do not come into use.
  async function ask(group: string | undefined): Promise<RecordsResult<AggregateRow[]>> {
    const read = await records.recordAggregateAsOf({
      table_id: tableId,
      recorded_at: asOf,
      measure: measure?.op,
      field_key: measure?.key ?? null,
      group_by: group ?? null,
      match: match.ok ? match.data : {},
    })
    // Brings the reply into the shape of other totals: the bucket's value goes under the group's
    // key, and the result under the measure's name.
    return mapData(read, (rows) =>
      rows.map(({ bucket: value, result, row_count }) => ({
        groups: group === undefined ? {} : { [group]: value },
        measures: { [metricNameOf(measure ?? { op: 'count' })]: result },
        row_count,
      })),
    )
  }
  // No limit is sent, so the cut is made here and groupsTotal counts all the rows that came back.
  const read = await ask(groupBy[0])
  if (!read.ok) return read
  const answer = {
    groups: read.data.slice(0, limit),
    truncated: read.data.length > limit,
    groupsTotal: read.data.length,
  }
  if (!totals) return success(answer)
  // Grouped rows need a second call without the group; an ungrouped read already holds the total.
  return mapData(groupBy.length > 0 ? await ask(undefined) : read, ([row]) => ({ ...answer, ...totalsOf(row) }))
}
