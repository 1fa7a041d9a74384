import type { Db } from '@quendal/data'
import { numberOr, recordOf, recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { applicable_fields } from '@quendal/data/tables/custom.generated'
import { type FieldFormat, fieldFormatOf } from '@quendal/design-system/value-formats'
import { isValidTimeZone } from '@quendal/kit/format-time'
import type { ShownField } from '../record-words/shown-field'
import { answeringCall, type DoorCaller } from './door-refusal'
import type { PortalMembership, PortalTable } from './membership'
import { namesHer } from './names-her'
import {
  type PortalFile,
  type PortalRow,
  readAllTableRecords,
  readPortalRecordFiles,
  SHARED_READ,
} from './portal-doors'

/** A field of a table, before a portal chooses among them. */
interface ApplicableField {
  readonly key: string
  readonly label: string
  readonly type: string
  readonly sort: number
  readonly format: FieldFormat | null
  readonly declared?: Stored
  readonly textOf?: ShownField['textOf']
}

/** How the organization's own lists show their fields. */
export interface TableFormats {
  /** For a field that names no format itself. */
  formatOf(field: Stored): FieldFormat | null | undefined
  /** The text of a value that no format covers; nothing for all others. */
  textOf(field: Stored, value: unknown): string | undefined
}

const USUAL_SORT = 100

function readField(field: Stored, formats: TableFormats | undefined): ApplicableField[] {
  const { key, label, type, sort, metadata } = field
  if (typeof key !== 'string' || !key) return []
  return [
    {
      key,
      label: textOr(label, '').trim() ? textOr(label, key) : key,
      type: textOr(type, 'text'),
      sort: numberOr(sort, USUAL_SORT),
      format: fieldFormatOf(metadata) ?? fieldFormatOf(field) ?? formats?.formatOf(field) ?? null,
      ...(formats && { declared: field, textOf: (value) => formats.textOf(field, value) }),
    },
  ]
}

export async function readApplicableFields(
  db: Db,
  organizationId: string,
  tableId: string,
  ask: DoorCaller = answeringCall,
  formats?: TableFormats,
): Promise<ApplicableField[]> {
  const args = { p_organization_id: organizationId, p_table_id: tableId }
  const rows = await ask(db, applicable_fields, args, SHARED_READ)
  return recordsOf(rows).flatMap(({ data }) => readField(recordOf(data), formats))
}

type FieldChoice = Pick<PortalTable, 'visible_fields' | 'editable_fields'>

/** The fields that the portal shows, in the table's order. Those that the table does not know come last. */
export function shownFields(
  fields: readonly ApplicableField[],
  { visible_fields, editable_fields }: FieldChoice,
  zone: string | null,
): ShownField[] {
  // A name that the engine does not know would throw wherever a date is written.
  const knownZone = zone !== null && isValidTimeZone(zone) ? zone : null
  const byKey = new Map(fields.map((field, index) => [field.key, { field, index }]))
  const place = (key: string) => byKey.get(key)?.index ?? fields.length
  return visible_fields
    .toSorted((one, other) => place(one) - place(other))
    .map((key) => {
      const { label = key, type = 'text', format = null, declared, textOf } = byKey.get(key)?.field ?? {}
      const editable = editable_fields.includes(key)
      return { key, label, type, format, editable, zone: knownZone, ...(declared && { declared, textOf }) }
    })
}

export interface PortalTableReader {
  shown(portal: PortalMembership, table: FieldChoice & Pick<PortalTable, 'table_id'>): Promise<ShownField[]>
  hers(portal: PortalMembership, table: PortalTable): Promise<PortalRow[]>
  files(portal: PortalMembership, recordIds: readonly string[]): Promise<PortalFile[]>
}

export const portalTableReader = (
  db: Db,
  zoneOf: (organizationId: string) => string | null | Promise<string | null>,
  ask: DoorCaller = answeringCall,
  formats?: TableFormats,
): PortalTableReader => ({
  async shown({ organization_id }, table) {
    const [fields, zone] = await Promise.all([
      readApplicableFields(db, organization_id, table.table_id, ask, formats),
      zoneOf(organization_id),
    ])
    return shownFields(fields, table, zone)
  },
  async hers(portal, table) {
    const rows = await readAllTableRecords(db, portal.organization_id, table.table_id, ask)
    return rows.filter((row) => namesHer(row, table, portal))
  },
  files: (portal, recordIds) => readPortalRecordFiles(db, portal, recordIds, ask),
})

/** One table of a portal as its client sees it. */
export interface PortalTableRead {
  /** `records` are only those that match the person's search. */
  readonly isSearched?: boolean
  readonly table: PortalTable
  readonly fields: readonly ShownField[]
  readonly records: readonly PortalRow[]
  /** Those that lie in shown fields. */
  readonly files: readonly PortalFile[]
}

export async function readPortalTable(
  reader: PortalTableReader,
  portal: PortalMembership,
  table: PortalTable,
): Promise<PortalTableRead> {
  const [fields, records] = await Promise.all([reader.shown(portal, table), reader.hers(portal, table)])
  const files = await reader.files(
    portal,
    records.map(({ id }) => id),
  )
  const shown = new Set(fields.map(({ key }) => key))
  return { table, fields, records, files: files.filter(({ field_key }) => field_key !== null && shown.has(field_key)) }
}
