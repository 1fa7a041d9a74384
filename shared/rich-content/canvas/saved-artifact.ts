import { call, type Db, type FunctionDoor, read, type TableDoor } from '@quendal/data'
import { getBlockStateDoors } from '@quendal/rich-content/blocks/state'

/** A saved version of an artifact, as far as it is read here. */
interface CanvasItem {
  readonly id: string
  readonly type: string
  readonly title?: string | null
  readonly content: unknown
  readonly version?: number | null
  /** Among the versions of the same item. */
  readonly chain_version?: number | null
  /** Null for the first version. */
  readonly parent_canvas_id?: string | null
  readonly user_id?: string | null
}

export interface SavedArtifactRow {
  readonly id: string
  readonly type: string
  readonly version: number
  /** As it is stored: a text, or a record that may hold `data`. */
  readonly content: unknown
  readonly title: string | null
}

const CANVAS_ITEMS: TableDoor<CanvasItem> = {
  schema: 'canvas',
  name: 'canvas_items',
  kind: 'table',
  type: 'entity',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: false,
  softDelete: true,
  archive: 'is_archived',
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'organization',
  realtime: false,
  createdBy: true,
  anonRead: true,
  anonColumns: [
    'id',
    'type',
    'content',
    'title',
    'description',
    'is_favorited',
    'is_archived',
    'tags',
    'session_id',
    'source_message_id',
    'task_id',
    'created_at',
    'updated_at',
    'last_accessed_at',
    'content_hash',
    'project_id',
    'conversation_id',
    'artifact_index',
    'version',
    'parent_canvas_id',
    'source_type',
    'external_system',
    'external_id',
    'deleted_at',
    'visibility',
    'source_system',
    'source_id',
    'shown_to',
    'published_to_web',
  ],
}

const VERSION_HISTORY: FunctionDoor<{ p_canvas_id: string }, readonly CanvasItem[] | null> = {
  schema: 'canvas',
  name: 'cx_canvas_get_version_history',
  roles: ['authenticated', 'service_role'],
  registered: false,
  returnsSet: true,
}

const chainVersionOf = ({ chain_version, version }: CanvasItem): number => chain_version ?? version ?? 1

const latestVersion = (items: readonly CanvasItem[]): CanvasItem | null =>
  items.reduce<CanvasItem | null>(
    (latest, item) => (latest && chainVersionOf(latest) >= chainVersionOf(item) ? latest : item),
    null,
  )

/** The versions by whoever made the first one: others may have saved copies of their own into the chain. */
function sameAuthorChain(items: readonly CanvasItem[], id?: string): readonly CanvasItem[] {
  const first = items.find(({ parent_canvas_id: parent }) => parent == null) ?? items.find((item) => item.id === id)
  const author = first?.user_id
  return author ? items.filter(({ user_id }) => user_id === author) : items
}

const rowOf = (item: CanvasItem): SavedArtifactRow => ({
  id: item.id,
  type: item.type,
  version: chainVersionOf(item),
  content: item.content,
  title: item.title ?? null,
})

export type SavedVersion = 'exact' | 'latest'

async function readItem(db: Db, id: string, resolve: SavedVersion): Promise<CanvasItem | null> {
  // An archived artifact is still shown where it was linked.
  if (resolve === 'exact') return read(db, CANVAS_ITEMS, id, { archived: 'all' })
  const versions = await call(db, VERSION_HISTORY, { p_canvas_id: id })
  return latestVersion(sameAuthorChain(versions ?? [], id))
}

/** The saved artifact; null when there is none, or none that this person may see. */
export async function readSavedArtifact(id: string, resolve: SavedVersion): Promise<SavedArtifactRow | null> {
  const db = await getBlockStateDoors()
  if (!db) throw new Error("This app can't read saved artifacts yet.")
  const item = await readItem(db, id, resolve)
  return item && rowOf(item)
}
