// Tells the lists of a table what others have changed in it. A burst of notices costs each list one more read.

import type { ChangeReceipt } from '@quendal/data/changes/receipts/receipt'
import { type OpLedger, sharedOpLedger } from '@quendal/data/entity/op-ledger'
import { lazyModule } from '@quendal/data/lazy'
import { pageChannels } from '@quendal/data/live/channels'
import type { ChannelHandle, LiveChannels } from '@quendal/data/live/port'
import { getOrMake } from '@quendal/data/remember'
import { tellEach } from '@quendal/kit/listeners'
import { pageWindow } from '@quendal/kit/page-window'
import { ageOf } from '@quendal/kit/time-since'
import type { RecordsRealtime } from '@quendal/records/client/config'
import { openTableNotices, type TableNotice } from '@quendal/records/table-notices'

const BATCH_MS = 150
export const QUIET_REREAD_MS = 30_000

export interface RecordChangeFeedOptions {
  /** Where channels are opened: `manager`, else the host's `managers`, else the page's own. */
  readonly manager?: LiveChannels
  readonly managers?: LiveChannels
  /** Knows the page's own writes, whose notices are left out. */
  readonly ledger?: Pick<OpLedger, 'isOwn'>
  /** A table that has been silent for so long is read again, in case a notice was lost. Null or 0 for never. */
  readonly quietRereadMs?: number | null
}

type Table = Parameters<RecordsRealtime['subscribeRecords']>[0]
type Sink = Parameters<RecordsRealtime['subscribeRecords']>[1]

const changeListener = lazyModule(() => import('@quendal/data/changes/listener'))

/** Marks the rows as changed by somebody else, for whoever shows them. */
async function markChangedElsewhere(
  tableId: string,
  organizationId: string,
  recordIds: readonly string[],
  at: string,
): Promise<void> {
  const { markChanges } = await changeListener.load()
  markChanges(
    recordIds.map(
      (record_id): ChangeReceipt => ({
        record_type: 'record',
        record_id,
        label: '',
        scope: { kind: 'organization', id: organizationId },
        operation: 'updated',
        write_id: `records-notice:${tableId}:${record_id}:${at}`,
        content: 'record',
        truncated: false,
      }),
    ),
  )
}

/** One subscriber of a table. */
class Follower {
  #changed: Set<string> | null = new Set()
  #toMark = new Set<string>()
  #batch: ReturnType<typeof setTimeout> | undefined
  #quiet: ReturnType<typeof setInterval> | undefined
  #heardAt = Date.now()

  constructor(
    private readonly table: Table,
    private readonly sink: Sink,
    quietRereadMs: number,
  ) {
    if (quietRereadMs <= 0) return
    this.#quiet = setInterval(() => {
      if (pageWindow()?.document.visibilityState === 'hidden' || ageOf(this.#heardAt) < quietRereadMs) return
      this.readAll()
    }, quietRereadMs)
  }

  readonly notice = ({ kind, op, record_ids }: TableNotice): void => {
    this.#heardAt = Date.now()
    if (kind !== 'record') this.sink.shape()
    if (kind === 'field') return
    if (record_ids === null) this.#changed = null
    for (const id of record_ids ?? []) {
      this.#changed?.add(id)
      if (kind === 'record' && op !== 'deleted') this.#toMark.add(id)
    }
    // Later notices don't push it back, so a busy table is still read.
    this.#batch ??= setTimeout(this.#flush, BATCH_MS)
  }

  readonly backfill = (): void => {
    this.sink.missed?.()
    this.readAll()
  }

  readonly readAll = (): void => {
    this.#heardAt = Date.now()
    this.#changed = null
    this.#flush()
  }

  readonly #flush = (): void => {
    clearTimeout(this.#batch)
    this.#batch = undefined
    const [changed, toMark] = [this.#changed, [...this.#toMark]]
    this.#changed = new Set()
    this.#toMark = new Set()
    if (changed === null || changed.size > 0) this.sink.records(changed && [...changed])
    if (toMark.length === 0) return
    const { table_id, organization_id } = this.table
    markChangedElsewhere(table_id, organization_id, toMark, new Date().toISOString()).catch((failure) =>
      console.error('records: the rows somebody else changed could not be marked', failure),
    )
  }

  stop(): void {
    clearTimeout(this.#batch)
    clearInterval(this.#quiet)
  }
}

/** However many follow a table, it is one channel. */
export function createRecordChangeFeed(options: RecordChangeFeedOptions = {}): RecordsRealtime {
  const {
    managers = pageChannels,
    manager = managers,
    ledger = sharedOpLedger,
    quietRereadMs = QUIET_REREAD_MS,
  } = options
  const tables = new Map<string, { readonly followers: Set<Follower>; readonly handle: ChannelHandle }>()

  function openTable(tableId: string) {
    const followers = new Set<Follower>()
    const tell = (what: (follower: Follower) => void) =>
      tellEach(followers, 'records: a list could not take what others have changed', what)
    const handle = manager.open(
      openTableNotices(
        tableId,
        (notice) => tell((follower) => follower.notice(notice)),
        () => tell((follower) => follower.backfill()),
        ledger,
      ),
    )
    return { followers, handle }
  }

  return {
    subscribeRecords(table, sink) {
      const { table_id } = table
      const { followers, handle } = getOrMake(tables, table_id, () => openTable(table_id))
      const follower = new Follower(table, sink, quietRereadMs ?? 0)
      followers.add(follower)
      return () => {
        follower.stop()
        if (!followers.delete(follower) || followers.size > 0) return
        tables.delete(table_id)
        handle.close()
      }
    },
  }
}
