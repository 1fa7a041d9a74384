/*
 * Turns an applet's calls on an alias into calls on an entity client, and the client's answers
 * into port rows, columns and pages. A call first finds the alias's source, which the port keeps
 * so that calls share its column cache, its batched gets and its record of shown organizations.
 * Rows that come back pass through that source, which is how lists and writes tell the live lists
 * about new organizations. Refusals come back as results, while `subscribe` throws on an event it
 * does not know.
 */
import { isUuid } from '@quendal/kit/format/ids'
import { ownValue } from '@quendal/kit/own-value'
import type { HostClient } from '../../connection/host-clients'
import { getOrMake } from '../../remember'
import { joinedInTurn, mapData, success } from '../../results'
import type { RecordsResult } from '../../types'
import { createEntityClient, type EntityClient } from '../client'
import { ENTITY_LOG } from '../log'
import { type OpLedger, sharedOpLedger } from '../op-ledger'
import type { EntityRealtime } from '../realtime'
import type { EntityColumns, EntityRows } from '../types'
import type { DataPort, DataPortError, DataPortResult, DataPortRow, ListOptions, RowsPage } from './contract'
import { columnValuesOf, portColumnOf, portRowOf } from './forms'
import { toEntityListQuery } from './list-query'
import { LiveLists } from './live-lists'
import { EntitySource, type EntitySourceAlias } from './source'

export interface EntityDataPort extends Omit<DataPort, 'aggregate'> {
  describe(
    alias: string,
  ): Promise<DataPortResult<{ token: string; label: string; canCreate: boolean; canUpdate: boolean }>>
}

export type EntityDataPortOptions = ({ readonly client: EntityClient } | { readonly dataSource: HostClient }) & {
  readonly aliases: Readonly<Record<string, EntitySourceAlias>>
  readonly opLedger?: OpLedger
  /** Where new rows go, and which organization live updates put first. Without it, `organization`. */
  activeOrganizationId?(): string | null | undefined
  readonly organization?: string | null
  /** Any token may stand as an alias of itself. */
  readonly tokensAreAliases?: boolean
  readonly realtime?: EntityRealtime
}

const TOKEN = /^[a-z][a-z0-9_]*$/
/**
 * The alias is everything after the first colon, so it may hold colons itself, and `rows:` alone
 * does not match.
 */
const ROWS_EVENT = /^rows:(.+)$/s

const refused = (error: DataPortError) => ({ ok: false, error }) as const

const NO_ORGANIZATION = refused({
  code: 'organization_required',
  message: 'Choose the organization this new record belongs to.',
  hint: 'Pick an organization, then add the row again. Nothing was saved.',
})

/**
 * A write that succeeds but returns no row becomes `not_found`, although the data is stored. A
 * caller must not take this refusal as a reason to create the row again.
 */
function savedRow(source: EntitySource, name: string, result: RecordsResult<EntityRows>): DataPortResult<DataPortRow> {
  const saved = source.noted(result)
  if (!saved.ok) return saved
  const [row] = saved.data.rows
  if (row) return success(portRowOf(row))
  return refused({
    code: 'not_found',
    message: `${name} was saved, but you cannot open it now, so it is not shown here.`,
    hint: 'The row is in the store; who may open it decides whether it appears in this list.',
  })
}

/**
 * The first label that is not empty wins: with null from the client and none declared, `sources`
 * shows the alias `work` and `describe` shows the token `project`.
 */
const factsOf = ({ declared }: EntitySource, columns: EntityColumns, lastLabel: string) => ({
  label: declared.label || columns.label || lastLabel,
  canCreate: Boolean(columns.can_create),
  canUpdate: Boolean(columns.can_update),
})

async function listRows(
  client: EntityClient,
  source: EntitySource,
  options: ListOptions,
  cursor: string | null,
): Promise<DataPortResult<RowsPage>> {
  const { token, organizationId, view } = source.declared
  // The columns are needed to tell custom keys from built-in ones, so a plain list skips that
  // read. An empty `where` or `sort` array still triggers it.
  const columns = options.where || options.sort ? await source.columns.read() : undefined
  if (columns && !columns.ok) return columns
  const custom = new Set(columns?.data.columns.filter(({ origin }) => origin === 'custom').map(({ key }) => key))
  // What the source declares beats the caller's options, so a source bound to `c` lists `c` even
  // when asked for `a`.
  const query = toEntityListQuery(
    { ...options, org: organizationId || options.org, lane: view || options.lane },
    custom,
  )

  return mapData(source.noted(await client.list({ ...query, token, after: cursor })), (page) => {
    if (page.sort_ignored?.length) {
      console.warn(
        `${ENTITY_LOG} "${source.alias}" sorts by one column for now; ignored: ${page.sort_ignored.join(', ')}.`,
      )
    }
    // A capped total is given as null so that nobody takes it for the full count, and `next_after`
    // counts for nothing unless `has_more` is set.
    return {
      rows: page.rows.map(portRowOf),
      total: page.total_is_capped ? null : (page.total ?? null),
      cursor: page.has_more ? page.next_after : null,
    }
  })
}

