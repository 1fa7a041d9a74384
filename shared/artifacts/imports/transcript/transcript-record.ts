import {
  answered,
  type Db,
  insert,
  organizationOfWrite,
  read,
  type SaveOrganization,
  type TableDoor,
} from '@quendal/data'
import { withoutUnseenTexts } from '@quendal/kit/unseen-text'
import { lastSecondOf, type TranscriptSegment, wordCountOf } from '../../transcript/transcript-segment'

/** What the application gives the import of a transcript. */
export interface TranscriptsHost {
  readonly db: Db
  readonly organization?: SaveOrganization
  /** The signed-in person's id. Throws when there is none. */
  person(): string | Promise<string>
}

/** A stored transcript, with only the fields that are read here. */
interface TranscriptRow {
  readonly id: string
  readonly title: string
}

const TRANSCRIPTS: TableDoor<TranscriptRow, Readonly<Record<string, unknown>>> = {
  schema: 'transcripts',
  name: 'transcripts',
  kind: 'table',
  type: 'entity',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: true,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'organization',
  realtime: true,
  createdBy: true,
  anonRead: false,
}

interface NewTranscript {
  /** A transcript that is sent again under the same id, as after a lost answer, is stored once. */
  readonly id: string
  readonly title: string
  readonly description: string
  readonly segments: readonly TranscriptSegment[]
  readonly folderName: string
  readonly sourceType: string
}

const transcriptStats = (segments: readonly TranscriptSegment[]) => ({
  duration: lastSecondOf(segments),
  wordCount: wordCountOf(segments),
  segmentCount: segments.length,
  speakers: [...new Set(segments.flatMap(({ speaker }) => speaker || []))],
})

const THERE_ALREADY = '23505'

const NOTHING_STORED = {
  message: 'JSON object requested, multiple (or no) rows returned',
  code: 'PGRST116',
  details: 'The result contains 0 rows',
  hint: null,
}

/** Stores the transcript, and answers its row. It throws what the database or the choice of organization refuses. */
export async function createTranscriptRecord(
  { db, organization, person }: TranscriptsHost,
  transcript: NewTranscript,
  signal?: AbortSignal,
): Promise<TranscriptRow> {
  // An answer can hold letters that nobody sees, and others get to read what is stored.
  const { id, title, description, segments, folderName, sourceType } = withoutUnseenTexts(transcript)
  const row = {
    id,
    created_by: await person(),
    title: title || 'New Transcript',
    description,
    segments,
    metadata: transcriptStats(segments),
    audio_file_path: null,
    video_file_path: null,
    source_type: sourceType || 'other',
    tags: [],
    folder_name: folderName || 'Transcripts',
    organization_id: await organizationOfWrite(db, organization, null, 'transcripts'),
  }
  signal?.throwIfAborted()
  const { data, error } = await answered(() => insert(db, TRANSCRIPTS, row, { signal }))
  if (error?.code === THERE_ALREADY) {
    const stored = await read(db, TRANSCRIPTS, id)
    if (stored) return stored
  }
  if (error) {
    console.error('Error creating transcript:', error)
    throw error
  }
  if (!data) throw NOTHING_STORED
  return data
}

export const transcriptProcessorPath = (id: string): string => `/transcripts/processor?focus=${encodeURIComponent(id)}`
