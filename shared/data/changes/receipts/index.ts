// A receipt tells what a write has changed. These functions are pure; the agent stream loads them at its first receipt.
export {
  callOfChangeReceipt,
  placeChangeReceipt,
  placeHeldChangeReceipts,
  type ReceiptPlacement,
  type TurnTool,
  type TurnWithTools,
} from './placing'
export type { ChangedField, ChangeReceipt, ReceiptScope } from './receipt'
export {
  type CarriedReceipt,
  CHANGE_RECEIPT_STEP,
  type ChangeReceiptStep,
  changeReceiptKey,
  changeReceiptStep,
  holdsChangeReceipt,
  receiptOfStep,
  receiptOfStep as receiptOfResourceChanged,
} from './steps'
