import { success } from '@quendal/data/results'
import { type RecordsResult, storedFieldTypeOf, type TableField } from '@quendal/data/types'
import type { RecordsClient } from '../client'
import type { FieldOption } from '../client/tables/fields'
import { type ColumnChoice, type ColumnFrame, columnsFromFields } from './columns'

export interface TableColumns {
  /** As soon as the fields are known. */
  readonly frame: Promise<RecordsResult<ColumnFrame>>
  /** With the choices of each column. */
  readonly full: Promise<RecordsResult<ColumnFrame>>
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
  const table = records.tableRead({ table_id: tableId, organization_id: records.config.organizationId })
  const fields = records.fields({ table_id: tableId })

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
  return columns
}
