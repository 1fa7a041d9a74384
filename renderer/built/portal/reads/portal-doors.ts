import type { Db } from '@quendal/data'
import { filledOr, recordOf, recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { io_comments, portal_me, portal_record_files, read_records } from '@quendal/data/tables/custom.generated'
import type { RecordDocument } from '../record-words/shown-field'
import { answeringCall, type DoorCaller } from './door-refusal'
import { type PortalMe, parsePortalMe } from './membership'

/** A row of a table as its client gets it. `_hidden` in its document names the fields withheld from them. */
export interface PortalRow {
  readonly id: string
  readonly document: RecordDocument
}

export interface PortalFile {
  readonly file_id: string
  readonly name: string
  readonly record_id: string
  readonly field_key: string | null
}

export interface PortalComment {
  readonly id: string
  readonly body: string
  readonly created_at: string
  readonly created_by: string | null
}

const ROWS_LIMIT = 200
/** Whoever works for the organization too may read very many rows, of which few are theirs. */
const MOST_ROWS = 5000

/** Several parts of a page read the same tables. While one of them waits for an answer, it serves the others too. */
export const SHARED_READ = { read: true }

export const readPortalMe = async (db: Db, ask: DoorCaller = answeringCall): Promise<PortalMe> =>
  parsePortalMe(await ask(db, portal_me, {}))

const asked = new WeakMap<Db, Promise<PortalMe>>()

/** The same for all parts of a page, which ask over one connection. A failure is not kept. */
export function readPortalMeOnce(db: Db): Promise<PortalMe> {
  const reading = asked.get(db) ?? readPortalMe(db)
  asked.set(db, reading)
  reading.catch(() => asked.delete(db))
  return reading
}

interface RowsOptions {
  readonly limit?: number
  readonly offset?: number
  readonly ask?: DoorCaller
}

async function readRows(
  db: Db,
  organizationId: string,
  tableId: string,
  { limit = ROWS_LIMIT, offset = 0, ask = answeringCall }: RowsOptions,
): Promise<readonly Stored[]> {
  const args = {
    p_organization_id: organizationId,
    p_table_id: tableId,
    p_by_id: false,
    p_limit: limit,
    p_offset: offset,
  }
  return recordsOf(await ask(db, read_records, args, SHARED_READ))
}

const portalRow = ({ id, document, locked }: Stored): PortalRow[] =>
  typeof id === 'string' && locked !== true ? [{ id, document: recordOf(document) }] : []

export const readTableRecords = async (
  db: Db,
  organizationId: string,
  tableId: string,
  options: RowsOptions = {},
): Promise<PortalRow[]> => (await readRows(db, organizationId, tableId, options)).flatMap(portalRow)

/** Page after page: an unpaid bill may lie behind many others. */
export async function readAllTableRecords(
  db: Db,
  organizationId: string,
  tableId: string,
  ask: DoorCaller,
): Promise<PortalRow[]> {
  // A row that comes meanwhile moves another one to the next page.
  const rows = new Map<string, PortalRow>()
  for (let offset = 0; offset < MOST_ROWS; offset += ROWS_LIMIT) {
    const page = await readRows(db, organizationId, tableId, { offset, ask })
    for (const row of page.flatMap(portalRow)) rows.set(row.id, row)
    if (page.length < ROWS_LIMIT) break
  }
  return [...rows.values()]
}

interface FilesAsked {
  readonly organization_id: string
  readonly portal_id: string
}

/** The files on these rows. Without any row, nothing is asked. */
export async function readPortalRecordFiles(
  db: Db,
  { organization_id, portal_id }: FilesAsked,
  recordIds: readonly string[],
  ask: DoorCaller = answeringCall,
): Promise<PortalFile[]> {
  if (recordIds.length === 0) return []
  const files = await ask(db, portal_record_files, {
    p_organization_id: organization_id,
    p_portal_id: portal_id,
    p_record_ids: recordIds,
  })
  return recordsOf(files).flatMap(({ file_id, name, record_id, field_key }) =>
    typeof file_id === 'string' && typeof record_id === 'string'
      ? [{ file_id, name: textOr(name, '').trim(), record_id, field_key: filledOr(field_key, null) }]
      : [],
  )
}

const byTime = (one: PortalComment, other: PortalComment) =>
  one.created_at < other.created_at ? -1 : Number(one.created_at > other.created_at)

/** A row's thread, the oldest comment first. */
export async function readRecordComments(
  db: Db,
  organizationId: string,
  recordId: string,
  ask: DoorCaller = answeringCall,
): Promise<PortalComment[]> {
  const comments = await ask(db, io_comments, {
    p_organization_id: organizationId,
    p_record_id: recordId,
    p_include_resolved: true,
  })
  return recordsOf(comments)
    .flatMap(({ id, body, created_at, created_by }) =>
      typeof id === 'string'
        ? [{ id, body: textOr(body, ''), created_at: textOr(created_at, ''), created_by: filledOr(created_by, null) }]
        : [],
    )
    .sort(byTime)
}
