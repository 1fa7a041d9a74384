/*
 * Builds the records client by binding standalone functions to a `ClientCore`.
 * `createRecordsClient` makes the core from the config, and `clientOver` puts the client together
 * and remembers it for that core. A call to one of the listed methods runs through a wrapper from
 * `methodsOf`, which puts the core in front of the input and turns a throw into a refused result.
 * Moving to another organization repeats only the `clientOver` step with another core, so what a
 * client knows lives in its core and not in the client object.
 */
import { errorOfThrown } from '@quendal/data/results'
import type { RecordsResult } from '@quendal/data/types'
import { shareBusinessZones } from '../date-windows'
import { backendDataSource } from '../doors'
import { createScopesClient, type ScopesClient } from '../scopes/client'
import { drillAsk, drillDescribe, drillRows, recordAggregate, recordAggregateAsOf } from './aggregates'
import { aggCalendar } from './calendar'
import type { RecordsClientConfig, RecordsConfig } from './config'
import { tableDuplicate } from './copies/duplicate'
import { copyTableExtras, rowDefaultsApplyAll, tableRestore, tableRestoreWhole } from './copies/passes'
import { ClientCore } from './core'
import { metadataSearch, organizationsOpen, ownerOrganization, storeIsOpen } from './organizations'
import { listArchived } from './reads/archived'
import { listKeyset } from './reads/keyset'
import { list, readInViewOrder, ruleMembersVisible } from './reads/lists'
import { listPage } from './reads/page'
import { query } from './reads/query'
import { myLevels, recordHeaders, recordRead, recordValuesVersioned, revisions } from './reads/record'
import { recordAsKind } from './relations/as-kind'
import { relationNamesMatch, reverseLinksFields, reverseLinksMany } from './relations/links'
import { relationWordsMany } from './relations/words'
import { fieldDeclare, fieldDeclareMany, fieldUpdate, tableCreate, tableEnsure } from './tables/declare'
import { fieldOptions, fields, fieldsRetired, reverseColumns, tableMapListFields } from './tables/fields'
import {
  gridLayout,
  recordChangeActions,
  rowActions,
  tableDecorations,
  tableRowCounts,
  viewLookRead,
  views,
} from './tables/page-parts'
import {
  entityTable,
  similarBuiltIn,
  tableArchived,
  tableFind,
  tableFindMany,
  tableList,
  tableListArchived,
  tableRead,
} from './tables/read'
import { tableHome, tableMove, tablesLiveWhere, tableUsedBy } from './tables/whereabouts'
import { buttonPress } from './writes/button'
import {
  anonTokenIssue,
  anonTokenVerify,
  bookingDeclare,
  captureSubmit,
  formDeclare,
  workApprovalRequest,
} from './writes/forms'
import {
  importBegin,
  importDeclareColumns,
  importFinish,
  importPlan,
  importReport,
  importRows,
  imports,
} from './writes/imports'
import { pickListForSelection, pickListGet, pickListIndex, pickListUpdate } from './writes/pick-lists'
import {
  migrateMerge,
  recordChangeMany,
  recordDelete,
  recordRestore,
  recordUpdate,
  recordUpdateAddingChoices,
  recordWrite,
  recordWriteGraph,
  recordWriteMany,
} from './writes/records'

/** The client's methods. Each function takes the client's core first, which the client fills in. */
const METHODS = {
  recordRead,
  recordHeaders,
  recordValuesVersioned,
  revisions,
  myLevels,
  list,
  listPage,
  listKeyset,
  listArchived,
  readInViewOrder,
  ruleMembersVisible,
  query,

  tableRead,
  tableList,
  tableListArchived,
  tableArchived,
  tableFind,
  tableFindMany,
  entityTable,
  similarBuiltIn,
  tableHome,
  tableMove,
  tableUsedBy,
  tablesLiveWhere,
  tableCreate,
  tableEnsure,

  fields,
  fieldsRetired,
  fieldOptions,
  fieldDeclare,
  fieldDeclareMany,
  fieldUpdate,
  reverseColumns,
  tableMapListFields,

  views,
  viewLookRead,
  gridLayout,
  tableDecorations,
  rowActions,
  recordChangeActions,
  tableRowCounts,

  storeIsOpen,
  organizationsOpen,
  ownerOrganization,
  metadataSearch,

  recordAggregate,
  recordAggregateAsOf,
  aggCalendar,
  drillAsk,
  drillDescribe,
  drillRows,

  recordWrite,
  recordWriteMany,
  recordWriteGraph,
  recordUpdate,
  recordUpdateAddingChoices,
  recordChangeMany,
  recordDelete,
  recordRestore,
  migrateMerge,
  buttonPress,

  importPlan,
  importDeclareColumns,
  importBegin,
  importRows,
  importFinish,
  importReport,
  imports,

  formDeclare,
  bookingDeclare,
  captureSubmit,
  workApprovalRequest,
  anonTokenIssue,
  anonTokenVerify,

  pickListIndex,
  pickListGet,
  pickListForSelection,
  pickListUpdate,

  tableDuplicate,
  tableRestore,
  tableRestoreWhole,
  rowDefaultsApplyAll,
  copyTableExtras,

  relationWordsMany,
  relationNamesMatch,
  reverseLinksMany,
  reverseLinksFields,
  recordAsKind,
} satisfies Record<string, Method>

