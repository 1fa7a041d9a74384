/*
 * Reads a client's own row for their portal and settles which outcome the page gets.
 * readYourDetails first gives the answers that need no reading, then asks the reader for the
 * fields, the document and the version at once. The reader sends its own calls through one door
 * caller and puts a thrown DoorRefusal into words. A refused record thus becomes a result, while a
 * failure of the fields, or another failure of the record, rejects.
 */
import type { Db } from '@quendal/data'
import { recordsOf } from '@quendal/data/stored-values'
import { read_record, record_headers } from '@quendal/data/tables/custom.generated'
import { isRecord } from '@quendal/kit/unknown-value'
import type { RecordDocument, ShownField } from '../record-words/shown-field'
import { type DoorCaller, DoorRefusal, refusingCall } from './door-refusal'
import type { PortalMembership } from './membership'
import type { PortalTableReader } from './portal-table'
import { refusalWords } from './refusal-words'

/** The client's own record, as their portal shows it. */
export type YourDetails =
  | { readonly kind: 'preview' }
  | { readonly kind: 'refused'; readonly sentence: string }
  | {
      readonly kind: 'read'
      readonly fields: readonly ShownField[]
      readonly document: RecordDocument | null
      readonly editable: ReadonlySet<string>
      /** The one that a change must name; null when it is not known. */
      readonly version: number | null
    }

interface DetailsReader {
  shown: PortalTableReader['shown']
  record(organizationId: string, recordId: string): Promise<RecordDocument | null>
  version(organizationId: string, recordId: string): Promise<number | null>
  /** The words of a refusal; null for any other failure. */
  refusal(failure: unknown): string | null
}

export const detailsReader = (
  db: Db,
  shown: PortalTableReader['shown'],
  ask: DoorCaller = refusingCall,
): DetailsReader => ({
  shown,
  async record(organizationId, recordId) {
    const args = { p_organization_id: organizationId, p_record_id: recordId, p_by_id: false }
    const document = await ask(db, read_record, args)
    return isRecord(document) ? document : null
  },
  // Matches the header by id instead of taking the first one, so an empty answer or one about
  // another row gives null.
  async version(organizationId, recordId) {
    const headers = await ask(db, record_headers, { p_organization_id: organizationId, p_ids: [recordId] })
    const version = recordsOf(headers).find(({ id }) => id === recordId)?.version
    return typeof version === 'number' ? version : null
  },
  refusal: (failure) => (failure instanceof DoorRefusal ? refusalWords(failure) : null),
})

/** Null when the portal shows them nothing of their own record. As a preview, nothing is read. */
export async function readYourDetails(
  reader: DetailsReader,
  portal: PortalMembership,
  isPreview = false,
): Promise<YourDetails | null> {
  const { organization_id, client_row, client_record_id } = portal
  if (!client_row || client_row.visible_fields.length === 0) return null
  // The order of these checks counts: a preview needs visible fields but no record id, so a
  // membership without a linked record can still be previewed.
  if (isPreview) return { kind: 'preview' }
  if (client_record_id === null) return null

  // Catches around the record alone, not around Promise.all, so a refusal that `shown` throws is
  // not taken for a refusal of the record.
  async function recordOrRefusal(recordId: string) {
    try {
      return { document: await reader.record(organization_id, recordId) }
    } catch (failure) {
      const sentence = reader.refusal(failure)
      if (sentence === null) throw failure
      return { sentence }
    }
  }
  const editable = new Set(client_row.editable_fields)
  const [fields, record, version] = await Promise.all([
    reader.shown(portal, client_row),
    recordOrRefusal(client_record_id),
    // Without its version they still see their record.
    editable.size > 0 ? reader.version(organization_id, client_record_id).catch(() => null) : null,
  ])
  // Compared with undefined and not by truth, so that even an empty sentence counts as a refusal.
  if (record.sentence !== undefined) return { kind: 'refused', sentence: record.sentence }
  return { kind: 'read', fields, document: record.document, editable, version }
}
