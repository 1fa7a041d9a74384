import { isRecord } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import { VERSION_REQUIRED } from './refuse'
import { readRowId, versionOf } from './row-reference'

export interface RowUpdate {
  readonly id: string
  readonly version: number
  readonly patch: Readonly<Record<string, unknown>>
}

export const fieldsOf = (value: unknown): Readonly<Record<string, unknown>> => (isRecord(value) ? value : {})

/** `update(alias, row, patch, options)`, or `update(alias, id, patch, version, options)`. */
export function readUpdate([, row, patch, fourth, fifth]: readonly unknown[]):
  | { readonly update: RowUpdate; readonly options: unknown }
  | PageCallAnswer {
  const read = readRowId('update', row)
  if (!('id' in read)) return read
  const version = versionOf(isRecord(row) ? row._version : fourth)
  if (version === undefined) return VERSION_REQUIRED
  return { update: { id: read.id, version, patch: fieldsOf(patch) }, options: isRecord(row) ? fourth : fifth }
}
