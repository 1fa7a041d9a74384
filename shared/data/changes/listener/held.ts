// Changes that wait until the person has finished editing: a re-read would take their typing away.
import { listen } from '@quendal/kit/listeners'
import type { ChangeReceipt } from '../receipts/receipt'
import { type HeldChange, isEditing, listenerState, type ReReadRegistration, setHeld } from '../registrations'
import { tryReread } from './reread'

export const heldChanges = () => listenerState().held

export const subscribeHeldChanges = (listener: () => void) => listen(listenerState().heldListeners, listener)

/** Each change replaces the one that waits in the same view for the same record. */
export function hold(changes: readonly HeldChange[]): void {
  const isReplaced = ({ registration, receipt }: HeldChange) =>
    changes.some((change) => change.registration === registration && change.receipt.record_id === receipt.record_id)
  setHeld([...heldChanges().filter((entry) => !isReplaced(entry)), ...changes])
}

/** A bulk change has skipped this view because of the `edited` records. The view is read again when that edit ends. */
export function holdSkipped(
  registration: ReReadRegistration,
  edited: readonly ChangeReceipt[],
  all: readonly ChangeReceipt[],
): void {
  const { skipped } = listenerState()
  const added = all.map((receipt) => [receipt.record_id, receipt] as const)
  skipped.set(registration, new Map([...(skipped.get(registration) ?? []), ...added]))
  hold(edited.map((receipt) => ({ receipt, registration })))
}

/** Reads again what a view has held back. Returns for how many of the receipts that succeeded. */
async function catchUp(view: ReReadRegistration, receipts: readonly ChangeReceipt[]): Promise<number> {
  const { skipped } = listenerState()
  // While another changed record of the view is being edited, the rest waits for that one.
  const owed = heldChanges().some(({ registration }) => registration === view) ? undefined : skipped.get(view)
  const [first] = receipts
  if (owed) skipped.delete(view)
  if (owed && view.rereadAll && first) return (await tryReread(first, () => view.rereadAll?.())) ? receipts.length : 0

  let rereadCount = 0
  for (const receipt of receipts) {
    owed?.delete(receipt.record_id)
    if (await tryReread(receipt, () => view.reread(receipt))) rereadCount++
  }
  for (const receipt of owed?.values() ?? []) await tryReread(receipt, () => view.reread(receipt))
  return rereadCount
}

/** Ends the edit of one view, or every edit that is over. Returns how many held changes were read again. */
export async function editEnded(view?: ReReadRegistration): Promise<number> {
  const isOver = ({ registration, receipt }: HeldChange) =>
    view ? registration === view : !isEditing(registration, receipt)
  const taken = heldChanges().filter(isOver)
  setHeld(heldChanges().filter((entry) => !taken.includes(entry)))
  let rereadCount = 0
  for (const [registration, entries] of Map.groupBy(taken, (entry) => entry.registration)) {
    const receipts = entries.map(({ receipt }) => receipt)
    rereadCount += await catchUp(registration, receipts)
  }
  return rereadCount
}
