import { type AppletResult, appletRefusal } from '@quendal/applets/contract'
import { recordRelationAddress } from '@quendal/content-ir/addresses'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { FoundRecord, RecordSaver } from '../host/ports'

/** Records are added to a table, or one record is changed. */
export type RecordTarget = { readonly tableId: string } | { readonly recordId: string }

type Row = Readonly<Record<string, unknown>>

/** The value's members as fields. Those that begin with an underscore say what the value is. */
function rowOf(value: unknown): Row | undefined {
  const fields = isRecord(value) ? Object.entries(value).filter(([name]) => !name.startsWith('_')) : []
  return fields.length > 0 ? Object.fromEntries(fields) : undefined
}

const isRow = (row: Row | undefined): row is Row => row !== undefined

/** Answers the address of the record, or those of a list's. The label stands in quotes. */
export async function saveResultAsRecords(
  records: RecordSaver,
  target: RecordTarget,
  value: unknown,
  label: string,
  found?: FoundRecord,
): Promise<AppletResult> {
  if (value === undefined || value === null) {
    return appletRefusal('into_pending', `${label} has no result yet, so nothing was saved as a record.`)
  }
  const rows = [value].flat().map(rowOf)
  if (rows.length === 0 || !rows.every(isRow)) {
    const message = `${label} answered with something that isn't a row, so it can't be saved as a record.`
    return appletRefusal('into_not_a_row', message)
  }
  const refused = (message: string) => appletRefusal('into_refused', message)
  try {
    if ('tableId' in target) {
      const answer = await records.create(target.tableId, rows)
      if ('message' in answer) return refused(answer.message)
      const addresses = answer.ids.map((id) => recordRelationAddress(id, target.tableId))
      return { ok: true, data: Array.isArray(value) ? addresses : addresses[0] }
    }
    const [row, ...others] = rows
    if (!row || others.length > 0) {
      return appletRefusal('into_not_a_row', `${label} answered with ${rows.length} rows; one record takes one.`)
    }
    const answer = await records.update(target.recordId, row, found)
    return 'message' in answer ? refused(answer.message) : { ok: true, data: recordRelationAddress(target.recordId) }
  } catch (failure) {
    return refused(textFieldOf(failure, 'message') || 'The record could not be saved.')
  }
}
