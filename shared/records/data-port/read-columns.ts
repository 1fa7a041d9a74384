import { success } from '@quendal/data/results'
import { distinctIds } from '@quendal/data/stored-values'
import {
  isRelation,
  type RecordsResult,
  type RecordTable,
  storedFieldTypeOf,
  type TableField,
} from '@quendal/data/types'
import type { RecordsClient } from '../client'
import type { FieldOption } from '../client/tables/fields'
import { allowedTypesOf } from '../field-kinds'
import { DEFAULT_RELATION_TOKEN, levelReaches } from '../values'
import { type ColumnChoice, type ColumnFrame, columnsFromFields } from './columns'

export interface TableColumns {
  /** As soon as the fields are known. */
  readonly frame: Promise<RecordsResult<ColumnFrame>>
  /** With the choices of each column. */
  readonly full: Promise<RecordsResult<ColumnFrame>>
  /** The tables of which its rows give this person what their colleagues may not see: itself, and those that it links to. */
  withheldFromSome(): Read<readonly RecordTable[]>
}

type Read<Data> = Promise<RecordsResult<Data>>

const readTable = (records: RecordsClient, table_id: string) => ({
  table: records.tableRead({ table_id, organization_id: records.config.organizationId }),
  fields: records.fields({ table_id }),
})

const isForFew = ({ sensitivity }: RecordTable | TableField) =>
  sensitivity === 'confidential' || sensitivity === 'restricted'

/** The table, where this person sees more of these fields than some of their colleagues; null for any other. */
async function withheldTable(
  records: RecordsClient,
  { table, fields }: ReturnType<typeof readTable>,
  isShown: (field: TableField, table: RecordTable) => boolean,
): Read<RecordTable | null> {
  const [found, read] = await Promise.all([table, fields])
  if (!found.ok || !found.data) return found
  const { data } = found
  if (data.members_reach === 'own' || isForFew(data)) return found
  if (!read.ok) return read
  if (!read.data.some((field) => isForFew(field) && isShown(field, data))) return success(null)
  const levels = await records.myLevels({ ids: [data.id] })
  return levels.ok && !levelReaches(levels.data[0]?.level, 'admin') ? success(null) : found
}

/** A link to records of any table, or of one that nobody has named. */
const leadsAnywhere = (field: TableField) => {
  const types = allowedTypesOf(field)
  return isRelation(field) && !field.relation_target && (types.length === 0 || types.includes(DEFAULT_RELATION_TOKEN))
}

/** A link shows what the record behind it is called, and whatever other fields look up there. */
async function withheldTables(
  records: RecordsClient,
  tableId: string,
  own: ReturnType<typeof readTable>,
): Read<readonly RecordTable[]> {
  const fields = await own.fields
  if (!fields.ok) return fields
  const lookedUp = fields.data.flatMap(({ config }) => [config?.pick, config?.of])
  const linked = distinctIds(fields.data.filter(isRelation).map((field) => field.relation_target))
  const read = await Promise.all([
    fields.data.some(leadsAnywhere) ? own.table : withheldTable(records, own, () => true),
    ...linked
      .filter((id) => id !== tableId)
      .map((id) =>
        withheldTable(records, readTable(records, id), (field, table) =>
          [table.title_field, ...lookedUp].some((name) => name === field.key || name === field.id),
        ),
      ),
  ])
  const failed = read.find((table) => !table.ok)
  return failed ?? success(read.flatMap((table) => (table.ok && table.data) || []))
}

const choicesOf = (options: readonly FieldOption[]): ColumnChoice[] =>
  options.map(({ id, label }) => ({ value: id, label }))

/** By field id. */
interface Choices {
  readonly live: Map<string, ColumnChoice[]>
  readonly former: Map<string, ColumnChoice[]>
}

/** The choices of each column that has some. A column whose choices can't be read is left out. */
async function readChoices(records: RecordsClient, fields: readonly TableField[]): Promise<Choices> {
  const choices: Choices = { live: new Map(), former: new Map() }
  const lists = fields.filter((field) => storedFieldTypeOf(field) === 'list')
  await Promise.all(
    lists.map(async ({ id }) => {
      const options = await records.fieldOptions({ field_id: id })
      if (!options.ok) return
      const isLive = ({ deleted_at, metadata }: FieldOption) => !deleted_at && metadata?.retired !== true
      choices.live.set(id, choicesOf(options.data.filter(isLive)))
      choices.former.set(id, choicesOf(options.data.filter((option) => !isLive(option))))
    }),
  )
  return choices
}

export function readTableColumns(
  records: RecordsClient,
  tableId: string,
  isShown: (field: TableField) => boolean = () => true,
): TableColumns {
  const own = readTable(records, tableId)
  const { table, fields } = own
  let withheld: Read<readonly RecordTable[]> | undefined

  async function frameWith(
    choicesIn: (fields: readonly TableField[]) => Promise<Partial<Choices>>,
  ): Promise<RecordsResult<ColumnFrame>> {
    const read = await fields
    if (!read.ok) return read
    const shown = read.data.filter(isShown)
    const [found, { live = new Map(), former }] = await Promise.all([table, choicesIn(shown)])
    const frame = columnsFromFields(shown, found.ok ? found.data?.title_field : null, live, former)
    return success(shown.length < read.data.length ? { ...frame, isPart: true } : frame)
  }
  const columns = {
    frame: frameWith(async () => ({})),
    full: frameWith((all) => readChoices(records, all)),
  }
  // A caller may wait for only one of the two. The other's failure must not count as unhandled.
  for (const one of Object.values(columns)) one.catch(() => {})
  return { ...columns, withheldFromSome: () => (withheld ??= withheldTables(records, tableId, own)) }
}
