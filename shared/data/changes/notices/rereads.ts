// Re-reads that do not go through the listener, so that nothing on the page is marked or highlighted.
import type { ChangeReceipt } from '../receipts/receipt'
import { isEditing, type ReReadRegistration } from '../registrations'
import { type ChangeNotice, receiptOfNotice, scopeIdOf } from './notice'
import { startChangeNotices } from './start'
import type { ListenerDoor } from './state'

/** One view's failure never stops the others. */
async function attempt(what: string, reread: () => unknown): Promise<void> {
  try {
    // Called inside the try, so a function that throws at once is caught just like a promise that
    // rejects.
    await reread()
  } catch (failure) {
    console.error(`data: ${what} failed`, failure)
  }
}

export async function rereadOwnWrite(listener: ListenerDoor, receipt: ChangeReceipt): Promise<void> {
  const what = `a re-read of ${receipt.record_type} ${receipt.record_id} after this tab's own write`
  for (const view of listener.registrationsFor(receipt.record_type)) {
    // Only an edit of this very record makes a view sit out; the other views still read.
    if (!isEditing(view, receipt)) await attempt(what, () => view.reread(receipt))
  }
}

async function rereadWhole(view: ReReadRegistration, receipts: readonly ChangeReceipt[]): Promise<void> {
  // One whole read is preferred to many. Otherwise the receipts are read in turn, and a failure
  // ends the rest for this view, because attempt wraps them all together.
  if (view.rereadAll) await view.rereadAll()
  else if (receipts.length > 0) for (const receipt of receipts) await view.reread(receipt)
  else {
    console.warn(
      `data: ${view.recordType} changed in bulk and one registration on this page can only re-read a named record; it shows the change on its next read`,
    )
  }
}

/** Returns the ids that are being edited. A view in which one is edited reads nothing until that edit ends. */
export async function rereadWholeType(
  recordType: string,
  ids?: readonly string[] | null,
  notice?: ChangeNotice,
  door?: ListenerDoor,
): Promise<string[]> {
  const listener = door ?? (await startChangeNotices())
  // A receipt needs a scope, so ids without a scoped notice give no receipts, and then no view can
  // be found editing.
  const named = ids && notice && scopeIdOf(notice)
  const receipts = named ? ids.map((id) => receiptOfNotice({ ...notice, entity_type: recordType }, id)) : []
  // A set, because two views may be editing the same record.
  const heldBack = new Set<string>()
  for (const view of listener.registrationsFor(recordType)) {
    const edited = receipts.filter((receipt) => isEditing(view, receipt))
    for (const { record_id } of edited) heldBack.add(record_id)
    // Decided view by view: with 11 receipts and 2 of them edited in one view, that view holds all
    // 11 while another reads now. The caller gets the 2 ids back.
    if (edited.length > 0) listener.holdSkipped(view, edited, receipts)
    else await attempt(`a whole re-read of ${recordType}`, () => rereadWhole(view, receipts))
  }
  return [...heldBack]
}

export async function rereadAfterGap(door?: ListenerDoor): Promise<void> {
  const listener = door ?? (await startChangeNotices())
  for (const view of listener.recordTypes().flatMap((type) => listener.registrationsFor(type))) {
    // After a gap no record is named, so a view without rereadAll has nothing to call and is
    // passed over.
    await attempt(`a re-read of ${view.recordType} after a gap in live updates`, () => view.rereadAll?.())
  }
}
