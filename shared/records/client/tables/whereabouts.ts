// Where a table lives, where it may move, and what depends on it.
import { success } from '@quendal/data/results'
import { oneOf, recordOf, recordsOf, textOr } from '@quendal/data/stored-values'
import type { RecordsResult } from '@quendal/data/types'
import { type TableMove, type TableMoveFacts, tableMoveFactsOf, tableMoveOf } from '../../tables/move'
import type { ClientCore } from '../core'
import type { InOrganization } from '../fan-out'
import type { OfTable } from '../inputs'

/**
 * Given as the hint where an answer has the wrong shape as a whole. A single bad item, or an
 * unreadable move, is reported without it.
 */
const DISAGREE = 'The door and this client disagree: generate the records package again against the store.'

/**
 * Keeps three outcomes apart: facts about the table, a successful null when the store has none,
 * and an error when the answer cannot be read.
 */
export async function tableHome(
  core: ClientCore,
  { table_id }: OfTable,
): Promise<RecordsResult<TableMoveFacts | null>> {
  const result = await core.call('table_home', { p_table_id: table_id }, 'tableHome')
  if (!result.ok) return result
  // An absent answer must be turned into null before parsing, because `undefined` is what marks an
  // unreadable one. For example, `{ table: { id: 't' } }` parses to `undefined` and ends in the
  // error below.
  const home = (result.data ?? null) === null ? null : tableMoveFactsOf(result.data)
  if (home !== undefined) return success(home)
  const message =
    'The record store answered where this table lives in a shape this client cannot read, so nothing is claimed about it.'
  return core.unreadable('tableHome', { message, hint: DISAGREE })
}

/**
 * An unreadable answer does not mean that the move failed: the door has already accepted the call.
 * The message therefore sends the reader to look where the table lives before repeating it.
 */
export async function tableMove(
  core: ClientCore,
  move: OfTable & { readonly to_organization_id: string; readonly expected_version?: number | null },
): Promise<RecordsResult<TableMove>> {
  const args = {
    p_table_id: move.table_id,
    p_to_organization_id: move.to_organization_id,
    p_expected_version: move.expected_version ?? null,
  }
  const result = await core.call('table_move', args, 'tableMove')
  if (!result.ok) return result
  const moved = tableMoveOf(result.data)
  if (moved) return success(moved)
  const message =
    'The record store answered the move in a shape this client cannot read. Look where the table lives before trying again.'
  return core.unreadable('tableMove', { message })
}

/**
 * Serves both as the run-time check and as the source of the `kind` type, so a kind added here is
 * accepted and typed at once.
 */
const USE_KINDS = ['relation', 'choices', 'view', 'rule', 'form'] as const

interface TableUse extends Readonly<Record<'id' | 'label' | 'on_table_id' | 'on_table_name' | 'how', string>> {
  readonly kind: (typeof USE_KINDS)[number]
}

/**
 * Reads the uses one by one and keeps those it understands, so one unknown kind does not hide the
 * others. An answer that is not a list fails as a whole.
 */
export async function tableUsedBy(
  core: ClientCore,
  { table_id, organization_id }: OfTable & InOrganization,
): Promise<RecordsResult<TableUse[]>> {
  const where = 'tableUsedBy'
  const args = { p_organization_id: organization_id ?? core.organizationId, p_table_id: table_id }
  const result = await core.call('table_used_by', args, where)
  if (!result.ok) return result
  // Checked before the entries are read, so that an answer such as `{}` is refused and not taken
  // to mean that nothing uses the table.
  if (!Array.isArray(result.data)) {
    const message = 'The record store answered where this table is used in a shape this client cannot read.'
    return core.unreadable(where, { message, hint: DISAGREE })
  }
  const uses: TableUse[] = []
  for (const use of recordsOf(result.data)) {
    const kind = oneOf(USE_KINDS, use.kind)
    const text = (name: string) => textOr(use[name], '')
    if (!kind) {
      const message = `custom.table_used_by answered a kind this client does not know: "${text('kind')}".`
      // Called only for its report. The error it returns is dropped, and the loop goes on with the
      // next use.
      core.unreadable(where, { message })
      continue
    }
    const on = { on_table_id: text('on_table_id'), on_table_name: text('on_table_name') }
    uses.push({ kind, id: text('id'), label: text('label'), ...on, how: text('how') })
  }
  return success(uses)
}

interface WriteLocation extends OfTable {
  readonly lives_in: 'record' | 'older'
  readonly why: string | null
}

/**
 * Gives `undefined` for an item that is not whole. A missing `why` counts as null, but a `why` of
 * another type, or a `lives_in` such as 'elsewhere', spoils the item.
 */
function writeLocationOf(item: unknown): WriteLocation | undefined {
  const { table_id, lives_in: said, why = null } = recordOf(item)
  const lives_in = oneOf(['record', 'older'] as const, said)
  const isWhole = typeof table_id === 'string' && lives_in && (why === null || typeof why === 'string')
  return isWhole ? { table_id, lives_in, why } : undefined
}

/**
 * All or nothing, unlike `tableUsedBy`: a caller decides by this where to write, so one unreadable
 * location fails the whole answer instead of being left out.
 */
export async function tablesLiveWhere(
  core: ClientCore,
  { table_ids }: { readonly table_ids: readonly string[] },
): Promise<RecordsResult<WriteLocation[]>> {
  const where = 'tablesLiveWhere'
  // No tables need no question, so the store is not called.
  if (table_ids.length === 0) return success([])
  const result = await core.call('tables_live_where', { p_table_ids: table_ids }, where)
  if (!result.ok) return result
  if (!Array.isArray(result.data)) {
    const message =
      'The record store answered where these tables are written in a shape this client cannot read, so no write location was assumed.'
    return core.unreadable(where, { message, hint: DISAGREE })
  }
  const locations = result.data.map(writeLocationOf)
  if (locations.every((location) => location !== undefined)) return success(locations)
  const message = 'The record store returned an invalid table write location, so no write location was assumed.'
  return core.unreadable(where, { message })
}
