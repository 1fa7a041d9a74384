// The one place in a page where news of written records meets the views that show them.
import { listenerState } from '../registrations'
import { loadEffectAtFirstTouch } from './generic-effect'
import { receiveReceipt } from './receive'

// Importing this module connects the listener. Code that does not import it, such as the Undo of a
// removal, finds `receive` in the shared state, and that Undo logs an error while the slot is
// empty.
listenerState().receive = receiveReceipt
// The effect module starts loading at the first pointer, touch or key event, so that it may be
// ready before a change needs it. Outside a page this does nothing.
loadEffectAtFirstTouch()

export { asChangeReceipt, receiptProblem } from '../receipts/receipt'
export {
  type ChangeEffect,
  type ChangeEffectHandle,
  type ChangeFallback,
  type ChangeMark,
  type HeldChange,
  type ReceiptSource,
  type ReReadRegistration,
  recordTypes,
  registeredFor,
  registerReRead,
  registrationsFor,
  reReadsFor,
  subscribeRegistrations,
} from '../registrations'
export { setChangeEffect } from './effects'
export { FALLBACK_SETTLE_MS, fallbackUses, setChangeFallback } from './fallback'
export { EFFECT_ANSWER_MS, EFFECT_LOAD_MS } from './generic-effect'
export { editEnded, heldChanges, holdSkipped, subscribeHeldChanges } from './held'
export {
  changeMarks,
  clearChangeMark,
  MARKS_MAX,
  markChanges,
  noteChangedFields,
  OWN_ECHO_MS,
  subscribeChangeMarks,
} from './marks'
export { type ReceiveOptions, type ReceiveOutcome, receiveReceipt, subscribeReReads } from './receive'
export { isNoSessionFailure } from './reread'
export { carriesReceipt, handResourceChange, receiptOfResourceChange } from './resource-change'
