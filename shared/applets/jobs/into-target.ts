import type { DataPort } from '@quendal/data/entity'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { findColumn } from '@quendal/records/data-port/columns'
import { type AppletResult, appletRefusal, type IntoTarget } from '../contract'

/** Where an applet wants a job's answer. */
export interface JobInto {
  /** The source's alias. */
  readonly source: string
  /** A row as `useRows` gave it, or its id. */
  readonly row: string | { readonly _id: string }
  readonly field: string
  /** The field of the typed answer that is written. Without it, the answer's text is. */
  readonly value?: string
}

const isName = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

export function intoTargetOf(alias: string, into: JobInto): AppletResult<IntoTarget> {
  const [source, row, field, value] = ['source', 'row', 'field', 'value'].map((name) => fieldOf(into, name))
  const id = typeof row === 'string' ? row : fieldOf(row, '_id')
  if (isName(source) && isName(field) && isName(id) && id !== 'undefined') {
    // What the page shows there, as long as the row can't be read.
    const before = isRecord(row) && Object.hasOwn(row, field) ? { before: row[field] } : {}
    return { ok: true, data: { source, id, field, ...(isName(value) && { value }), ...before } }
  }
  return appletRefusal(
    'into_target_invalid',
    `job("${alias}").run was given an "into" that names no row: pass { source: "<alias>", row: <the row useRows gave you>, field: "<field key>" }.`,
  )
}

export const rowIsGone = (source: string) =>
  appletRefusal('not_found', `The row this answer was for is no longer in ${source}.`)

/** The target with what its field holds now, so that the answer replaces nothing that is typed while the job runs. */
export async function withFieldBefore(data: DataPort, into: IntoTarget): Promise<AppletResult<IntoTarget>> {
  const [row, columns] = await Promise.all([data.get(into.source, into.id), data.columns(into.source)])
  // The field may be named as people call it.
  const field = (columns.ok && findColumn(columns.data, into.field)?.key) || into.field
  if (!row.ok) return { ok: true, data: { ...into, field } }
  return row.data ? { ok: true, data: { ...into, field, before: row.data[field] ?? null } } : rowIsGone(into.source)
}
