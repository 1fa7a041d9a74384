/*
 * Asks the store for counts and measures by group, as a table stands now or stood at a recorded
 * time, and for the rows behind a drilled group. When the client reads several organizations, the
 * two aggregate reads first find the table's owner and then ask through the core bound to it.
 * Drills skip that search: they send the client's own organization to another schema. Failures
 * come back as results and are passed on unchanged.
 */
import { mapData } from '@quendal/data/results'
import { recordOf, type Stored } from '@quendal/data/stored-values'
import type { AggregateRow, Measure, RecordFilter, RecordsResult, TimeBucket } from '@quendal/data/types'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { type Comparison, type StoredAggregateRow, spreadWithheldMeasures } from '../aggregates'
import { hasRelativeWindows, stampWindowZones } from '../date-windows'
import type { ClientCore } from './core'
import { type InOrganization, isMultiOrganization } from './fan-out'
import type { Filtered, OfTable, SortSpec, Window } from './inputs'
import { ownerOrganization } from './organizations'

export interface AggregateInput extends OfTable, InOrganization, Filtered {
  readonly groupBy?: readonly string[]
  readonly measures?: readonly Measure[]
  readonly bucket?: TimeBucket | null
  /** The most groups to return. */
  readonly limit?: number
  readonly compare?: Comparison | null
  readonly search?: string | null
  readonly time_zone?: string | null
  /** A record with several values counts in the group of each value, not in one group for the whole list. */
  readonly splitMulti?: boolean
}

/**
 * Needs a core already bound to the table's owner, because both the calendar zone and the
 * organization id sent with the call come from that core.
 */
async function aggregateHere(core: ClientCore, input: AggregateInput): Promise<RecordsResult<AggregateRow[]>> {
  const { filter, compare, search, time_zone, splitMulti } = input
  // The calendar is read only for a filter with relative windows, so other queries need no zone.
  const zone = hasRelativeWindows(filter) ? await core.businessZones.zoneOf(core.organizationId) : undefined
  // A limit of 0 is sent as 0; only a missing one becomes 200. The optional arguments are left out
  // when unset, so a search of three blanks sends no `p_search`, and a false `splitMulti` is the
  // same as none.
  const args = {
    p_table_id: input.table_id,
    p_group_by: input.groupBy ?? [],
    p_measures: input.measures ?? [],
    p_bucket: input.bucket ?? null,
    p_filter: stampWindowZones(filter, zone) ?? {},
    p_limit: input.limit ?? 200,
    ...(compare && { p_compare: compare }),
    ...(search?.trim() && { p_search: search }),
    ...(time_zone && { p_time_zone: time_zone }),
    ...(splitMulti && { p_split_multi: true }),
  }
  const storedRowOf = (row: Stored): StoredAggregateRow => ({
    ...row,
    groups: recordOf(row.groups),
    measures: recordOf(row.measures),
  })
  // All rows are converted before the notes are spread, since one group's notes may have to serve
  // the others.
  return mapData(await core.askRows('record_aggregate', args, 'recordAggregate'), (rows) =>
    spreadWithheldMeasures(rows.map(storedRowOf)),
  )
}

/** Rows of another organization's table carry its id. */
export async function recordAggregate(
  core: ClientCore,
  input: AggregateInput,
): Promise<RecordsResult<(AggregateRow & { readonly organization_id?: string })[]>> {
  const { table_id, organization_id: named } = input
  if (!isMultiOrganization(core, named)) return aggregateHere(core, input)
  const found = await ownerOrganization(core, { table_id, organization_id: named })
  // A failed search does not end the call: the organization the caller named is asked next, and
  // without one the client's own.
  const owner = (found.ok && found.data) || named || core.organizationId
  const rows = await aggregateHere(core.of(owner), input)
  return owner === core.organizationId
    ? rows
    : mapData(rows, (all) => all.map((row) => ({ ...row, organization_id: owner })))
}

interface PastAggregateInput extends OfTable {
  readonly recorded_at: string
  /** The op of the measure, such as "sum". */
  readonly measure?: string
  readonly field_key?: string | null
  readonly group_by?: string | null
  readonly match?: Stored
}

/** One measure as the table stood at a recorded time. */
export async function recordAggregateAsOf(
  core: ClientCore,
  input: PastAggregateInput,
): Promise<RecordsResult<{ bucket: unknown; result: unknown; row_count: number }[]>> {
  const { table_id } = input
  // Unlike `recordAggregate`, a failed search is returned here instead of falling back. A client
  // with one organization skips the search and asks its own.
  const owner = isMultiOrganization(core, null) ? await ownerOrganization(core, { table_id }) : undefined
  if (owner && !owner.ok) return owner
  const args = {
    p_table_id: table_id,
    p_recorded_at: input.recorded_at,
    p_measure: input.measure ?? 'count',
    p_field_key: input.field_key ?? null,
    p_group_by: input.group_by ?? null,
    p_match: input.match ?? {},
  }
  return core.of(owner?.data ?? core.organizationId).ask('record_aggregate_as_of', args, 'recordAggregateAsOf')
}

/** Drills ask about the platform's built-in tables, so their doors are the platform's. */
const DRILL_SCHEMA = 'platform'

interface OfDrillSource {
  readonly source: { readonly kind: 'entity'; readonly token: string }
}

function drill(core: ClientCore, door: string, { source }: OfDrillSource, where: string, question?: object) {
  const args = { p_organization_id: core.organizationId, p_source: source, ...(question && { p_question: question }) }
  // Reports get the names of what was asked, but never its values, which may be private.
  const asked = `${source.token} with ${Object.keys(question ?? {}).join(', ') || 'no question'}`
  // `callIn` goes straight to the data source, past the door caller with its readiness check and
  // held pages. `asked` reaches a report only after a time-out.
  return core.callIn(DRILL_SCHEMA, door, args, where, asked)
}

export const drillAsk = (core: ClientCore, input: OfDrillSource & { readonly question: object }) =>
  drill(core, 'drill_ask', input, 'drillAsk', input.question)

/**
 * An answer that is not a record becomes a refusal here, while `drillAsk` hands on whatever came.
 */
export const drillDescribe = async (core: ClientCore, input: OfDrillSource) =>
  core.recordOf(await drill(core, 'drill_describe', input, 'drillDescribe'), 'drillDescribe')

interface DrillRowsInput extends OfDrillSource, Window {
  readonly where?: RecordFilter
  readonly window?: Stored
  readonly sort?: readonly SortSpec[]
  readonly lane?: string
  readonly columns?: readonly string[]
  readonly search?: string | null
}

/** The rows behind a drilled group. */
export function drillRows(core: ClientCore, input: DrillRowsInput) {
  const { where, window, sort, lane, columns, limit, offset } = input
  const search = input.search?.trim()
  // Only a search with text left after trimming is sent, and `scope` goes with it.
  const question = { where, window, sort, lane, columns, limit, offset, ...(search && { search, scope: 'all' }) }
  // Unset parts are dropped first, as the report would otherwise name them as asked.
  return drill(core, 'drill_rows', input, 'drillRows', withoutUndefined(question))
}
