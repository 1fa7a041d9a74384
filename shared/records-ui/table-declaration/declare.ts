import { withoutUndefined } from '@quendal/kit/without-undefined'
import { failure, type RecordsClient, type RecordsResult } from '@quendal/records'
import { DEFAULT_FIELDS, type FieldDeclaration, fieldSpecOf, type TableDeclaration, tableSpecOf } from './specs'

type Refused = Extract<RecordsResult<unknown>, { ok: false }>

/** `data` is the table's id. */
export type MadeTable = { readonly ok: true; readonly data: string; readonly homeId: string | null } | Refused

export type EnsuredTable =
  | (Extract<MadeTable, { ok: true }> & {
      readonly created: boolean
      /** Fields that the table has with another type than the declared one. */
      readonly drift: readonly unknown[]
    })
  | Refused

const fieldsOf = ({ fields }: TableDeclaration) => (fields?.length ? fields : DEFAULT_FIELDS)

export async function declareTable(client: RecordsClient, table: TableDeclaration): Promise<MadeTable> {
  const fields = fieldsOf(table)
  const spec = { ...tableSpecOf(table, fields), fields: fields.map(({ key }) => ({ name: key })) }
  const made = await client.tableCreate({ spec, fields: fields.map(fieldSpecOf) })
  return made.ok ? { ok: true, data: made.data.table_id, homeId: made.data.home_id } : made
}

export async function declareFields(
  client: RecordsClient,
  tableId: string,
  fields: readonly FieldDeclaration[],
): Promise<RecordsResult<string>> {
  if (fields.length === 0) return { ok: true, data: tableId }
  const declared = await client.fieldDeclareMany({ table_id: tableId, specs: fields.map(fieldSpecOf) })
  return declared.ok ? { ok: true, data: tableId } : declared
}

const NOT_CONFIDENTIAL =
  'A table cannot be made confidential when it is created. Create it, then choose who may read it from its sharing settings.'

/** Makes the table, or adds to the one of that slug the fields that it lacks. */
export async function ensureTable(client: RecordsClient, table: TableDeclaration): Promise<EnsuredTable> {
  if (table.sensitivity !== undefined) return failure({ code: 'invalid_argument', message: NOT_CONFIDENTIAL })
  const fields = fieldsOf(table)
  const spec = withoutUndefined({
    ...tableSpecOf(table, fields),
    home_id: table.homeId,
    row_defaults: table.rowDefaults,
    members_reach: table.membersReach,
  })
  const ensured = await client.tableEnsure({ spec: { ...spec, fields: fields.map(fieldSpecOf) } })
  if (!ensured.ok) return ensured
  const { table_id, home_id, created, drift } = ensured.data
  return { ok: true, data: table_id, homeId: home_id, created, drift }
}
