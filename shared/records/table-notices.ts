// The live news of one table of the record store.
import type { OpLedger } from '@quendal/data/entity/op-ledger'
import type { ChannelSubscription } from '@quendal/data/live/port'
import { declareRealtimeChannel } from '@quendal/data/live/registry'
import { oneOf, recordOf, textOr, textsOf } from '@quendal/data/stored-values'
import { announceRecordChanged, announceTableChanged, resetRecords } from './signals'

export const recordsTableChannel = declareRealtimeChannel({
  namespace: 'records-store-table',
  foreignTopic: 'custom:table',
  parts: ['tableId'],
  description:
    "One table of the record store: which record ids moved and whether the table's shape moved, never any value. The database's realtime policy decides who may listen.",
})

export interface TableNotice {
  /** `field`: the table's shape alone. `table`: its shape and its records. */
  readonly kind: 'record' | 'field' | 'table'
  /** `deleted` for records that left. */
  readonly op: string | null
  /** Null when any record may have changed. */
  readonly record_ids: readonly string[] | null
}

/**
 * The subscription of one table, for the `open` of live channels. With a ledger, the notices of the page's own record
 * writes are left out: whoever made them knows already.
 */
export function openTableNotices(
  tableId: string,
  notice: (notice: TableNotice) => void,
  backfill: () => void,
  ledger?: Pick<OpLedger, 'isOwn'>,
): ChannelSubscription {
  // Called before the reader is told: it then reads again, and must not find what was cached.
  function clearCaches() {
    announceTableChanged(tableId)
    resetRecords()
  }
  return {
    topic: recordsTableChannel.topic({ tableId }),
    event: 'records.changed',
    notice(payload) {
      const { kind: sentKind, op, op_id, record_ids: sentIds } = recordOf(payload)
      const kind = oneOf(['field', 'table'] as const, sentKind) ?? 'record'
      // For the page's own writes too: one whose response was lost has cleared nothing.
      clearCaches()
      if (kind === 'record' && ledger?.isOwn(textOr(op_id, null))) return
      const record_ids = Array.isArray(sentIds) ? textsOf(sentIds) : null
      for (const id of record_ids ?? []) announceRecordChanged(id)
      notice({ kind, op: textOr(op, null), record_ids })
    },
    backfill() {
      clearCaches()
      backfill()
    },
  }
}
