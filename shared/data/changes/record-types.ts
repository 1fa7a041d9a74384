// The catalogue of record types belongs to the records UI. That package stands on this one, so it registers it here.
import { globalSlot } from '@quendal/kit/global-slot'

type Known = string | null | undefined

export interface RecordTypes {
  /** May load the catalogue first. */
  recordTypeForTable(schema: string, table: string): Known | Promise<Known>
  archivedKindOf(recordType: string): Known
}

const bound = () => globalSlot<{ types?: RecordTypes }>('quendal.data.record-types', () => ({}))

/** Until this is called, no table has a record type and no record type an archived kind. */
export function bindRecordTypes(types: RecordTypes | undefined): void {
  bound().types = types
}

export const recordTypeForTable = async (schema: string, table: string) =>
  (await bound().types?.recordTypeForTable(schema, table)) ?? null

export const archivedKindOf = (recordType: string) => bound().types?.archivedKindOf(recordType) ?? null
