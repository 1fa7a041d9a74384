// The platform's entity types (projects, tasks, …): their client, their live updates, and the applets' port over both.
export { createEntityClient, type EntityClient, type EntityClientOptions } from './client'
export { chooseLiveOrganizations } from './data-port/choose-organizations'
export type {
  DataPort,
  DataPortColumn,
  DataPortError,
  DataPortResult,
  DataPortRow,
  DataPortSource,
  ListOptions,
  RowsEvent,
  RowsPage,
  WhereCondition,
} from './data-port/contract'
export { createEntityDataPort, type EntityDataPort, type EntityDataPortOptions } from './data-port/entity-port'
export { toEntityFilterLeaf, toEntityListQuery } from './data-port/list-query'
export type { EntitySourceAlias } from './data-port/source'
export { createOpLedger, type OpLedger, sharedOpLedger } from './op-ledger'
export { createEntityRealtime, type EntityListener, type EntityRealtime, type EntityRealtimeOptions } from './realtime'
export type { EntityColumns, EntityFilterLeaf, EntityList, EntityListQuery, EntityRow, EntityRows } from './types'
