import { type Db, dbOverHost, listAll, platform } from '@quendal/data'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { annotationsDb, annotationsHasSession, annotationsUserId } from '../host/annotation-access'
import { sidecarErrorOf } from '../host/failure-sentences'
import { type AnnotationAuthor, type AnnotationSource, anchorsOf, type PrivateNote, type RecordLink } from './items'

const NOTE_ROLE = 'annotates'
const LINK_ROLE = 'references'

const EDGE_COLUMNS = ['id', 'source_type', 'source_id', 'role', 'metadata', 'created_at'] as const
const ANCHOR_COLUMNS = ['association_id', 'payload', 'created_by'] as const
const NOTE_COLUMNS = ['id', 'body', 'created_at', 'created_by'] as const

export type EdgeRow = Pick<platform.AssociationsRow, (typeof EDGE_COLUMNS)[number]>
export type AnchorRow = Pick<platform.AssociationAnchorsRow, (typeof ANCHOR_COLUMNS)[number]>
export type NoteRow = Pick<platform.NoteDocumentsRow, (typeof NOTE_COLUMNS)[number]>
type AnchorRows = ReadonlyMap<string, AnchorRow>

/** The titles of records of one type, by their ids. */
export type TitlesLookup = (entityType: string, ids: readonly string[]) => Promise<ReadonlyMap<string, string>>

const nothingFound = { highlights: [], links: [] }

const isNote = ({ role, source_type: type }: EdgeRow) => role === NOTE_ROLE && type === 'document'

/** The edge's anchors; where it has none, it is about the whole record. */
const placesOf = (edge: EdgeRow, anchors: AnchorRows) => {
  const found = anchorsOf(anchors.get(edge.id)?.payload)
  return found.length > 0 ? found : [null]
}

/** The person's own highlights and notes; those of others aren't theirs to see. */
export function privateNotesOf(
  edges: readonly EdgeRow[],
  anchors: AnchorRows,
  notes: readonly NoteRow[],
  userId: string | null,
): PrivateNote[] {
  const own = new Map(notes.filter((note) => note.created_by === userId).map((note) => [note.id, note]))
  return edges.filter(isNote).flatMap((edge) => {
    const note = own.get(edge.source_id)
    if (!note) return []
    return placesOf(edge, anchors).map(
      (anchor): PrivateNote => ({
        key: `highlight:${edge.id}:${anchor?.start ?? 'doc'}`,
        kind: anchor ? 'highlight' : 'note',
        saveState: 'confirmed',
        anchor,
        author: { id: userId, name: 'You', picture: null },
        mine: true,
        createdAt: note.created_at || edge.created_at,
        body: stringOrEmpty(note.body).trim(),
        replies: [],
        color: (isRecord(edge.metadata) && stringOrEmpty(edge.metadata.color)) || null,
        annotationDocumentId: note.id,
        edgeId: edge.id,
      }),
    )
  })
}

export function recordLinksOf(
  edges: readonly EdgeRow[],
  anchors: AnchorRows,
  titles: ReadonlyMap<string, ReadonlyMap<string, string>>,
  userId: string | null,
): RecordLink[] {
  return edges
    .filter(({ role }) => role === LINK_ROLE)
    .flatMap((edge) => {
      const { source_type: token, source_id: id } = edge
      const makerId = anchors.get(edge.id)?.created_by ?? null
      const mine = makerId !== null && makerId === userId
      const author: AnnotationAuthor | null =
        makerId === null ? null : { id: makerId, name: mine ? 'You' : 'A collaborator', picture: null }
      return placesOf(edge, anchors).map(
        (anchor): RecordLink => ({
          key: `link:${edge.id}${anchor ? `:${anchor.start}` : ''}`,
          kind: 'link',
          saveState: 'confirmed',
          anchor,
          author,
          mine,
          createdAt: edge.created_at,
          body: '',
          replies: [],
          edgeId: edge.id,
          link: { token, id, title: titles.get(token)?.get(id)?.trim() || 'Untitled' },
        }),
      )
    })
}

async function readEdges(db: Db, { token, id }: AnnotationSource) {
  try {
    const edges = await listAll(
      db,
      platform.associations,
      (rows) => rows.eq('target_type', token).eq('target_id', id).in('role', [NOTE_ROLE, LINK_ROLE]),
      { columns: EDGE_COLUMNS, orderBy: 'created_at' },
    )
    const ids = edges.map((edge) => edge.id)
    const anchors =
      ids.length === 0
        ? []
        : await listAll(db, platform.association_anchors, (rows) => rows.in('association_id', ids), {
            columns: ANCHOR_COLUMNS,
          })
    return { edges, anchors: new Map(anchors.map((row) => [row.association_id, row])) }
  } catch (failure) {
    throw sidecarErrorOf('loading highlights and links', failure)
  }
}

async function readNotes(db: Db, edges: readonly EdgeRow[]): Promise<NoteRow[]> {
  const ids = edges.filter(isNote).map((edge) => edge.source_id)
  if (ids.length === 0) return []
  try {
    return await listAll(db, platform.note_documents, (notes) => notes.in('id', ids), {
      columns: NOTE_COLUMNS,
      includeArchived: true,
    })
  } catch (failure) {
    throw sidecarErrorOf('loading your highlights', failure)
  }
}

/** Reads all titles with one request for each type of record. */
async function readTitles(edges: readonly EdgeRow[], titlesOf: TitlesLookup) {
  const byType = Map.groupBy(
    edges.filter(({ role }) => role === LINK_ROLE),
    (edge) => edge.source_type,
  )
  const answers = [...byType].map(async ([type, linked]) => {
    const ids = new Set(linked.map((edge) => edge.source_id))
    return [type, await titlesOf(type, [...ids])] as const
  })
  return new Map(await Promise.all(answers))
}

export async function readHighlightsAndLinks(
  source: AnnotationSource,
  titlesOf: TitlesLookup,
): Promise<{ highlights: PrivateNote[]; links: RecordLink[] }> {
  if (!(await annotationsHasSession())) return nothingFound
  const userId = annotationsUserId()
  const db = dbOverHost(await annotationsDb())
  const { edges, anchors } = await readEdges(db, source)
  const [notes, titles] = await Promise.all([readNotes(db, edges), readTitles(edges, titlesOf)])
  return {
    highlights: privateNotesOf(edges, anchors, notes, userId),
    links: recordLinksOf(edges, anchors, titles, userId),
  }
}
