// Further work on a whole table that the store does in passes.
import { failure, mapData, success } from '@quendal/data/results'
import { numberOr, recordOf, type Stored, textsOf } from '@quendal/data/stored-values'
import type { RecordsResult } from '@quendal/data/types'
import type { ClientCore } from '../core'
import type { OfTable } from '../inputs'

const FIRST_CHUNK = 20
const SMALLEST_CHUNK = 1
const MOST_RESTORE_PASSES = 5000

/** One pass of at most `chunk` rows. The last has `done`. */
export async function tableRestore(core: ClientCore, { table_id, chunk = FIRST_CHUNK }: OfTable & { chunk?: number }) {
  const pass = await core.ask('table_restore', { p_table_id: table_id, p_chunk: chunk }, 'tableRestore')
  return core.recordOf(pass, 'tableRestore')
}

/** Brings an archived table back with its records. After a time-out it asks for half as many at once. */
export async function tableRestoreWhole(
  core: ClientCore,
  { table_id, onPass }: OfTable & { readonly onPass?: (pass: Stored) => void },
): Promise<RecordsResult<Stored>> {
  let chunk = FIRST_CHUNK
  for (let passes = 0; passes < MOST_RESTORE_PASSES; passes++) {
    const pass = await tableRestore(core, { table_id, chunk })
    if (pass.ok) {
      onPass?.(pass.data)
      if (pass.data.done === true) return pass
    } else if (pass.error.code === 'timed_out' && chunk > SMALLEST_CHUNK) chunk = Math.floor(chunk / 2)
    else return pass
  }
  return failure({
    code: 'internal',
    message: `The table is not all back after ${MOST_RESTORE_PASSES} passes. Bring it back again to carry on — it picks up where this left off.`,
  })
}

type DefaultsApplied = Stored & Readonly<Record<'seen' | 'changed' | 'kept_by_hand', number>>

/** Returns the counts of all passes together. Without `done`, work was left when the passes ran out. */
export async function rowDefaultsApplyAll(
  core: ClientCore,
  { table_id, maxPasses = 200 }: OfTable & { readonly maxPasses?: number },
): Promise<RecordsResult<DefaultsApplied>> {
  const where = 'tableRowDefaultsApply'
  let sum: DefaultsApplied = { seen: 0, changed: 0, kept_by_hand: 0 }
  let passes = 0
  do {
    const args = { p_table_id: table_id, p_after: sum.next_after ?? null }
    const pass = core.recordOf(await core.ask('table_row_defaults_apply', args, where), where)
    if (!pass.ok) return pass
    const added = (name: 'seen' | 'changed' | 'kept_by_hand') => sum[name] + numberOr(pass.data[name], 0)
    sum = { ...pass.data, seen: added('seen'), changed: added('changed'), kept_by_hand: added('kept_by_hand') }
  } while (++passes < maxPasses && !sum.done && sum.next_after)
  return success(sum)
}

/** Copies what belongs to copied tables beside their rows. */
export async function copyTableExtras(
  core: ClientCore,
  { organizationId, pairs }: { readonly organizationId: string; readonly pairs: readonly Stored[] },
) {
  const args = { p_organization_id: organizationId, p_pairs: pairs }
  return mapData(await core.call('copy_table_extras', args, 'copyTableExtras'), (data) => {
    const { automations, pages, extras_refused } = recordOf(data)
    return { automations: numberOr(automations, 0), pages: numberOr(pages, 0), extras_refused: textsOf(extras_refused) }
  })
}