/** An applet's port over the platform's entity types. */
export function createEntityDataPort(options: EntityDataPortOptions): EntityDataPort {
  const { aliases, realtime, opLedger = sharedOpLedger } = options
  const client = 'client' in options ? options.client : createEntityClient(options)
  // Asked anew at each use, so a later choice of organization counts. A null answer falls back to
  // `organization`.
  const activeOrganizationId = () => options.activeOrganizationId?.() ?? options.organization ?? null
  const liveLists = new LiveLists({ client, realtime, opLedger, activeOrganizationId })
  const sources = new Map<string, EntitySource>()

  const declaredSource = (alias: string, declared: EntitySourceAlias) =>
    getOrMake(sources, alias, () => new EntitySource(alias, declared, client))

  // Declared aliases win over tokens, and `ownValue` keeps inherited names such as `constructor`
  // from matching.
  function sourceOf(alias: string): EntitySource | undefined {
    const declared = ownValue(aliases, alias)
    if (declared) return declaredSource(alias, declared)
    const isToken = options.tokensAreAliases && TOKEN.test(alias)
    return isToken ? declaredSource(alias, { kind: 'entity', token: alias }) : undefined
  }

  type Work<Data> = (source: EntitySource, token: string) => Promise<DataPortResult<Data>>

  async function onSource<Data>(alias: string, work: Work<Data>): Promise<DataPortResult<Data>> {
    const source = sourceOf(alias)
    if (source) return work(source, source.declared.token)
    return refused({
      code: 'not_found',
      message: `This Applet has no data source called "${alias}".`,
      hint: 'Use one of the aliases sources() lists.',
    })
  }

  // The alias is checked before the id, and a malformed id such as `pending-1` never reaches the
  // client.
  const onRow = <Data>(alias: string, id: string, work: Work<Data>) =>
    onSource<Data>(alias, async (source, token) =>
      isUuid(id) ? work(source, token) : refused({ code: 'invalid_argument', message: `"${id}" is not a row id.` }),
    )

  const moving = (way: 'archive' | 'unarchive') => (alias: string, id: string) =>
    onRow(alias, id, async (_source, token) =>
      mapData(await client[way](token, [id], opLedger.mint()), () => undefined),
    )

  return {
    // One alias whose columns cannot be read fails the whole answer, so a caller gets all the
    // sources or an error.
    sources: () =>
      joinedInTurn(Object.entries(aliases), async ([alias, declared]) => {
        const source = declaredSource(alias, declared)
        const read = await source.columns.read()
        return mapData(read, (columns) => [{ alias, kind: 'entity' as const, ...factsOf(source, columns, alias) }])
      }),
    describe: (alias) =>
      onSource(alias, async (source, token) =>
        mapData(await source.columns.read(), (columns) => ({ token, ...factsOf(source, columns, token) })),
      ),
    columns: (alias) =>
      onSource(alias, async (source) =>
        mapData(await source.columns.read(), ({ columns }) => columns.map(portColumnOf)),
      ),
    list: (alias, asked, cursor) => onSource(alias, (source) => listRows(client, source, asked ?? {}, cursor ?? null)),
    get: (alias, id) =>
      onRow(alias, id, async (source) => mapData(await source.get(id), (row) => row && portRowOf(row))),
    create: (alias, values) =>
      onSource(alias, async (source, token) => {
        // The declared organization comes first; with neither, the insert is refused before an
        // operation id is minted.
        const organizationId = source.declared.organizationId || activeOrganizationId()
        if (!organizationId) return NO_ORGANIZATION
        const result = await client.insert(token, organizationId, [columnValuesOf(values)], opLedger.mint())
        return savedRow(source, 'The new row', result)
      }),
    update: (alias, id, patch, baseVersion) =>
      onRow(alias, id, async (source, token) => {
        // Without a base version the client is given null. `columnValuesOf` drops `_version` and
        // the other underscore members, so a patch made from a port row does not send them back.
        const result = await client.update(token, id, baseVersion ?? null, columnValuesOf(patch), opLedger.mint())
        return savedRow(source, 'The change', result)
      }),
    archive: moving('archive'),
    restore: moving('unarchive'),
    // The return value is the function that stops the subscription, so there is no result to carry
    // a refusal and an unknown event throws.
    subscribe(event, handler) {
      const alias = ROWS_EVENT.exec(event)?.[1]
      const source = alias && sourceOf(alias)
      if (source) return liveLists.subscribe(source, handler)
      throw new Error(`DataPort.subscribe: "${event}" is not an event this Applet's port carries. Use rows:<alias>.`)
    },
  }
}
