// Says what a write would do, and writes nothing. The checks are those that the table makes.
import type { DataPort, DataPortColumn, DataPortRow } from '@quendal/data/entity'
import { ownValue } from '@quendal/kit/own-value'
import { type ColumnChoice, findColumn } from '@quendal/records/data-port/columns'
import type { PageCallAnswer } from '../bridge/messages'
import { answer, answerOf, refuse } from './refuse'
import { inWords } from './row-reference'
import type { RowUpdate } from './update-arguments'

type Values = Readonly<Record<string, unknown>>

export type PageWrite =
  | { readonly method: 'create'; readonly values: Values }
  | ({ readonly method: 'update' } & RowUpdate)
  | { readonly method: 'archive' | 'restore'; readonly id: string }

/** Only tables of organizations have choices. */
type Column = DataPortColumn & { readonly choices?: readonly ColumnChoice[] }

const NUMBERS = ['number', 'currency', 'percent', 'integer', 'rating']
const TICKS = ['checkbox', 'boolean']

const isNumber = (value: unknown) =>
  typeof value === 'string' ? value.trim() !== '' && Number.isFinite(Number(value)) : Number.isFinite(value)

const isEmpty = (value: unknown) => value === null || value === undefined || value === ''

/** Why the column does not take the value; nothing when it does. */
function valueProblem({ label, type, readOnly, choices }: Column, value: unknown): string | undefined {
  if (readOnly) return `"${label}" is worked out by the table, so it cannot be written.`
  if (isEmpty(value)) return undefined
  if (choices) {
    const known = choices.map((choice) => choice.value)
    const odd = [value].flat().find((one) => typeof one !== 'string' || !known.includes(one))
    if (odd !== undefined)
      return `"${label}" takes one of ${known.map(inWords).join(', ')}; ${inWords(odd)} is not one of them.`
  }
  if (NUMBERS.includes(type) && !isNumber(value)) return `"${label}" holds a number; ${inWords(value)} is not one.`
  if (TICKS.includes(type) && typeof value !== 'boolean') {
    return `"${label}" holds yes or no (true / false); ${inWords(value)} is neither.`
  }
  return undefined
}

interface Change {
  readonly field: string
  readonly from: unknown
  readonly to: unknown
}

function checkFields(
  columns: readonly Column[],
  values: Values,
  row: DataPortRow | null,
): { readonly changes: readonly Change[] } | PageCallAnswer {
  const changes: Change[] = []
  for (const [field, value] of Object.entries(values)) {
    if (field.startsWith('_')) continue
    const column = findColumn(columns, field)
    const problem = column
      ? valueProblem(column, value)
      : `This table has no column "${field}". Ask orvek.columns for the keys it has now.`
    if (problem) return refuse('invalid_argument', `${problem} Nothing was written (dry run).`)
    const from = (row && ownValue(row, field)) ?? null
    const to = value ?? null
    if (!row || inWords(from) !== inWords(to)) changes.push({ field, from, to })
  }
  return { changes }
}

export async function dryRun(
  data: Pick<DataPort, 'sources' | 'columns' | 'get'>,
  alias: string,
  write: PageWrite,
): Promise<PageCallAnswer> {
  const { method } = write
  const checked: string[] = []
  const sources = await data.sources()
  if (!sources.ok) return answerOf(sources)
  const source = sources.data.find((one) => one.alias === alias)
  if (!source) return refuse('not_found', `This Applet's data source "${alias}" is not here. Nothing was written.`)
  const { label } = source
  const mayWrite = method === 'create' ? source.canCreate : source.canUpdate
  if (mayWrite === false) {
    const act = method === 'create' ? 'add to' : 'change'
    const message = `Dry run: you can read "${label}" but not ${act} it, so this write would be refused. Nothing was written.`
    return refuse('permission_denied', message)
  }
  if (mayWrite) checked.push('access')

  const id = method === 'create' ? null : write.id
  let row: DataPortRow | null = null
  // An archived row is not there to be read.
  if (id !== null && method !== 'restore') {
    const read = await data.get(alias, id)
    if (!read.ok) return answerOf(read)
    if (!read.data) {
      const message = `Dry run: "${label}" has no row with _id ${inWords(id)} that you can see, so this write would be refused. Nothing was written.`
      return refuse('not_found', message)
    }
    row = read.data
    checked.push('id')
  }
  if (method === 'update') {
    if (row && row._version !== write.version) {
      const message = `Dry run: this row changed since it was read (it is at _version ${row._version}, the write was made on ${write.version}), so the write would be refused. Read the row again and use its new _version. Nothing was written.`
      return refuse('stale_write', message)
    }
    checked.push('version')
  }

  let changes: readonly Change[] = []
  if (method === 'create' || method === 'update') {
    const columns = await data.columns(alias)
    if (!columns.ok) return answerOf(columns)
    const fields = checkFields(columns.data, method === 'create' ? write.values : write.patch, row)
    if ('ok' in fields) return fields
    changes = fields.changes
    checked.push('fields')
  }
  const version = method === 'update' ? write.version : (row?._version ?? null)
  return answer({ dryRun: true, committed: false, method, alias, id, version, changes, checked })
}
