// Columns that go nowhere yet become new fields of the table.
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { RecordsClient } from '@quendal/records'
import { fieldKeysOf } from '../table-declaration'
import { fieldLabel } from '../typed-values'
import { kindOfPlanType, kindSpec } from './column-kinds'
import { done, type ImportJob, type JobReport, Refused } from './import-job'
import type { ImportRow, Mapping, PlanColumn } from './plan'
import { valuesIn } from './title-column'

const COLUMNS_PER_CALL = 20
const SAMPLES_PER_COLUMN = 20

/** Rows that show the store some values of each column. */
export function sampleRows(
  rows: readonly ImportRow[],
  headers: readonly string[],
  most = SAMPLES_PER_COLUMN,
): ImportRow[] {
  const wanted = new Map(headers.map((header) => [header, most]))
  const samples: Record<string, string>[] = []
  for (const row of rows) {
    if (wanted.size === 0) break
    const sample: [string, string][] = []
    for (const [header, left] of wanted) {
      const text = row[header] ?? ''
      if (text.trim() === '') continue
      sample.push([header, text])
      if (left === 1) wanted.delete(header)
      else wanted.set(header, left - 1)
    }
    if (sample.length > 0) samples.push(Object.fromEntries(sample))
  }
  const empty = Object.fromEntries(headers.map((header) => [header, '']))
  return [{ ...empty, ...samples[0] }, ...samples.slice(1)]
}

/** Answers where each column goes. */
export async function declareColumns(client: RecordsClient, job: ImportJob, report: JobReport): Promise<Mapping> {
  let mapping = job.mapping
  if (!job.creates) return mapping
  const table_id = job.facts.tableId
  const { rows } = job.arranged
  let open = job.columns.filter(({ header }) => !Object.hasOwn(mapping, header) && !job.leftOut.has(header))
  const map = (more: Mapping) => {
    mapping = { ...mapping, ...more }
    report.mapped(mapping)
  }
  if (open.length > 0) {
    report.phase('declaring')
    const fields = await done(client.fields({ table_id, recordType: '*' }))
    const keys = fields.map(({ key }) => key)
    // A former try whose answer was lost may have made some of them.
    const since = new Map(
      fields.flatMap((field) => (job.knownKeys.includes(field.key) ? [] : [[fieldLabel(field), field.key] as const])),
    )
    const made = open.flatMap(({ header, label }) => {
      const key = since.get(label)
      return key === undefined ? [] : [[header, key] as const]
    })
    if (made.length > 0) map(Object.fromEntries(made))
    open = open.filter(({ header }) => !Object.hasOwn(mapping, header))
    const isOwnKind = ({ header, type }: PlanColumn) => {
      const kind = job.kinds.get(header)
      return !kind || kind === kindOfPlanType(type)
    }
    for (const column of open.filter((one) => !isOwnKind(one))) {
      const { header, label, fieldKey } = column
      const key = fieldKey ?? fieldKeysOf([label], keys)[0] ?? header
      const spec = { label, key, ...kindSpec(job.kinds.get(header) ?? 'text', column, valuesIn(rows, header)) }
      await done(client.fieldDeclare({ table_id, spec }))
      keys.push(key)
      map({ [header]: key })
    }

    const rest = open.filter(isOwnKind).map(({ header }) => header)
    const added: Readonly<Record<string, unknown>>[] = []
    for (let start = 0; start < rest.length; start += COLUMNS_PER_CALL) {
      const samples = sampleRows(rows, rest.slice(start, start + COLUMNS_PER_CALL))
      const declared = await client.importDeclareColumns({ table_id, rows: samples, mapping })
      if (declared.ok) {
        added.push(...declared.data.columns_added)
        map(declared.data.mapping)
      }
      report.columnsAdded(added)
      if (!declared.ok) throw new Refused(declared.error)
    }
  }
  await orderFields(client, job, mapping)
  return mapping
}

/** Puts the table's fields in the order of the file. It only looks nicer, so a failure is passed over. */
async function orderFields(client: RecordsClient, { facts, columns, leftOut }: ImportJob, mapping: Mapping) {
  const keys = columns.flatMap(({ header }) => (leftOut.has(header) ? [] : (mapping[header] ?? [])))
  const read = await client.fields({ table_id: facts.tableId, recordType: '*' })
  if (!read.ok) return
  const places = new Map(read.data.map((field) => [field.key, field]))
  const fields = [...new Set(keys)].flatMap((key) => places.get(key) ?? [])
  const sorts = fields.map(({ sort }) => sort).filter(isFiniteNumber)
  if (sorts.length === fields.length && sorts.every((sort, index) => index === 0 || sort >= (sorts[index - 1] ?? sort)))
    return
  sorts.sort((one, other) => one - other)
  for (const [index, field] of fields.entries()) {
    const sort = sorts[index] ?? 10 * (index + 1)
    if (sort !== field.sort) await client.fieldUpdate({ field_id: field.id, patch: { sort } })
  }
}
