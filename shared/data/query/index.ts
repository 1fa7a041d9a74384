// Keeps the lists and rows in a page's query cache in step with the store: with live notices and with own writes.
export { createQueryCache } from './cache'
export { joinLive } from './join-live'
export { isArchiveListKey, rowKeys, stableKeyOf } from './keys'
export { heldRow } from './lists'
export { DataRefusal, mayPass, refusalOf, retryPolicyOf, unwrapResult } from './refusals'
export { type OwedPages, owedPages } from './reread-list'
export type {
  LiveEvent,
  LiveGroup,
  LiveSource,
  Placement,
  RowPage,
  RowPages,
  RowSource,
  SourceRefusals,
  SourceResult,
} from './source'
export { type RowWriter, rowWriterOf } from './writes'
