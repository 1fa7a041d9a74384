// Archived and deleted are one state: a row is archived when any of its state columns says so.
import { type Db, isKnownSignedOut } from '../../connection/db'
import { lazyModule } from '../../lazy'
import type { AnyRow, Filters } from '../../rest/client'
import { type AnyTable, qualified } from '../declarations'
import { type Embed, embedRelation } from './embed-shape'

export type ArchiveView = 'active' | 'archived' | 'all'

export interface ArchiveOptions {
  /** Which rows are shown; live ones unless this or one of the next two says otherwise. */
  readonly archived?: ArchiveView
  readonly includeArchived?: boolean
  readonly includeDeleted?: boolean
}

/** By the letters that the embed maps use. */
const STATE_COLUMNS = { d: 'deleted_at', a: 'archived_at', f: 'is_archived' } as const
type StateColumn = (typeof STATE_COLUMNS)[keyof typeof STATE_COLUMNS]

function stateColumns({ softDelete, archive }: AnyTable): StateColumn[] {
  const columns: StateColumn[] = softDelete ? ['deleted_at'] : []
  return archive ? [...columns, archive === 'archived_at' ? archive : 'is_archived'] : columns
}

export const hasStateColumn = (table: AnyTable) => stateColumns(table).length > 0

function live<Query extends Filters>(query: Query, columns: readonly StateColumn[], prefix = ''): Query {
  return columns.reduce(
    // "Not true", because a flag that is null counts as live.
    (rows, column) =>
      column === 'is_archived' ? rows.not(prefix + column, 'is', true) : rows.is(prefix + column, null),
    query,
  )
}

/** The query with only the rows that the options' view shows. With an embed, await `ensureEmbedArchive` first. */
export function shown<Query extends Filters>(
  query: Query,
  table: AnyTable,
  options: ArchiveOptions & { readonly embed?: Embed } = {},
): Query {
  const columns = stateColumns(table)
  switch (options.archived ?? (options.includeArchived || options.includeDeleted ? 'all' : 'active')) {
    case 'all':
      return query
    case 'archived': {
      const conditions = columns.map((column) => `${column}.${column === 'is_archived' ? 'is.true' : 'not.is.null'}`)
      return conditions.length > 0 ? query.or(conditions.join(',')) : query
    }
    case 'active':
      return liveEmbeds(live(query, columns), options.embed, table)
  }
}

// The maps grow with the database, and most reads have no embed.
const embedMaps = lazyModule(() => import('../../tables/embed-maps.generated'))

const namesEmbeds = (embed: Embed | undefined): embed is Embed => Object.keys(embed ?? {}).length > 0

export async function ensureEmbedArchive(embed: Embed | undefined): Promise<void> {
  if (namesEmbeds(embed)) await embedMaps.load()
}

/** Hides the archived rows of each embed that brings many. The one row that a parent points at always comes. */
function liveEmbeds<Query extends Filters>(query: Query, embed: Embed | undefined, parent: AnyTable): Query {
  if (!namesEmbeds(embed)) return query
  const maps = embedMaps.loaded
  if (!maps) {
    throw new Error(
      'embed archive map not loaded: a read door with an embed must await ensureEmbedArchive(embed) before shown()',
    )
  }
  return Object.entries(embed).reduce((rows, [key, expression]) => {
    const relation = embedRelation(expression) ?? ''
    if (maps.EMBED_CARDINALITY.get(`${qualified(parent)}>${relation}`) !== 'n') return rows
    const codes = maps.EMBED_ARCHIVE_STATES.get(relation) ?? ''
    const columns = Object.entries(STATE_COLUMNS).flatMap(([code, column]) => (codes.includes(code) ? [column] : []))
    return live(rows, columns, `${key}.`)
  }, query)
}

/** What an archive or a restore writes: the same state into every state column. */
export function archiveValues(table: AnyTable, restoring = false): AnyRow {
  const time = restoring ? null : new Date().toISOString()
  return Object.fromEntries(stateColumns(table).map((column) => [column, column === 'is_archived' ? !restoring : time]))
}

/** A visitor without a grant on `deleted_at` cannot filter by it. The database hides deleted rows from visitors itself. */
export function shownTable(db: Db, table: AnyTable): AnyTable {
  const cannotFilter = table.softDelete && table.anonColumns?.includes('deleted_at') === false && isKnownSignedOut(db)
  return cannotFilter ? { ...table, softDelete: false } : table
}
