import { isRecord } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import { refuse } from './refuse'

const NO_IDS = ['undefined', 'null', 'nan', '[object object]']

/** A page may pass the text of a missing value for an id, such as "undefined". */
export const isRowId = (value: unknown): value is string =>
  typeof value === 'string' && value !== '' && !/\s/.test(value) && !NO_IDS.includes(value.toLowerCase())

/** A row as `orvek.rows` gave it counts as its id. */
export const rowIdOf = (row: unknown): unknown => (isRecord(row) ? row._id : row)

export const inWords = (value: unknown): string => JSON.stringify(value) ?? 'nothing'

export function readRowId(method: string, row: unknown): { readonly id: string } | PageCallAnswer {
  const id = rowIdOf(row)
  return isRowId(id)
    ? { id }
    : refuse('id_required', `orvek.${method} needs a row or its _id; it was given ${inWords(id)}.`)
}

export function versionOf(value: unknown): number | undefined {
  if (typeof value === 'string' && /^\d+$/.test(value)) return Number(value)
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined
}
