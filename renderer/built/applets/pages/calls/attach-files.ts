import { isRecord } from '@quendal/kit/unknown-value'
import { findColumn } from '@quendal/records/data-port/columns'
import { linksOf } from '@quendal/records/values'
import type { PageCallAnswer } from '../bridge/messages'
import type { PageCallContext } from '../page'
import { answer, answerOf, ROW_IS_GONE, refuse } from './refuse'
import { inWords, readRowId } from './row-reference'

/** Has the person choose files, and puts them into a field of a row. */
export async function attachFiles(
  { data: { channel }, surroundings: { pickFiles } }: PageCallContext,
  alias: string,
  [, row, field, options]: readonly unknown[],
): Promise<PageCallAnswer> {
  const read = readRowId('attachFiles', row)
  if (!('id' in read)) return read
  if (!pickFiles) return refuse('attach_unsupported', "This app can't open a file window from a page.")
  const { id } = read
  const { data } = channel
  const columns = await data.columns(alias)
  if (!columns.ok) return answerOf(columns)
  const column = findColumn(columns.data, field)
  if (!column) {
    const message = `This table has no column ${inWords(field)}. Ask orvek.columns for the keys it has now. Nothing was saved.`
    return refuse('invalid_argument', message)
  }
  if (column.readOnly) {
    return refuse(
      'invalid_argument',
      `"${column.label}" is worked out by the table, so it cannot be written. Nothing was saved.`,
    )
  }
  const before = await data.get(alias, id)
  if (!before.ok) return answerOf(before)
  if (!before.data) return ROW_IS_GONE

  const { multiple, accept } = isRecord(options) ? options : {}
  const picked = await pickFiles({
    multiple: typeof multiple === 'boolean' ? multiple : column.multi,
    ...(typeof accept === 'string' && { accept }),
    organizationId: before.data._organization_id || null,
  })
  const last = picked.at(-1)
  if (last === undefined) return answer({ attached: false })

  // Choosing takes minutes, in which others go on working.
  const now = await data.get(alias, id)
  if (!now.ok) return answerOf(now)
  if (!now.data) return ROW_IS_GONE
  const present = linksOf(now.data[column.key]).map((link) => link.id)
  const value = column.multi ? [...new Set([...present, ...picked])] : last
  const written = await data.update(alias, id, { [column.key]: value }, now.data._version)
  return written.ok ? answer({ attached: true, row: written.data }) : answerOf(written)
}
