// When nothing on the page shows a changed record type, the page may tell the person to refresh.
import { pagePath } from '../page'
import type { ChangeReceipt } from '../receipts/receipt'
import { type ChangeFallback, listenerState, type ReceiptSource } from '../registrations'
import { recordName } from './reread'

/** A view that is just being drawn gets this long to register. */
export const FALLBACK_SETTLE_MS = 500

export function setChangeFallback(fallback: ChangeFallback | null): void {
  listenerState().fallback = fallback
}

/** How often the person was told to refresh, by record type. */
export const fallbackUses = (): ReadonlyMap<string, number> => listenerState().fallbackUses

/** Returns whether the person was told to refresh. */
export async function runFallback(receipt: ChangeReceipt, source: ReceiptSource, startedHere: boolean) {
  const { fallback, fallbackUses: uses } = listenerState()
  try {
    if (!(await fallback?.(receipt, source, { startedHere }))) return false
  } catch (failure) {
    console.error(`change-listener: the fallback for ${recordName(receipt)} failed`, failure)
    return false
  }
  const type = receipt.record_type
  if (!uses.has(type)) {
    console.warn(
      `change-listener: ${type} changed and nothing on this page re-reads it; the person was told to refresh (${pagePath()})`,
    )
  }
  uses.set(type, (uses.get(type) ?? 0) + 1)
  return true
}
