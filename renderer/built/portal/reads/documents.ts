import { recordHeadline } from '../record-words/headline'
import type { PortalMembership } from './membership'
import type { PortalFile } from './portal-doors'
import type { PortalTableRead, PortalTableReader } from './portal-table'

/** A file of a client, under the words that name the row it lies on. */
export interface ClientDocument extends PortalFile {
  readonly headline: string
  readonly tableName: string
  /** It lies on their own record. */
  readonly own: boolean
}

export async function yourRecordFiles(
  readFiles: PortalTableReader['files'],
  portal: PortalMembership,
): Promise<ClientDocument[]> {
  const { client, client_record_id } = portal
  const files = client_record_id === null ? [] : await readFiles(portal, [client_record_id])
  return files.map((file) => ({ ...file, headline: client, tableName: 'Your record', own: true }))
}

/** The words that name a row among their other rows. */
export function tableRecordHeadline({ table, fields, records, files }: PortalTableRead, recordId: string): string {
  const record = records.find(({ id }) => id === recordId)
  if (!record) return table.name
  const fileName = files.find(({ record_id }) => record_id === recordId)?.name
  return recordHeadline(record.document, fields, { tableName: table.name, fileName }).text
}

export const tableFiles = (reads: readonly PortalTableRead[]): ClientDocument[] =>
  reads.flatMap((read) =>
    read.files.map((file) => ({
      ...file,
      headline: tableRecordHeadline(read, file.record_id),
      tableName: read.table.name,
      own: false,
    })),
  )
