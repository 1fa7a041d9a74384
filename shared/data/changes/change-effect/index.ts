// Shows a change on a page that has no effect of its own for it. It knows the page only by the record ids
// that its elements carry. The listener loads it on first need; never import it from what every page loads.
import { isPage } from '../page'
import type { ChangeReceipt } from '../receipts/receipt'
import type { ChangeEffectHandle } from '../registrations'
import { sayEffectFailed } from './failures'
import { followRegistrations } from './page-watch'
import { stageRemoval } from './removal'
import { stageTint } from './tints'

followRegistrations()

/** `announce` false shows a removal without its notice. Null outside a page, and when staging failed. */
export function stageGenericEffect(receipt: ChangeReceipt, announce = true): ChangeEffectHandle | null {
  if (!isPage()) return null
  try {
    return receipt.operation === 'deleted' ? stageRemoval(receipt, announce) : stageTint(receipt)
  } catch (failure) {
    sayEffectFailed(failure)
    return null
  }
}

export { receiptFields } from '../receipts/receipt'
export { presses, removalsSaid, runsSaid, shownByRun } from './announcements'
export { addressNames, findRecordElements, ID_ATTRIBUTES } from './elements'
export { effectMisses } from './failures'
export { TINT_FADE_MS, TINT_HOLD_MS, TINT_MS } from './look'
export { pageWatchIsOn } from './page-watch'
export { archivedPathOf } from './removal'
export { notePageRecords, removalSubject } from './snapshot'
export { pointAtStaleRecord, tintChangedCells } from './tints'
export { type RunUndo, registerRunUndo } from './undo'
export { APPEAR_WAIT_MS, REDRAW_WAIT_MS } from './waits'
