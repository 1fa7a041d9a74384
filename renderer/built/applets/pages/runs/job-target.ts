import type { IntoTarget } from '@quendal/applets/contract'
import type { DataPort } from '@quendal/data/entity'
import { isRecord } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import { answerOf, refuse } from '../calls/refuse'
import { inWords, isRowId, rowIdOf } from '../calls/row-reference'

/** The field of a row that an answer is for. With `pick`, the page chooses what of the answer is saved. */
export interface PageTarget extends IntoTarget {
  readonly pick?: true
}

const isName = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** Where the page wants the answer of its job, or why that is no place for it. */
export async function checkIntoTarget(
  data: Pick<DataPort, 'columns'>,
  aliases: readonly string[],
  job: string,
  into: unknown,
): Promise<{ readonly target: PageTarget; readonly label: string } | PageCallAnswer> {
  const refused = (code: string, why: string) =>
    refuse(code, `Nothing ran: orvek.job("${job}") was given an "into" ${why}.`)
  if (!isRecord(into)) return refused('into_target_invalid', 'that names no row to save to')
  const { source, row, field, pick } = into
  if (!isName(source)) return refused('into_target_invalid', 'with no source')
  if (!aliases.includes(source)) {
    return refused('undeclared_source', `whose source "${source}" is none of this Applet's data sources`)
  }
  const id = rowIdOf(row)
  if (!isRowId(id)) return refused('id_required', `whose row has no _id (it was given ${inWords(id)})`)
  if (!isName(field)) return refused('into_target_invalid', 'with no field')
  const columns = await data.columns(source)
  if (!columns.ok) return answerOf(columns)
  const column = columns.data.find(({ key }) => key === field)
  if (!column) {
    const keys = columns.data.map(({ key }) => key).join(', ')
    return refused('invalid_argument', `whose field "${field}" is not a column of "${source}" (its columns: ${keys})`)
  }
  if (column.readOnly) {
    const why = `whose field "${column.label}" is worked out by the table and cannot be written`
    return refused('invalid_argument', why)
  }
  return { target: { source, id, field, ...(pick === true && { pick }) }, label: column.label }
}
