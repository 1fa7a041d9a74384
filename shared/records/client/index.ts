import { errorOfThrown } from '@quendal/data/results'
import type { RecordsResult } from '@quendal/data/types'
import { registerBusinessZoneReader } from '../date-windows'
import { backendDataSource } from '../doors'
import { createScopesClient, type ScopesClient } from '../scopes/client'
import * as aggregates from './aggregates'
import { aggCalendar } from './calendar'
import type { RecordsClientConfig, RecordsConfig } from './config'
import { tableDuplicate } from './copies/duplicate'
import * as passes from './copies/passes'
import { ClientCore } from './core'
import * as organizations from './organizations'
import { listArchived } from './reads/archived'
import { listKeyset } from './reads/keyset'
import { list, readInViewOrder, ruleMembersVisible } from './reads/lists'
import { listPage } from './reads/page'
import { query } from './reads/query'
import * as record from './reads/record'
import { recordAsKind } from './relations/as-kind'
import * as links from './relations/links'
import { relationWordsMany } from './relations/words'
import { fieldDeclare, fieldDeclareMany, fieldUpdate, tableCreate, tableEnsure } from './tables/declare'
import * as fields from './tables/fields'
import * as pageParts from './tables/page-parts'
import * as tables from './tables/read'
import * as whereabouts from './tables/whereabouts'
import { buttonPress } from './writes/button'
import * as forms from './writes/forms'
import * as imports from './writes/imports'
import * as pickLists from './writes/pick-lists'
import * as writes from './writes/records'

/** Each takes the client's core first. Of a module that is spread here, every exported function is a method. */
const METHODS = {
  ...record,
  list,
  listPage,
  listKeyset,
  listArchived,
  readInViewOrder,
  ruleMembersVisible,
  query,

  ...tables,
  ...fields,
  ...pageParts,
  ...whereabouts,
  ...organizations,
  tableCreate,
  tableEnsure,
  fieldDeclare,
  fieldDeclareMany,
  fieldUpdate,

  ...aggregates,
  aggCalendar,

  ...writes,
  ...imports,
  ...forms,
  ...pickLists,
  buttonPress,

  ...passes,
  tableDuplicate,

  ...links,
  relationWordsMany,
  recordAsKind,
} satisfies Record<string, Method>

type Method = (core: ClientCore, input: never) => Promise<RecordsResult<unknown>>
type WithoutCore<Given> = Given extends (core: ClientCore, ...input: infer Input) => infer Answer
  ? (...input: Input) => Answer
  : never
type Methods = { readonly [Name in keyof typeof METHODS]: WithoutCore<(typeof METHODS)[Name]> }

/** How a page reaches the record store. No method throws or rejects: each answers a `RecordsResult`. */
export interface RecordsClient extends Methods {
  readonly config: RecordsConfig
  readonly scopes: ScopesClient
  /** The same client for this organization alone. */
  inOrganization(organizationId: string): RecordsClient
  /** A function of the schema `public`, such as those that visitors read through. */
  callPublic(name: string, args: Readonly<Record<string, unknown>>): Promise<RecordsResult<unknown>>
}

function methodsOf(core: ClientCore): Methods {
  const bound = Object.entries<Method>(METHODS).map(([name, method]) => [
    name,
    async (input: never) => {
      try {
        return await method(core, input)
      } catch (thrown) {
        // A caller's callback, or an argument of the wrong kind.
        return core.refuse(errorOfThrown(thrown, name), name)
      }
    },
  ])
  return Object.fromEntries(bound)
}

const clients = new WeakMap<ClientCore, RecordsClient>()

function clientOver(core: ClientCore): RecordsClient {
  const client = clients.get(core) ?? {
    config: core.config,
    ...methodsOf(core),
    scopes: createScopesClient(core.call),
    inOrganization: (organizationId) => clientOver(core.boundTo(organizationId)),
    callPublic: (name, args) => core.callIn('public', name, args, `public.${name}`),
  }
  clients.set(core, client)
  return client
}

/** It calls nothing until a method does. */
export function createRecordsClient(config: RecordsClientConfig): RecordsClient {
  const core = new ClientCore({ ...config, dataSource: backendDataSource(config.dataSource) })
  registerBusinessZoneReader(async (organizationId) => {
    const calendar = await aggCalendar(core.of(organizationId))
    if (!calendar.ok) throw new Error(calendar.error.message)
    return calendar.data.time_zone
  })
  return clientOver(core)
}
