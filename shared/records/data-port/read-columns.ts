import { getOrMake } from '@quendal/data/remember'
import { mapData, success } from '@quendal/data/results'
import { distinctIds, textOr } from '@quendal/data/stored-values'
import {
  isRelation,
  KERNEL_TABLE_IDS,
  type RecordsResult,
  type RecordTable,
  storedFieldTypeOf,
  type TableField,
} from '@quendal/data/types'
import type { RecordsClient } from '../client'
import type { FieldOption } from '../client/tables/fields'
import { levelReaches, linkTokensOf } from '../values'
import { type ColumnChoice, type ColumnFrame, columnsFromFields } from './columns'

export interface TableColumns {
  /** As soon as the fields are known. */
  readonly frame: Promise<RecordsResult<ColumnFrame>>
  /** With the choices of each column. */
  readonly full: Promise<RecordsResult<ColumnFrame>>
  /** The tables of which its rows give this person what their colleagues may not see: itself, and those behind its fields. */
  withheldFromSome(): Read<readonly Withheld[]>
}

type Withheld = Pick<RecordTable, 'id' | 'name'>

type Read<Data> = Promise<RecordsResult<Data>>

const readTable = (records: RecordsClient, table_id: string) => ({
  table: records.tableRead({ table_id, organization_id: records.config.organizationId }),
  fields: records.fields({ table_id }),
})

const isForFew = ({ sensitivity }: RecordTable | TableField) =>
  sensitivity === 'confidential' || sensitivity === 'restricted'

/** Whether this person sees more of these fields than some of their colleagues. */
async function isWithheld(records: RecordsClient, table: RecordTable, fields: readonly TableField[]): Promise<boolean> {
  if (table.members_reach === 'own' || isForFew(table)) return true
  if (!fields.some(isForFew)) return false
  const levels = await records.myLevels({ ids: [table.id] })
  return !levels.ok || levelReaches(levels.data[0]?.level, 'admin')
}

/** Whoever has written such a link has chosen its record. The column's own table may be called anything by them. */
const ANY_RECORDS: Withheld = { id: 'any', name: 'records of any table' }

/** A link that says itself of which type its record is, or one that may lead to any table. */
const leadsAnywhere = (field: TableField) => !field.relation_target || linkTokensOf(field).length > 0

const PLATFORM_TABLES: readonly string[] = Object.values(KERNEL_TABLE_IDS)

/** Some fields of a table, by their keys or ids. */
interface Part {
  readonly tableId: string
  readonly fields: readonly unknown[]
}

const isNamed = ({ key, id }: TableField, names: readonly unknown[]) => names.includes(key) || names.includes(id)

/**
 * What else this field shows: what the records behind a link and the choices of a list are called, and what is looked up in
 * other records. Nothing where it may be anything.
 */
async function partsBehind(
  records: RecordsClient,
  tableId: string,
  field: TableField,
  all: readonly TableField[],
): Read<readonly Part[] | undefined> {
  const { config, relation_target, options_table_id = config?.options_table_id } = field
  if (isRelation(field)) {
    return success(leadsAnywhere(field) ? undefined : [{ tableId: String(relation_target), fields: [] }])
  }
  if (storedFieldTypeOf(field) === 'list') {
    return success(distinctIds([options_table_id]).map((id) => ({ tableId: id, fields: [] })))
  }
  const { via, pick, of } = config ?? {}
  if (!via) return success([])
  const link = all.find((one) => isRelation(one) && isNamed(one, [via]))
  if (link) {
    return success(leadsAnywhere(link) ? undefined : [{ tableId: String(link.relation_target), fields: [pick, of] }])
  }
  return mapData(await records.reverseColumns({ table_id: tableId }), (columns) =>
    columns
      .filter(({ key }) => key === via)
      .map(({ source_table_id }) => ({ tableId: source_table_id, fields: [pick, of] })),
  )
}

/** Follows what the table's rows show of other records, however many tables lie between. */
async function withheldTables(
  records: RecordsClient,
  tableId: string,
  own: ReturnType<typeof readTable>,
): Read<readonly Withheld[]> {
  const reads = new Map([[tableId, own]])
  const followed = new Set<string>()
  const withheld = new Map<string, Withheld>()

  /** Links and choices still show what lies in an archived table. Nobody can tell any more how much of it was for all. */
  async function noteArchived(id: string): Read<unknown> {
    // People and files lie in tables of the platform.
    if (PLATFORM_TABLES.includes(id)) return success(null)
    const archived = await records.tableArchived({ table_id: id })
    if (archived.ok && archived.data) withheld.set(id, { id, name: textOr(archived.data.document.name, null) })
    return archived
  }

  async function follow(id: string, names?: Part['fields']): Read<unknown> {
    const part = `${id} ${names}`
    if (followed.has(part)) return success(null)
    followed.add(part)
    const read = getOrMake(reads, id, () => readTable(records, id))
    const [table, fields] = await Promise.all([read.table, read.fields])
    if (!table.ok) return table
    // The source itself gives nothing then.
    if (!table.data) return names ? noteArchived(id) : table
    if (!fields.ok) return fields
    const title = table.data.title_field ?? 'name'
    const shown = names ? fields.data.filter((field) => isNamed(field, [title, ...names])) : fields.data
    if (await isWithheld(records, table.data, shown)) withheld.set(id, table.data)
    const behind = await Promise.all(shown.map((field) => partsBehind(records, id, field, fields.data)))
    if (behind.some((parts) => parts.ok && !parts.data)) withheld.set(ANY_RECORDS.id, ANY_RECORDS)
    const parts = behind.flatMap((one) => (one.ok && one.data) || [])
    const further = await Promise.all(parts.map((next) => follow(next.tableId, next.fields)))
    return [...behind, ...further].find(({ ok }) => !ok) ?? success(null)
  }
  return mapData(await follow(tableId), () => [...withheld.values()])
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

export function readTableColumns(records: RecordsClient, tableId: string): TableColumns {
  const own = readTable(records, tableId)
  const { table, fields } = own
  let withheld: Read<readonly Withheld[]> | undefined

  async function frameWith(
    choicesIn: (fields: readonly TableField[]) => Promise<Partial<Choices>>,
  ): Promise<RecordsResult<ColumnFrame>> {
    const read = await fields
    if (!read.ok) return read
    const [found, { live = new Map(), former }] = await Promise.all([table, choicesIn(read.data)])
    return success(columnsFromFields(read.data, found.ok ? found.data?.title_field : null, live, former))
  }
  const columns = {
    frame: frameWith(async () => ({})),
    full: frameWith((all) => readChoices(records, all)),
  }
  // A caller may wait for only one of the two. The other's failure must not count as unhandled.
  for (const one of Object.values(columns)) one.catch(() => {})
  return { ...columns, withheldFromSome: () => (withheld ??= withheldTables(records, tableId, own)) }
}
