// The data layer as pages use it. The desktop process imports `./calls`, which needs no page.
// What keeps a page up to date is imported by folder, so that a page loads only what it uses: `./entity`, `./query`,
// `./live`, `./changes/listener`, `./changes/notices` and `./changes/use-re-read-on-change`.
export {
  type ChangeReceipt,
  placeChangeReceipt,
  placeHeldChangeReceipts,
  receiptOfResourceChanged,
  receiptOfStep,
} from './changes/receipts'
export { bindRecordTypes, type RecordTypes } from './changes/record-types'
export { answered, type DoorAnswer } from './connection/answered'
export { createDb, type Db, type DbOptions, dbWithOrganization } from './connection/db'
export { DatabaseError, DoorRefusedError, IncompleteReadError } from './connection/errors'
export { bindHostDb, type HostDbBinding, isUnboundHostProxy } from './connection/host-binding'
export {
  dbOverHost,
  dbOverHost as dbOfClient,
  dbOverSource,
  type FunctionSource,
  type HostClient,
  plainCall,
} from './connection/host-clients'
export { readAuth, safeAuth } from './connection/read-auth'
export {
  checkedNamedOrganization,
  type NamedOrganization,
  namedOrganizationOf,
  type SaveOrganization,
} from './connection/save-organization'
export { answeredCall, call } from './doors/call-door'
export { type FunctionDoor, functionDoorOf, qualified, type TableDoor } from './doors/declarations'
export {
  callAll,
  callPaged,
  insert,
  listAll,
  organizationOfWrite,
  page,
  read,
  readFirstWhere,
  readOne,
  update,
  updateByKey,
} from './doors/facade'
export type { CallOptions } from './doors/functions/call'
export type { CallAllOptions, CallPagedOptions } from './doors/functions/paged'
export type { ArchiveView } from './doors/rules/archive-law'
export type { Ordering } from './doors/rules/ordering'
export { searchFilterOf } from './doors/search-filter'
export type {
  ListOptions,
  Page,
  PageWindow,
  ReadOptions,
  RemoveResult,
  WriteGuard,
  WriteResult,
} from './doors/table/options'
export { ANY_TABLE, onTableWrite, type TableWriteNotice } from './doors/table-writes'
export {
  declareRealtimeChannel,
  defineRealtimeChannel,
  type RealtimeChannel,
  type RealtimeChannelSpec,
} from './live/registry'
export { createOrganizationDatabase } from './organizations/organization-database'
export { PAGE_DATABASE_ADDRESS, PAGE_PUBLISHABLE_KEY, type PagePlatform } from './page/addresses'
export { bridgeCustodyStore, companyAppBridge, type PageBridge, takeCompanyAppBridge } from './page/bridge'
export { connectPage, type PageConnection } from './page/connect-page'
export { createPageTokenClient, type PageTokenClientOptions } from './page/page-client'
export { tokenClaims } from './page/token-claims'
export type { WireAnswer, WireError } from './rest/answer'
export type { BackendClient, Filters, SchemaClient, Where } from './rest/client'
export { OP_ID_HEADER, TEST_RUN_HEADER } from './rest/headers'
export type { TokenClient } from './rest/rest-client'
export { createTokenClient, type TokenClientOptions } from './rest/token-client'
export {
  entityTypesDoor,
  hub,
  iam,
  organizationMembershipsDoor,
  platform,
  projects,
  recordSystemError,
} from './tables'
export { doorWrites, STORE_DOOR_NAMES } from './tables/door-list.generated'
export { uuidOrNull } from './uuid-or-null'
