import { readSessionKnob } from '@quendal/auth/session-knob'
import { isRecord } from '@quendal/kit/unknown-value'
import type { Db } from '../connection/db'
import { DatabaseError } from '../connection/errors'
import { dbOverHost, type HostClient } from '../connection/host-clients'
import { call } from '../doors/call-door'
import { type FunctionDoor, qualified } from '../doors/declarations'
import type { CallOptions } from '../doors/functions/call'
import type { FunctionArguments } from '../rest/client'
import { OP_ID_HEADER } from '../rest/headers'
import { failure, mapData, mapStoreError, storeErrorOfThrown, success } from '../results'
import { iam, platform } from '../tables'
import type { RecordsResult } from '../types'
import { ENTITY_LOG } from './log'
import type { EntityColumns, EntityList, EntityListQuery, EntityRows, EntityValues } from './types'

type Result<Data> = Promise<RecordsResult<Data>>

/** The rows of the platform's entity types. Nothing here throws. A write's `opId` comes back in its change notice. */
export interface EntityClient {
  list(query: EntityListQuery): Result<EntityList>
  get(token: string, ids: readonly string[]): Result<EntityRows>
  columns(token: string, organizationId?: string | null): Result<EntityColumns>
  insert(token: string, organizationId: string, rows: readonly EntityValues[], opId: string): Result<EntityRows>
  /** Without a base version it overwrites whatever is there. */
  update(token: string, id: string, baseVersion: number | null, patch: EntityValues, opId: string): Result<EntityRows>
  archive(token: string, ids: readonly string[], opId: string): Result<unknown>
  unarchive(token: string, ids: readonly string[], opId: string): Result<unknown>
  knob(key: string, organizationId?: string | null): Result<unknown>
  memberOrganizations(): Result<string[]>
}

export type EntityClientOptions = { readonly db: Db } | { readonly dataSource: HostClient }

const KNOB_FEATURE = 'entity_data'

/** Identical reads in flight share one request. */
const JOINED: CallOptions = { read: true }

function organizationIdsOf(rows: unknown): string[] {
  const values = (Array.isArray(rows) ? rows : []).map((row) => (isRecord(row) ? Object.values(row)[0] : row))
  return values.filter((value) => typeof value === 'string')
}

export function createEntityClient(options: EntityClientOptions): EntityClient {
  const db = 'db' in options ? options.db : dbOverHost(options.dataSource)
  let hasWarned = false

  async function ask<Data, Arguments extends FunctionArguments>(
    door: FunctionDoor<Arguments>,
    args: NoInfer<Arguments>,
    callOptions?: CallOptions,
  ): Result<Data> {
    try {
      return success((await call(db, door, args, callOptions)) as Data)
    } catch (thrown) {
      const error = { ...storeErrorOfThrown(thrown), ...(!(thrown instanceof DatabaseError) && { code: '' }) }
      return failure(mapStoreError(error, qualified(door)))
    }
  }

  const signed = (opId: string): CallOptions => ({
    headers: { [OP_ID_HEADER]: opId },
    onHeadersDropped(names) {
      if (hasWarned) return
      hasWarned = true
      console.warn(
        `${ENTITY_LOG} This data source cannot carry a per-call header (${names.join(', ')}), so this browser re-reads the notice of its own writes once.`,
      )
    },
  })

  /** The page may have the setting already, for its active organization. */
  async function pageKnob(key: string, organizationId: string | null): Promise<unknown> {
    try {
      if (organizationId === db.activeOrganization()) return await readSessionKnob({ feature: KNOB_FEATURE, key })
    } catch {
      // The database is asked instead.
    }
    return undefined
  }

  return {
    list: (query) =>
      ask(platform.entity_list_scoped, {
        p_entity_type: query.token,
        p_scope: query.scope ?? null,
        p_filter: query.filter ?? {},
        p_search: query.search ?? null,
        p_sort: query.sort ?? null,
        p_archived: query.archived ?? 'active',
        p_page_size: query.pageSize ?? null,
        p_after: query.after ?? null,
        p_with_total: query.withTotal ?? true,
      }),
    get: (token, ids) => ask(platform.entity_get, { p_entity_type: token, p_ids: [...ids] }),
    columns: (token, organizationId = null) =>
      ask(platform.entity_columns, { p_organization_id: organizationId, p_token: token }),
    insert: (token, organizationId, rows, opId) =>
      ask(
        platform.entity_insert,
        { p_entity_type: token, p_organization_id: organizationId, p_rows: rows.map((row) => ({ ...row })) },
        signed(opId),
      ),
    update: (token, id, baseVersion, patch, opId) =>
      ask(
        platform.entity_update,
        { p_entity_type: token, p_id: id, p_base_version: baseVersion, p_patch: patch },
        signed(opId),
      ),
    archive: (token, ids, opId) =>
      ask(platform.entity_archive, { p_entity_type: token, p_ids: [...ids] }, signed(opId)),
    unarchive: (token, ids, opId) =>
      ask(platform.entity_unarchive, { p_entity_type: token, p_ids: [...ids] }, signed(opId)),
    async knob(key, organizationId = null) {
      const ofPage = await pageKnob(key, organizationId)
      if (ofPage != null) return success(ofPage)
      return ask(
        platform.knob_resolve,
        { p_feature: KNOB_FEATURE, p_key: key, p_organization_id: organizationId },
        JOINED,
      )
    },
    memberOrganizations: async () => mapData(await ask(iam.my_orgs, {}, JOINED), organizationIdsOf),
  }
}
