/*
 * Turns one row of a table read into what a list says of it: a title, a line of chips and the
 * row's own files. `rowWords` settles the headline first, because the field that gave the title
 * has to be left out of the chips. Components get finished text from here and need to know neither
 * field formats nor stage names.
 */
import { ownValue } from '@quendal/kit/own-value'
import { cleanTableName, singularOf } from '../../site-model/table-names'
import type { PortalFile, PortalRow } from '../reads/portal-doors'
import type { PortalTableRead } from '../reads/portal-table'
import { recordHeadline } from '../record-words/headline'
import { currencyLabelled, type LinePart, recordLine, stageLabel } from '../record-words/record-line'
import type { ShownField } from '../record-words/shown-field'
import { valueText } from '../record-words/value-text'

/** What a list says of one row. */
export interface RowWords {
  readonly id: string
  readonly title: string
  readonly chips: readonly LinePart[]
  readonly files: readonly PortalFile[]
}

export const emptyTableLine = ({ table: { name }, isSearched }: PortalTableRead): string =>
  isSearched
    ? `No ${cleanTableName(singularOf(name)).toLowerCase()} matches.`
    : `No ${cleanTableName(name).toLowerCase()} yet.`

/** The text of a row's value. A stage is called as the organization calls it. */
export const cellTextOf =
  ({ table: { stage } }: Pick<PortalTableRead, 'table'>, { document }: PortalRow) =>
  (field: ShownField): string => {
    // For a table without a stage, `stage?.field` is undefined and equals no field key, so the
    // value goes to `valueText`.
    const value = ownValue(document, field.key)
    return field.key === stage?.field ? stageLabel(value, stage.stages) : valueText(value, field)
  }

interface WordsOptions {
  readonly fields: readonly ShownField[]
  /** A row without any other name takes that of its first file. */
  readonly isNamedByFile?: boolean
}

export function rowWords(read: PortalTableRead, row: PortalRow, { fields, isNamedByFile }: WordsOptions): RowWords {
  const { table, files } = read
  const stageKey = table.stage?.field
  // The read holds the files of its rows in one list, so a row picks out its own by id. Their
  // order is kept, which decides whose name may serve as the title below.
  const ownFiles = files.filter(({ record_id }) => record_id === row.id)
  const fileName = isNamedByFile ? ownFiles[0]?.name : undefined
  const { key, text } = recordHeadline(row.document, fields, { skip: stageKey, tableName: table.name, fileName })
  // Undefined when the headline's key is none of `fields`; the text is then passed on without a
  // field.
  const headlineField = fields.find((field) => field.key === key)
  return {
    id: row.id,
    title: currencyLabelled(headlineField, text),
    chips: recordLine(fields, cellTextOf(read, row), { skip: key, stageKey }),
    files: ownFiles,
  }
}
