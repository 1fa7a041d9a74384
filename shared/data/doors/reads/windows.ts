import { DatabaseError } from '../../connection/errors'
import { DEFAULT_PAGE_SIZE, type WireAnswer } from '../../rest/answer'
import type { AnyRow } from '../../rest/client'

export interface RowWindow {
  /** Row offsets from 0, both included. */
  readonly from: number
  readonly to: number
  /** Ask for the exact total as well. */
  readonly count: boolean
}

interface WindowAnswer<Row = AnyRow> {
  readonly data: readonly Row[] | null
  readonly error?: { readonly message: string | null } | null
  readonly count: number | null
}

/** Reads one window of a list in a stable order, which ends on a unique column. */
export type WindowReader<Row = AnyRow> = (window: RowWindow) => PromiseLike<WindowAnswer<Row>>

export const isRowCount = (value: number) => Number.isInteger(value) && value >= 1

/**
 * Returns a window's rows and total, or throws its error. When a counted window starts past the last row, PostgREST
 * refuses it. That is no error here: there are no rows, and the refusal states the total.
 */
export function checkedWindow(door: string, { data, error, count, status }: WireAnswer): WindowAnswer {
  if (!error) return { data: data as AnyRow[] | null, count }
  if (error.code !== 'PGRST103') throw new DatabaseError(door, error, status)
  const total = /only (\d+) rows?\b/.exec(error.details ?? '')?.[1]
  return { data: [], count: total === undefined ? null : Number(total) }
}

/** The first rows of a list, uncounted, in windows that the server does not cut off. */
export async function readFirstRows<Row>(read: WindowReader<Row>, limit: number): Promise<Row[]> {
  const rows: Row[] = []
  while (rows.length < limit) {
    const to = Math.min(limit, rows.length + DEFAULT_PAGE_SIZE) - 1
    rows.push(...((await read({ from: rows.length, to, count: false })).data ?? []))
    if (rows.length <= to) break
  }
  return rows
}
