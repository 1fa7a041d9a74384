import type { Db } from '@quendal/data'
import { mapLimit } from '@quendal/data/doors/reads/map-limit'
import { messageOf } from '@quendal/kit/message-of'
import { type PortalMe, type PortalMembership, type PortalTable, pickPortals } from './membership'
import { namesHer } from './names-her'
import {
  type PortalComment,
  type PortalFile,
  type PortalRow,
  readPortalMeOnce,
  readPortalRecordFiles,
  readRecordComments,
  readTableRecords,
} from './portal-doors'

export interface PortalHomeSummary {
  readonly forms: readonly { readonly title: string; readonly slug: string; readonly formId: string }[]
  readonly uploads: readonly {
    readonly name: string
    readonly fileId: string
    readonly slug: string
    readonly recordId: string
    readonly table: string
  }[]
  readonly messages: readonly {
    readonly id: string
    readonly body: string
    readonly at: string
    /** They wrote it themselves. */
    readonly mine: boolean
    readonly slug: string
    readonly recordId: string
    readonly table: string
  }[]
}

export interface PortalHomeReader {
  me(): Promise<PortalMe>
  records(organizationId: string, tableId: string, limit: number): Promise<PortalRow[]>
  files(portal: PortalMembership, recordIds: readonly string[]): Promise<PortalFile[]>
  comments(organizationId: string, recordId: string): Promise<PortalComment[]>
}

const ROWS_PER_TABLE = 25
const THREADS_AT_ONCE = 6
const LATEST_MESSAGES = 5

export const portalHomeReader = (db: Db): PortalHomeReader => ({
  me: () => readPortalMeOnce(db),
  records: (organizationId, tableId, limit) => readTableRecords(db, organizationId, tableId, { limit }),
  files: (portal, recordIds) => readPortalRecordFiles(db, portal, recordIds),
  comments: (organizationId, recordId) => readRecordComments(db, organizationId, recordId),
})

/** What the summary is made of, for one table of one portal. */
interface HomeTableRead {
  readonly portal: PortalMembership
  readonly table: PortalTable
  readonly files: readonly PortalFile[]
  readonly comments: readonly (PortalComment & { readonly recordId: string })[]
}

async function orNone<Item>(what: string, reading: Promise<Item[]>): Promise<Item[]> {
  try {
    return await reading
  } catch (failure) {
    console.error(`[portal home] ${what} could not be read`, messageOf(failure))
    return []
  }
}

/** What waits for the person in their portals of the organization; null when they have none there. */
export async function readPortalHome(
  reader: PortalHomeReader,
  organizationId: string,
  userId: string | null,
): Promise<PortalHomeSummary | null> {
  const portals = pickPortals((await reader.me()).portals, organizationId)
  if (portals.length === 0) return null

  const tables = await Promise.all(
    portals.flatMap((portal) =>
      portal.tables.map(async (table) => {
        const rows = await orNone('her rows', reader.records(organizationId, table.table_id, ROWS_PER_TABLE))
        return { portal, table, recordIds: rows.filter((row) => namesHer(row, table, portal)).map(({ id }) => id) }
      }),
    ),
  )
  const discussed = tables.flatMap(({ table, recordIds }) => (table.comments ? recordIds : []))
  const [files, threads] = await Promise.all([
    Promise.all(
      tables.map(({ portal, recordIds }) => orNone('the files on her rows', reader.files(portal, recordIds))),
    ),
    // The engine opens few connections, and the rest of the page needs some of them.
    mapLimit([...new Set(discussed)], THREADS_AT_ONCE, async (recordId) => {
      const comments = await orNone('a thread on her row', reader.comments(organizationId, recordId))
      return comments.map((comment) => ({ ...comment, recordId }))
    }),
  ])
  const comments = Map.groupBy(threads.flat(), ({ recordId }) => recordId)
  const reads = tables.map(({ portal, table, recordIds }, index) => ({
    portal,
    table,
    files: files[index] ?? [],
    comments: table.comments ? recordIds.flatMap((id) => comments.get(id) ?? []) : [],
  }))
  return summarizePortalHome(portals, reads, userId)
}

const firstOfEach = <Item>(items: readonly Item[], idOf: (item: Item) => string): Item[] =>
  [...Map.groupBy(items, idOf).values()].flatMap((group) => group.slice(0, 1))

const latestFirst = (one: { readonly at: string }, other: { readonly at: string }) =>
  one.at < other.at ? 1 : -Number(one.at > other.at)

function summarizePortalHome(
  portals: readonly PortalMembership[],
  reads: readonly HomeTableRead[],
  userId: string | null,
): PortalHomeSummary {
  const forms = portals.flatMap(({ slug, forms }) =>
    forms
      .toSorted((one, other) => one.order - other.order)
      .map(({ form_id, label, title }) => ({ title: label ?? title, slug, formId: form_id })),
  )
  const uploads = reads.flatMap(({ portal, table, files }) =>
    files.map(({ name, file_id, record_id }) => ({
      name: name.trim() || 'File',
      fileId: file_id,
      slug: portal.slug,
      recordId: record_id,
      table: table.name,
    })),
  )
  const messages = reads.flatMap(({ portal, table, comments }) =>
    comments.flatMap(({ id, body, created_at, created_by, recordId }) =>
      body.trim()
        ? [
            {
              id,
              body: body.trim(),
              at: created_at,
              mine: userId !== null && created_by === userId,
              slug: portal.slug,
              recordId,
              table: table.name,
            },
          ]
        : [],
    ),
  )
  return {
    forms: firstOfEach(forms, ({ formId }) => formId),
    uploads: firstOfEach(uploads, ({ fileId }) => fileId),
    // Two portals may show the same row.
    messages: firstOfEach(messages, ({ id }) => id)
      .sort(latestFirst)
      .slice(0, LATEST_MESSAGES),
  }
}
