import { type OpLedger, sharedOpLedger } from '../../entity/op-ledger'
import { pagePath } from '../page'
import { type ChangeNotice, receiptOfNotice, scopeIdOf } from './notice'
import { isRepeat } from './repeats'
import { rereadOwnWrite, rereadWholeType } from './rereads'
import { startChangeNotices } from './start'
import type { ListenerDoor } from './state'
import { HOLD_MS, isOwnChange } from './whose-change'

/** Above this many ids a notice reads the whole record type again. */
export const NOTICE_EACH_MAX = 10

export interface NoticeOptions {
  readonly door?: ListenerDoor
  readonly holdMs?: number
  /** Where the writer notes its op ids, when that is not the page's own ledger. */
  readonly ledger?: Pick<OpLedger, 'isOwn'>
}

export type NoticeOutcome = 'ignored' | 'duplicate' | 'own' | 'elsewhere'

interface Change {
  readonly notice: ChangeNotice
  readonly recordType: string
  readonly ids: readonly string[]
}

export async function noticeArrived(notice: ChangeNotice, options: NoticeOptions = {}): Promise<NoticeOutcome> {
  const { entity_type: recordType, ids } = notice
  if (!recordType || !scopeIdOf(notice) || !Array.isArray(ids)) return 'ignored'
  // Before the first wait, so that the repeat of a notice that is still being handled is known.
  if (isRepeat(notice)) return 'duplicate'

  const listener = options.door ?? (await startChangeNotices())
  const ledger = { isOwn: (opId?: string | null) => options.ledger?.isOwn(opId) || sharedOpLedger.isOwn(opId) }
  const isOwn = await isOwnChange(notice.op_id, ledger, options.holdMs ?? HOLD_MS)
  await (isOwn ? ownChange : changeElsewhere)(listener, { notice, recordType, ids })
  return isOwn ? 'own' : 'elsewhere'
}

async function ownChange(listener: ListenerDoor, { notice, recordType, ids }: Change): Promise<void> {
  if (ids.length > NOTICE_EACH_MAX) await rereadWholeType(recordType, ids, notice, listener)
  else for (const id of ids) await rereadOwnWrite(listener, receiptOfNotice(notice, id))
}

async function changeElsewhere(listener: ListenerDoor, { notice, recordType, ids }: Change): Promise<void> {
  async function tellListener(each: readonly string[]) {
    for (const id of each) await listener.receiveReceipt(receiptOfNotice(notice, id), { source: 'elsewhere' })
  }
  if (listener.registrationsFor(recordType).length === 0) {
    // One receipt is enough for the listener's fallback to tell the person.
    const shown = ids.find((id) => pagePath().includes(id))
    return tellListener(shown ? [shown] : ids.slice(0, 1))
  }
  if (ids.length <= NOTICE_EACH_MAX) return tellListener(ids)

  const heldBack = await rereadWholeType(recordType, ids, notice, listener)
  listener.markChanges(ids.filter((id) => !heldBack.includes(id)).map((id) => receiptOfNotice(notice, id)))
  await tellListener(heldBack)
}
