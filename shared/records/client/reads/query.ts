import { mapData, success } from '@quendal/data/results'
import { NOT_THERE } from '@quendal/data/results/codes'
import { distinctIds, textOr } from '@quendal/data/stored-values'
import type { RecordRow, RecordsResult } from '@quendal/data/types'
import { fieldOf } from '@quendal/kit/unknown-value'
import { splitDocument } from '../../documents'
import type { ClientCore } from '../core'
import type { OfTable, Window } from '../inputs'
import { list } from './lists'

interface AsOf {
  /** `world` asks what was true on a calendar day, `recorded` what stood in the store at that time. */
  readonly clock: 'world' | 'recorded'
  readonly at: string
}

export interface QueryPlan extends OfTable, Window {
  /** Records that the wanted rows are linked to: through the relation named `role`, or through any. */
  readonly relations?: readonly { readonly record_id: string; readonly role?: string }[]
  readonly promoted?: readonly { readonly field_key: string; readonly equals: unknown }[]
  readonly asOf?: AsOf
}

type QueryResult = RecordsResult<{ readonly rows: readonly RecordRow[]; readonly total: number | null }>

const clockArgumentOf = ({ clock, at }: AsOf) =>
  clock === 'world' ? { p_world_on: at.slice(0, 10) } : { p_recorded_at: at }

const viewedRow = (id: string, stored: unknown): RecordRow => ({ id, ...splitDocument(stored), level: 'viewer' })

/** The ids that all calls of the plan have in common, in the order of the first. Nothing for a plan without calls. */
async function candidatesOf(core: ClientCore, plan: QueryPlan): Promise<RecordsResult<string[] | undefined>> {
  const calls = [
    ...(plan.relations ?? []).map(({ record_id, role }) => ({
      door: 'relation_targets',
      args: { p_record_id: record_id, p_via_key: role || null },
      where: 'query.relations',
    })),
    ...(plan.promoted ?? []).map(({ field_key, equals }) => ({
      door: 'promoted_read',
      args: { p_table_id: plan.table_id, p_field_key: field_key, p_value: equals },
      where: 'query.promoted',
    })),
  ]
  let candidates: string[] | undefined
  for (const { door, args, where } of calls) {
    const result = await core.ask(door, args, where)
    if (!result.ok) return result
    const items = result.data ?? []
    if (!Array.isArray(items)) return core.unreadable(where)
    const ids = new Set(distinctIds(items.map((item) => textOr(item, fieldOf(item, door)))))
    candidates = (candidates ?? [...ids]).filter((id) => ids.has(id))
  }
  return success(candidates)
}

/** Null for a record that is gone, or was not there at that time. */
async function stateOf(core: ClientCore, id: string, asOf: AsOf | undefined): Promise<RecordsResult<unknown>> {
  if (asOf) return core.ask('query_record_as_of', { p_record_id: id, ...clockArgumentOf(asOf) }, 'query.asOf')
  // Otherwise each row would fetch the bundle of its own record page.
  const read = await core.ask('read_record', { p_record_id: id }, 'query', { direct: true })
  return !read.ok && read.error.sqlstate === NOT_THERE ? success(null) : read
}

async function readCandidates(core: ClientCore, candidates: readonly string[], plan: QueryPlan): Promise<QueryResult> {
  const { limit = 50, offset = 0, asOf } = plan
  const window = candidates.slice(offset, offset + limit)
  const states = await Promise.all(window.map(async (id) => [id, await stateOf(core, id, asOf)] as const))
  const rows: RecordRow[] = []
  for (const [id, state] of states) {
    if (!state.ok) return state
    if (state.data) rows.push(viewedRow(id, state.data))
  }
  return success({ rows, total: candidates.length - (window.length - rows.length) })
}

export async function query(core: ClientCore, plan: QueryPlan): Promise<QueryResult> {
  const { table_id, asOf, limit = 50, offset = 0 } = plan
  const candidates = await candidatesOf(core, plan)
  if (!candidates.ok) return candidates
  if (candidates.data) return readCandidates(core, candidates.data, plan)
  if (!asOf) return list(core, { table_id, limit, offset })

  const args = { p_table_id: table_id, ...clockArgumentOf(asOf), p_limit: limit, p_offset: offset }
  return mapData(await core.askRows('query_table_as_of', args, 'query.asOf'), (rows) => ({
    rows: rows.filter(({ state }) => state).map(({ record_id, state }) => viewedRow(textOr(record_id, ''), state)),
    total: null,
  }))
}
