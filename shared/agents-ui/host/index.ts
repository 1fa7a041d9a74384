// What the application around gives to the views of an agent's directives.
export {
  type ActionReceipt,
  type ConversationReceipts,
  readActionLedger,
  useActionLedgerReceipts,
} from './action-ledger'
export {
  type AnnotationAccess,
  annotationsAssociations,
  annotationsDb,
  annotationsHasSession,
  annotationsSessionAttached,
  annotationsUserId,
  canActOn,
  canComment,
  commentDb,
  commentListFunction,
} from './annotation-access'
export {
  type ReferenceDoor,
  type ReferenceLabel,
  type Remark,
  useAppNavigate,
  useOpenItemPresentation,
  useOpenTaskEditor,
  useReferenceDoor,
  useRemarkByHandle,
  useResolvedReferenceLabel,
} from './bindings'
export { type DirectiveLedger, useConversationReceipts, useDirectiveLedger } from './conversation-ledgers'
export { sidecarErrorOf } from './failure-sentences'
export { firstLine } from './first-line'
export { type ReferenceFields, referenceDisplayName, referenceTextFields } from './references'
export { SidecarError } from './sidecar-error'
export { useWebHref, type WebHref, webHrefOf } from './web-href'
