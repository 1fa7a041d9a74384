import { mapData, success } from '@quendal/data/results'
import { numberOr, type Stored } from '@quendal/data/stored-values'
import type { RecordsError, RecordsResult } from '@quendal/data/types'
import { type SplitDocument, splitDocument } from '../../documents'
import type { AccessLevel } from '../../values/access-level'
import type { ClientCore } from '../core'
import { findFirst, type InOrganization } from '../fan-out'

export interface OfRecord {
  readonly record_id: string
}

interface RecordReadInput extends OfRecord, InOrganization {
  readonly withComputed?: boolean
  readonly withVersion?: boolean
}

export interface RecordRead extends OfRecord, SplitDocument {
  /** The computed values, each with where it comes from. Empty unless `withComputed` is set. */
  readonly computed: readonly Stored[]
  readonly computedUnavailable: RecordsError | null
  /** Present when `withVersion` is set; null when it is not known. */
  readonly version?: number | null
}

export interface RecordHeader {
  readonly id: string
  readonly version: number
  readonly created_at: string
  /** The signed-in person made it. */
  readonly mine: boolean
  readonly deleted_at: string | null
}

async function readHere(core: ClientCore, input: RecordReadInput): Promise<RecordsResult<RecordRead>> {
  const { record_id, withComputed, withVersion } = input
  const args = { p_record_id: record_id }
  const [read, headers] = await Promise.all([
    core.ask('read_record', args, 'recordRead'),
    withVersion ? core.askRows('record_headers', { p_ids: [record_id] }, 'recordRead.version') : undefined,
  ])
  const stored = core.recordOf(read, 'recordRead')
  if (!stored.ok) return stored
  const header = headers?.ok ? headers.data.find(({ id }) => id === record_id) : undefined
  const computed = withComputed ? await core.askRows('computed_provenance', args, 'recordRead.computed') : success([])
  return success({
    record_id,
    ...splitDocument(stored.data),
    computed: computed.ok ? computed.data : [],
    computedUnavailable: computed.ok ? null : computed.error,
    ...(withVersion && { version: numberOr(header?.version, null) }),
  })
}

export const recordRead = (core: ClientCore, input: RecordReadInput) =>
  findFirst(core, { id: input.record_id, named: input.organization_id }, (here) => readHere(here, input))

type OfIds = { readonly ids: readonly string[] }

export const recordHeaders = (core: ClientCore, { ids }: OfIds) =>
  core.ask<RecordHeader[]>('record_headers', { p_ids: ids }, 'recordHeaders')

/** Of records and tables, in the order of the ids. Null where the person has no access. */
export const myLevels = (core: ClientCore, { ids }: OfIds) =>
  core.ask<{ id: string; level: AccessLevel | null }[]>('my_levels', { p_type: 'record', p_ids: ids }, 'myLevels')

export interface Revision extends SplitDocument {
  readonly version: number
  readonly written_at: unknown
  readonly written_by: unknown
}

/** Newest first, the present state among them. */
export async function revisions(core: ClientCore, { record_id }: OfRecord): Promise<RecordsResult<Revision[]>> {
  return mapData(await core.askRows('record_history', { p_record_id: record_id }, 'revisions'), (rows) =>
    rows.map(({ version, written_at, written_by, document }) => ({
      version: numberOr(version, 0),
      written_at,
      written_by,
      ...splitDocument(document),
    })),
  )
}

/** Each value with the version in which it was last changed, by field key. */
export const recordValuesVersioned = (core: ClientCore, { record_id }: OfRecord) =>
  core.ask<Record<string, { value: unknown; version: number }>>(
    'record_values_versioned',
    { p_record_id: record_id },
    'recordRead',
  )
