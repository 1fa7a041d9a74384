import { success } from '@quendal/data/results'
import { type RecordsResult, storedFieldTypeOf, type TableField } from '@quendal/data/types'
import type { RecordsClient } from '../client'
import { type ColumnChoice, type ColumnFrame, columnsFromFields } from './columns'

export interface TableColumns {
  /** As soon as the fields are known. */
  readonly frame: Promise<RecordsResult<ColumnFrame>>
  /** With the choices of each column. */
  readonly full: Promise<RecordsResult<ColumnFrame>>
}

/** The choices of each column that has some, by field id. A column whose choices can't be read is left out. */
async function readChoices(records: RecordsClient, fields: readonly TableField[]) {
  const read = await Promise.all(
    fields
      .filter((field) => storedFieldTypeOf(field) === 'list')
      .map(async ({ id }): Promise<[string, ColumnChoice[]][]> => {
        const options = await records.fieldOptions({ field_id: id })
        if (!options.ok) return []
        const live = options.data.filter(({ deleted_at, metadata }) => !deleted_at && metadata?.retired !== true)
        return [[id, live.map((option) => ({ value: option.id, label: option.label }))]]
      }),
  )
  return new Map(read.flat())
}

export function readTableColumns(records: RecordsClient, tableId: string): TableColumns {
  const fields = records.fields({ table_id: tableId })
  const table = records.tableRead({ table_id: tableId, organization_id: records.config.organizationId })

  async function frameWith(
    choicesOf: (fields: readonly TableField[]) => Promise<ReadonlyMap<string, ColumnChoice[]>>,
  ): Promise<RecordsResult<ColumnFrame>> {
    const read = await fields
    if (!read.ok) return read
    const [found, choices] = await Promise.all([table, choicesOf(read.data)])
    return success(columnsFromFields(read.data, found.ok ? found.data?.title_field : null, choices))
  }
  const columns = {
    frame: frameWith(async () => new Map()),
    full: frameWith((all) => readChoices(records, all)),
  }
  // A caller may wait for only one of the two. The other's failure must not count as unhandled.
  for (const one of Object.values(columns)) one.catch(() => {})
  return columns
}
