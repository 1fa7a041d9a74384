import { success } from '@quendal/data/results'
import { type RecordsResult, storedFieldTypeOf, type TableField } from '@quendal/data/types'
import { ageOf } from '@quendal/kit/age'
import type { RecordsClient } from '../client'
import type { FieldOption } from '../client/tables/fields'
import { type ColumnChoice, type ColumnFrame, columnsFromFields } from './columns'
import { readTable, type Withheld, withheldTables } from './withheld-tables'

export interface TableColumns {
  /** As soon as the fields are known. */
  readonly frame: Promise<RecordsResult<ColumnFrame>>
  /** With the choices of each column. */
  readonly full: Promise<RecordsResult<ColumnFrame>>
  /** The tables of which its rows give this person what their colleagues may not see: itself, and those behind its fields. */
  withheldFromSome(): Read<readonly Withheld[]>
}

type Read<Data> = Promise<RecordsResult<Data>>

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

/** While a page is open, what it reads can become confidential. */
const WITHHELD_KNOWN_MS = 60_000

/** The fields of a table that are for whoever asks. */
type ShownFields = (all: readonly TableField[]) => Read<readonly TableField[]>

export function readTableColumns(
  records: RecordsClient,
  tableId: string,
  shownOf: ShownFields = async (all) => success(all),
): TableColumns {
  const own = readTable(records, tableId)
  const { table, fields } = own
  const shownFields = fields.then((read) => (read.ok ? shownOf(read.data) : read))
  let withheld: { readonly tables: Read<readonly Withheld[]>; readonly readAt: number } | undefined

  async function frameWith(
    choicesIn: (fields: readonly TableField[]) => Promise<Partial<Choices>>,
  ): Promise<RecordsResult<ColumnFrame>> {
    const [all, read] = await Promise.all([fields, shownFields])
    if (!all.ok) return all
    if (!read.ok) return read
    const shown = read.data
    const [found, { live = new Map(), former }] = await Promise.all([table, choicesIn(shown)])
    const frame = columnsFromFields(shown, found.ok ? found.data?.title_field : null, live, former)
    return success(shown.length < all.data.length ? { ...frame, isPart: true } : frame)
  }
  const columns = {
    frame: frameWith(async () => ({})),
    full: frameWith((all) => readChoices(records, all)),
  }
  // A caller may wait for only one of the two. The other's failure must not count as unhandled.
  for (const one of Object.values(columns)) one.catch(() => {})
  return {
    ...columns,
    withheldFromSome() {
      if (!withheld || ageOf(withheld.readAt) >= WITHHELD_KNOWN_MS) {
        const tables = withheldTables(records, [{ tableId }], withheld ? [] : [[tableId, own]])
        withheld = { tables, readAt: Date.now() }
      }
      return withheld.tables
    },
  }
}
