// What a person sees in tables, and some of their colleagues don't. Rows also tell of records in other tables: by what links and
// choices are called, and by what is looked up there.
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
import { levelReaches, linkTokensOf } from '../values'

export interface Withheld extends Pick<RecordTable, 'id' | 'name'> {
  /** What this person may do there, where that is known. It changes how much they see. */
  readonly level?: unknown
}

/** What is shown of a table. */
export interface ShownPart {
  readonly tableId: string
  /** The keys or ids of the fields that are shown beside its title; all of them when absent. */
  readonly fields?: readonly unknown[]
}

type Read<Data> = Promise<RecordsResult<Data>>

export const readTable = (records: RecordsClient, table_id: string) => ({
  table: records.tableRead({ table_id, organization_id: records.config.organizationId }),
  fields: records.fields({ table_id }),
})

/** Whoever writes a link that may lead anywhere chooses its record. Their own table, which holds it, may be called anything. */
const ANY_RECORDS: Withheld = { id: 'any', name: 'records of any table' }
export const ANYWHERE: ShownPart = { tableId: ANY_RECORDS.id, fields: [] }

const PLATFORM_TABLES: readonly string[] = Object.values(KERNEL_TABLE_IDS)
/** Whoever changes there how a table is set up decides who sees it. And a file may be shared with some people alone. */
const PLATFORM_RECORDS: Withheld = { id: 'platform', name: 'people, files and the set-up of all tables' }

const isForFew = ({ sensitivity }: RecordTable | TableField) =>
  sensitivity === 'confidential' || sensitivity === 'restricted'

/** Whether there are rows that not all members see. */
export const areRowsForFew = (table: RecordTable): boolean => table.members_reach === 'own' || isForFew(table)

/** The table, if this person sees more of these fields than some of their colleagues. */
async function withheldPart(
  records: RecordsClient,
  table: RecordTable,
  fields: readonly TableField[],
): Promise<Withheld | undefined> {
  const { id, name } = table
  const isOpen = !areRowsForFew(table)
  if (isOpen && !fields.some(isForFew)) return undefined
  const levels = await records.myLevels({ ids: [id] })
  const level = levels.ok ? levels.data[0]?.level : undefined
  return !isOpen || !levels.ok || levelReaches(level, 'admin') ? { id, name, level } : undefined
}

const isNamed = ({ key, id }: TableField, names: readonly unknown[]) => names.includes(key) || names.includes(id)

/** Links with types of their own say themselves where they lead. */
const partBehindLink = (link: TableField, fields: ShownPart['fields']): ShownPart =>
  link.relation_target && linkTokensOf(link).length === 0 ? { tableId: link.relation_target, fields } : ANYWHERE

/** What a field shows of other tables. */
async function partsBehind(
  records: RecordsClient,
  tableId: string,
  field: TableField,
  all: readonly TableField[],
): Read<readonly ShownPart[]> {
  const { config, options_table_id = config?.options_table_id } = field
  if (isRelation(field)) return success([partBehindLink(field, [])])
  if (storedFieldTypeOf(field) === 'list') {
    return success(distinctIds([options_table_id]).map((id) => ({ tableId: id, fields: [] })))
  }
  const { via, pick, of } = config ?? {}
  if (!via) return success([])
  const link = all.find((one) => isRelation(one) && isNamed(one, [via]))
  if (link) return success([partBehindLink(link, [pick, of])])
  return mapData(await records.reverseColumns({ table_id: tableId }), (columns) =>
    columns
      .filter(({ key }) => key === via)
      .map(({ source_table_id }) => ({ tableId: source_table_id, fields: [pick, of] })),
  )
}

/** The tables, however many lie between, of which these parts give this person what some colleagues may not see. */
export async function withheldTables(
  records: RecordsClient,
  parts: readonly ShownPart[],
  known: Iterable<readonly [string, ReturnType<typeof readTable>]> = [],
): Read<readonly Withheld[]> {
  const reads = new Map(known)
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

  async function follow({ tableId, fields: names }: ShownPart): Read<unknown> {
    const part = `${tableId} ${names}`
    if (followed.has(part)) return success(null)
    followed.add(part)
    if (tableId === ANY_RECORDS.id) {
      withheld.set(tableId, ANY_RECORDS)
      return success(null)
    }
    if (!names && PLATFORM_TABLES.includes(tableId)) {
      withheld.set(PLATFORM_RECORDS.id, PLATFORM_RECORDS)
      return success(null)
    }
    const read = getOrMake(reads, tableId, () => readTable(records, tableId))
    const [table, fields] = await Promise.all([read.table, read.fields])
    if (!table.ok) return table
    // Its own rows can't be read then.
    if (!table.data) return names ? noteArchived(tableId) : table
    if (!fields.ok) return fields
    const title = table.data.title_field ?? 'name'
    const shown = names ? fields.data.filter((field) => isNamed(field, [title, ...names])) : fields.data
    const found = await withheldPart(records, table.data, shown)
    if (found) withheld.set(tableId, found)
    const behind = await Promise.all(shown.map((field) => partsBehind(records, tableId, field, fields.data)))
    const further = await followAll(behind.flatMap((one) => (one.ok ? one.data : [])))
    return behind.find(({ ok }) => !ok) ?? further
  }

  /** Answers the first failure, if there is one. Tables that are closed to this person show them nothing. */
  async function followAll(all: readonly ShownPart[]): Read<unknown> {
    const answers = await Promise.all(all.map(follow))
    return answers.find((answer) => !answer.ok && answer.error.code !== 'door') ?? success(null)
  }
  return mapData(await followAll(parts), () => [...withheld.values()])
}
