// Decides what goes along with a message, and checks what became of it. It is loaded when a start brings such values.
export {
  CONVERSATION_DOCUMENT_CONTEXT_KEYS,
  CONVERSATION_SCRATCHPAD_PREFIX,
  clientContextValue,
  neverThePage,
  OWN_CONVERSATION_WITHHELD,
  PAGE_OFF_WITHHELD,
  PERSON_CONTEXT_VALUES,
  pageContextWithheldKeys,
  pageContextWithholds,
  routeBriefOf,
  WORKING_DOCUMENT_CONTEXT_KEY,
} from '../page-context'
export {
  ATTACHMENT_KEY_PREFIXES,
  CONTEXT_FETCHABLE_ROWS,
  CONTEXT_ROW_BLOCKS,
  CONTEXT_RULES_FEATURE,
  DEFAULT_INLINE_CAP,
  DEFAULT_INLINE_MAX_CHARS,
  DEFAULT_SURFACE_KEY,
  FILE_INLINE_DEFAULT_CHARS,
  FILE_SOURCE_KINDS,
  LAZY_SOURCE_DEFAULT_MAX,
  RESERVED_CONSUMED_KEYS,
  RICH_ENVELOPE_KEYS,
  SERVER_AUTHORITATIVE_KEYS,
} from './constants'
export {
  applyReceiptToRows,
  type ContextMismatch,
  compareReceipt,
  judgeContextReceipt,
  type ReceiptComparison,
  type ReceiptVerdict,
} from './receipt'
export {
  blocksForRow,
  type ContextReceipt,
  deliveredFields,
  receiptRowToResolved,
  sentReceiptRows,
  systemRowsToResolved,
  unclaimedBlocks,
} from './receipt-rows'
export {
  buildContextWire,
  type ContextRow,
  type ContextRuleLayers,
  isServerAuthoritativeKey,
  type ResolvedContextRow,
  resolveContextRow,
  resolveContextRule,
  withheldKeys,
} from './resolve'
export { lookupSavedRule, lookupSavedRuleFor, type SavedRule, type SavedRules } from './saved-rules'
export { attachmentContextKey, formatChars } from './text'
export { ContextTextNotKept, isContextTextNotKept } from './text-not-kept'
export { type ContextValueFacts, contextValueWire } from './value-wire'
export {
  contextValueChars,
  hasNothingToSend,
  hasNothingToSendFor,
  isRichEnvelope,
  isServerResolved,
  isWireDirective,
  serverDefaultMax,
  splitContextValue,
} from './values'
