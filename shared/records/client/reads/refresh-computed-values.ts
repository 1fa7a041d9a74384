import { numberOr } from '@quendal/data/stored-values'
import { pageWindow } from '@quendal/kit/page-window'
import { ageOf } from '@quendal/kit/time-since'
import type { ClientCore } from '../core'

const DOOR = 'computed_refresh'
const REFRESH_GAP_MS = 60_000
const REFRESH_DELAY_MS = 1500
const MOST_PASSES = 5
const ROWS_PER_PASS = 200

async function refresh({ config, schema }: ClientCore, tableId: string): Promise<void> {
  const args = { p_table_id: tableId, p_max_rows: ROWS_PER_PASS }
  for (let pass = 0; pass < MOST_PASSES; pass++) {
    const { data, error } = await config.dataSource.rpc(DOOR, args, {
      schema,
      allowRefusal: true,
      allowAbsentDoor: true,
    })
    if (error) console.info(`[@quendal/records] kept values of table ${tableId} were not refreshed: ${error.message}`)
    if (error || numberOr(data, 0) <= 0) return
  }
}

/** Asks the store to work out the computed values of a table anew, because somebody is looking at it. */
export function scheduleComputedValuesRefresh(core: ClientCore, tableId: string): void {
  const lastAt = core.refreshedAt.get(tableId) ?? Number.NEGATIVE_INFINITY
  if (!pageWindow() || !core.doorReady(DOOR) || ageOf(lastAt) < REFRESH_GAP_MS) return
  core.refreshedAt.set(tableId, Date.now())
  // Nobody waits for it, and the next look at the table tries again.
  setTimeout(() => refresh(core, tableId).catch(() => {}), REFRESH_DELAY_MS)
}
