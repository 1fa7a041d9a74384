/*
 * Reads the field definitions of a table, together with its retired fields, the choices of a field
 * and the fields listed for a table map. The main path is fields: it reads the definitions,
 * filters and sorts them, and then follows lookups into other tables to attach the fields found
 * there. That walk calls itself for each table it reaches, carrying the path of tables behind it
 * so that it ends.
 */
import { slices } from '@quendal/data/doors/reads/long-lists'
import { joinedInTurn, mapData, success } from '@quendal/data/results'
import { distinctIds, filledOr, numberOr, recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import { isRelation, type RecordsResult, type TableField } from '@quendal/data/types'
import { isTableWideField } from '../../fields/record-types'
import type { ClientCore } from '../core'
import type { InOrganization } from '../fan-out'
import type { OfTable } from '../inputs'
import { ARCHIVE_SEARCH, archivedKernelRows, fieldKernelId } from './kernel'

/**
 * The starting table counts. From A through B to C, the fields of C are still listed, but the
 * lookups among them are not followed further.
 */
const MOST_TABLES_ON_PATH = 3
const TABLES_PER_CALL = 500

interface FieldsInput extends OfTable {
  /** `*` for the fields of every record type. Without it, those that every record has. */
  readonly recordType?: string
  /**
   * Unless this is set, fields marked as reverse are left out of the result.
   */
  readonly withReverse?: boolean
}

/** A relation field of another table that points at this one. */
interface ReverseColumn {
  readonly key: string
  readonly label: string
  readonly source_table_id: string
  readonly source_field_id: string
}

export const reverseColumns = (core: ClientCore, { table_id }: OfTable) =>
  core.ask<ReverseColumn[]>('reverse_columns', { p_table_id: table_id }, 'reverseColumns')

async function applicableFields(core: ClientCore, args: Stored): Promise<RecordsResult<TableField[]>> {
  return mapData(await core.askRows('applicable_fields', args, 'fields'), (rows) =>
    rows.map((row) => {
      const data = recordOf(row.data)
      // The definition's own organization wins, then the one on the row, then the core's.
      const organization_id = textOr(data.organization_id, textOr(row.organization_id, core.organizationId))
      // The spread comes first so that the id of the row and the two checked texts replace
      // whatever the definition holds under those names.
      return { ...data, id: textOr(row.id, ''), key: textOr(data.key, ''), organization_id }
    }),
  )
}

/** The key of the relation that a lookup reads through. Only needed when the lookup has no look of its own. */
const lookupViaOf = ({ config, display_format }: TableField) =>
  display_format || config?.agg ? undefined : filledOr(config?.via, undefined)

/** Gives each lookup field the fields of the tables that it reaches, as `lookup_fields`. */
async function withLookupFields(
  core: ClientCore,
  table_id: string,
  all: readonly TableField[],
  before: readonly string[] = [],
): Promise<TableField[]> {
  const path = [...before, table_id]
  if (path.length >= MOST_TABLES_ON_PATH) return [...all]
  // Holds promises, not results, so that two lookups which reach the same table at the same time
  // share one read.
  const reads = new Map<string, Promise<TableField[]>>()
  let reverse: ReturnType<typeof reverseColumns> | undefined

  async function tablesReached(via: string): Promise<string[]> {
    // A relation of this table is tried first. Only when none has that key are the relations that
    // point here from other tables searched, and several of them may share the key.
    const relation = all.find((field) => field.key === via && isRelation(field))
    if (relation) return distinctIds([relation.relation_target])
    // Set before anything is awaited, so lookups resolved side by side wait for one request. It is
    // not made at all when each lookup goes through a relation of this table.
    reverse ??= reverseColumns(core, { table_id })
    const columns = core.rowsOf(await reverse, 'reverseColumns')
    return columns.ok ? distinctIds(columns.data.map(({ key, source_table_id }) => key === via && source_table_id)) : []
  }

  // A table whose fields can't be read adds no fields, and the rest of the result is still
  // returned.
  function fieldsOf(reached: string): Promise<TableField[]> {
    const read =
      reads.get(reached) ??
      applicableFields(core, { p_table_id: reached }).then((far) =>
        far.ok ? withLookupFields(core, reached, far.data, path) : [],
      )
    reads.set(reached, read)
    return read
  }

  return Promise.all(
    all.map(async (field) => {
      const via = lookupViaOf(field)
      if (!via) return field
      // Tables already on the path are skipped, which stops circles: a lookup in A that leads back
      // to A gets an empty lookup_fields.
      const reached = (await tablesReached(via)).filter((id) => !path.includes(id))
      return { ...field, lookup_fields: (await Promise.all(reached.map(fieldsOf))).flat() }
    }),
  )
}

export async function fields(core: ClientCore, input: FieldsInput): Promise<RecordsResult<TableField[]>> {
  const { table_id, recordType, withReverse } = input
  // Without a record type the store is asked for the fields of all types, and the filter below
  // then keeps the table-wide ones. An explicit "*" sends the same question but keeps them all.
  const read = await applicableFields(core, { p_table_id: table_id, p_record_type: recordType || '*' })
  if (!read.ok) return read
  const wanted = read.data
    .filter((field) => (withReverse || field.reverse !== true) && (recordType || isTableWideField(field)))
    .toSorted((one, other) => (one.sort ?? 0) - (other.sort ?? 0) || (one.label ?? '').localeCompare(other.label ?? ''))
  return success(await withLookupFields(core, table_id, wanted))
}

export async function fieldsRetired(core: ClientCore, { table_id }: OfTable) {
  const kernel = await fieldKernelId(core, 'fieldsRetired.kernel')
  if (!kernel.ok) return kernel
  // The archive is searched for the whole kernel table and narrowed to this table afterwards. The
  // search ends after 25 pages of 200, so the filter sees at most 5,000 archived rows.
  return mapData(await archivedKernelRows(core, kernel.data, ARCHIVE_SEARCH), (rows) =>
    rows.filter(({ document }) => document.entity_definition_id === table_id),
  )
}

export interface FieldOption {
  readonly id: string
  readonly label: string
  readonly deleted_at: string | null
  readonly metadata: { readonly retired?: boolean }
}

export const fieldOptions = (core: ClientCore, { field_id }: { readonly field_id: string }) =>
  core.ask<FieldOption[]>('field_options', { p_field_id: field_id }, 'fieldOptions')

/**
 * Gives each member a fixed type: missing texts become empty, a missing table of options becomes
 * null and a missing sort becomes 0.
 */
const mapFieldOf = (row: Stored) => ({
  table_id: textOr(row.table_id, ''),
  field_id: textOr(row.field_id, ''),
  field_key: textOr(row.field_key, ''),
  field_label: textOr(row.field_label, ''),
  field_type: textOr(row.field_type, ''),
  options_table_id: textOr(row.options_table_id, null),
  field_sort: numberOr(row.field_sort, 0),
})

export async function tableMapListFields(
  core: ClientCore,
  { table_ids, organization_id }: { readonly table_ids: readonly string[] } & InOrganization,
) {
  // The named organization is sent as an argument through the same core, with the core's own
  // organization as the default.
  const p_organization_id = organization_id ?? core.organizationId
  const rows = await joinedInTurn(slices(table_ids, TABLES_PER_CALL), (p_table_ids) =>
    core.askRows('table_map_list_fields', { p_organization_id, p_table_ids }, 'tableMapListFields'),
  )
  return mapData(rows, (all) => all.map(mapFieldOf))
}
