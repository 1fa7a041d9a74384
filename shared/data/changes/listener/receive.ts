import { listen, tellEach } from '@quendal/kit/listeners'
import { nap } from '@quendal/kit/nap'
import { rememberKey } from '../../remember'
import { type ChangeReceipt, UNNAMED_NOTICE_WRITE } from '../receipts/receipt'
import {
  isEditing,
  listenerState,
  type ReceiptSource,
  type ReReadListener,
  type ReReadRegistration,
  registeredFor,
  reReadsFor,
} from '../registrations'
import { settleEffect, stageEffect } from './effects'
import { FALLBACK_SETTLE_MS, runFallback } from './fallback'
import { withGenericEffect } from './generic-effect'
import { hold } from './held'
import { markChanges, noteOwnWrite } from './marks'
import { tryReread } from './reread'

export interface ReceiveOptions {
  /** Who has made the change. An agent run of this page, unless given. */
  readonly source?: ReceiptSource
  /** The run was started on this page. */
  readonly startedHere?: boolean
}

/** How many views were read again, wait for an edit to end, or could not be read. */
export interface ReceiveOutcome {
  readonly reread: number
  readonly held: number
  readonly failed: number
  readonly duplicate: boolean
  /** The person was told to refresh. */
  readonly fallback?: true
}

const NOTHING = { reread: 0, held: 0, failed: 0, duplicate: false }

const inProgress = new Set<string>()

/** The listener is told when the views have been read again after a receipt. */
export const subscribeReReads = (listener: ReReadListener) => listen(listenerState().rereadListeners, listener)

function dedupeKeyOf({ write_id, record_type, record_id, operation, write_seq }: ChangeReceipt): string | undefined {
  if (!write_id || write_id.startsWith(UNNAMED_NOTICE_WRITE)) return undefined
  return [write_id, record_type, record_id, operation, write_seq ?? 1].join('|')
}

/** Brings one write to the views that show its record. It never fails because one of them does. */
export async function receiveReceipt(receipt: ChangeReceipt, options: ReceiveOptions = {}): Promise<ReceiveOutcome> {
  const { source = 'own-run', startedHere = false } = options
  const { seen } = listenerState()
  const key = dedupeKeyOf(receipt)
  if (key === undefined) return handle(receipt, source, startedHere)
  if (seen.has(key) || inProgress.has(key)) return { ...NOTHING, duplicate: true }
  inProgress.add(key)
  try {
    const outcome = await handle(receipt, source, startedHere)
    // When every re-read failed, the same receipt may try again.
    if (outcome.reread > 0 || outcome.failed === 0) rememberKey(seen, key)
    return outcome
  } finally {
    inProgress.delete(key)
  }
}

async function handle(receipt: ChangeReceipt, source: ReceiptSource, startedHere: boolean): Promise<ReceiveOutcome> {
  if (source !== 'elsewhere') noteOwnWrite(receipt.record_id)

  const editing = reReadsFor(receipt).filter((view) => isEditing(view, receipt))
  hold(editing.map((registration) => ({ receipt, registration })))

  if (!registeredFor(receipt.record_type) && source !== 'page-write' && listenerState().fallback) {
    await nap(FALLBACK_SETTLE_MS)
    if (!registeredFor(receipt.record_type)) return fallBack(receipt, source, startedHere)
  }
  const views = reReadsFor(receipt).filter((view) => !isEditing(view, receipt))
  const reread = views.length > 0 ? await showChange(views, receipt, source) : 0
  return { reread, held: editing.length, failed: views.length - reread, duplicate: false }
}

async function fallBack(receipt: ChangeReceipt, source: ReceiptSource, startedHere: boolean): Promise<ReceiveOutcome> {
  if (!(await runFallback(receipt, source, startedHere))) return NOTHING
  if (source === 'own-run') withGenericEffect((effect) => effect.pointAtStaleRecord(receipt))
  return { ...NOTHING, fallback: true }
}

/** Returns how many of the views were read again. */
async function showChange(views: readonly ReReadRegistration[], receipt: ChangeReceipt, source: ReceiptSource) {
  const effect = await stageEffect(receipt, source)
  const outcomes = await Promise.all(views.map((view) => tryReread(receipt, () => view.reread(receipt))))
  const rereadCount = outcomes.filter(Boolean).length
  if (rereadCount === 0) {
    settleEffect(receipt, effect, 'cancel')
    return 0
  }
  const complaint = '[change-listener] a listener for re-reads threw; the page is up to date'
  tellEach(listenerState().rereadListeners, complaint, (listener) => listener(receipt, source))
  settleEffect(receipt, effect, 'landed')
  if (source === 'elsewhere') markChanges([receipt])
  return rereadCount
}