/**
 * The input is `never` so that functions with quite different inputs all fit: parameters are
 * compared in reverse, and `never` is assignable to every type. The wrapper in `methodsOf` hands
 * on a single input, so a method must not rely on a third parameter.
 */
type Method = (core: ClientCore, input: never) => Promise<RecordsResult<unknown>>
/**
 * Inferring the remaining parameters as a tuple keeps optional ones optional. `storeIsOpen(core)`
 * becomes a function without parameters, and `metadataSearch(core, input = {})` becomes one that
 * may be called with nothing.
 */
type WithoutCore<Given> = Given extends (core: ClientCore, ...input: infer Input) => infer Result
  ? (...input: Input) => Result
  : never
/**
 * Derived from `METHODS`, so a function added there appears on the client with its own types. This
 * needs the `satisfies` there: an annotation would widen each function to `Method` and lose its
 * input and result.
 */
type Methods = { readonly [Name in keyof typeof METHODS]: WithoutCore<(typeof METHODS)[Name]> }

/** How a page reaches the record store. No method throws or rejects: each returns a `RecordsResult`. */
export interface RecordsClient extends Methods {
  readonly config: RecordsConfig
  /**
   * Built on `call` of the same core, so the scopes of `inOrganization(id)` work through the core
   * that is bound to that id.
   */
  readonly scopes: ScopesClient
  /** The same client for this organization alone. */
  inOrganization(organizationId: string): RecordsClient
  /** A function of the schema `public`, such as those that visitors read through. */
  callPublic(name: string, args: Readonly<Record<string, unknown>>): Promise<RecordsResult<unknown>>
}

function methodsOf(core: ClientCore): Methods {
  // The pairs are inferred as plain arrays, so `Object.fromEntries` gives `any` and the compiler
  // does not compare the outcome with `Methods`. The name and the function must therefore stay
  // together in this order.
  const bound = Object.entries<Method>(METHODS).map(([name, method]) => [
    name,
    async (input: never) => {
      try {
        // The `await` is needed: a promise returned without it would reject after the `try` has
        // been left, and the caller would get a rejection instead of a refused result.
        return await method(core, input)
      } catch (thrown) {
        // What can throw is a caller's callback, or an argument of the wrong type.
        return core.refuse(errorOfThrown(thrown, name), name)
      }
    },
  ])
  return Object.fromEntries(bound)
}

/**
 * Keyed weakly by core, so a core and its client can be collected together once nothing else holds
 * them, although the client's functions refer to the core.
 */
const clients = new WeakMap<ClientCore, RecordsClient>()

function clientOver(core: ClientCore): RecordsClient {
  const client = clients.get(core) ?? {
    config: core.config,
    ...methodsOf(core),
    scopes: createScopesClient(core.call),
    // Bound only when called, so building a client does not build further ones. It gives the same
    // client object again whenever `boundTo` gives the same core.
    inOrganization: (organizationId) => clientOver(core.boundTo(organizationId)),
    // The last argument names the schema too: for the function `visit` it is `public.visit`.
    callPublic: (name, args) => core.callIn('public', name, args, `public.${name}`),
  }
  clients.set(core, client)
  return client
}

/** Making a client calls nothing: only its methods do. */
export function createRecordsClient(config: RecordsClientConfig): RecordsClient {
  // `dataSource` comes after the spread so that the wrapped source replaces the one in the config.
  // Each call makes a new core, so two calls with the same config give two separate clients.
  const core = new ClientCore({ ...config, dataSource: backendDataSource(config.dataSource) })
  // Done before the client is handed out, so no method can run ahead of it.
  shareBusinessZones(core.businessZones)
  return clientOver(core)
}
