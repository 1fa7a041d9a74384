// Reads each piece of a split filter and joins the rows, so that order, limit and total are those of a single read.
import { DoorRefusedError, IncompleteReadError } from '../../connection/errors'
import { DEFAULT_PAGE_SIZE } from '../../rest/answer'
import type { AnyRow, Where } from '../../rest/client'
import type { OrderBy } from '../rules/ordering'
import { isCounted, type ListOptions, type Page, type PageWindow } from '../table/options'
import { mergeColumns, sortLikeTheDatabase } from './database-order'
import { PIECES_AT_ONCE } from './long-lists'
import { mapLimit } from './map-limit'

/** Adds the columns that the merge needs to the caller's, and says how to take them out again. */
function widened({ columns, orderBy }: { columns?: readonly string[]; orderBy?: OrderBy }, key: readonly string[]) {
  // An empty list of columns asks for all of them.
  const added = columns?.length ? mergeColumns(orderBy, key).filter((column) => !columns.includes(column)) : []
  const asAsked = (row: AnyRow) => Object.fromEntries(Object.entries(row).filter(([name]) => !added.includes(name)))
  return {
    columns: columns && [...columns, ...added],
    asAsked: (rows: AnyRow[]) => (added.length > 0 ? rows.map(asAsked) : rows),
  }
}

export async function listOverPieces(
  door: string,
  pieces: readonly Where[],
  options: ListOptions,
  key: readonly string[],
  readPiece: (piece: Where, options: ListOptions) => Promise<AnyRow[]>,
): Promise<AnyRow[]> {
  const { columns, asAsked } = widened(options, key)
  const rows = (await mapLimit(pieces, PIECES_AT_ONCE, (piece) => readPiece(piece, { ...options, columns }))).flat()
  if (options.maxRows !== undefined && rows.length > options.maxRows) {
    throw new IncompleteReadError(door, rows.length, null, `exceeded the ${options.maxRows}-row safety limit`)
  }
  return asAsked(sortLikeTheDatabase(rows, options.orderBy, key).slice(0, options.limit))
}

export async function pageOverPieces(
  door: string,
  window: PageWindow,
  pieces: readonly Where[],
  key: readonly string[],
  readPiece: (window: PageWindow) => Promise<Page>,
): Promise<Page> {
  const { from, to } = window
  if (to >= DEFAULT_PAGE_SIZE) {
    const reason = `a window reaching row ${to + 1} over a split id list: each piece answers at most ${DEFAULT_PAGE_SIZE} rows`
    throw new DoorRefusedError(door, reason)
  }
  const { columns, asAsked } = widened(window, key)
  // Any piece may hold all the rows of the window and all before it.
  const pages = await mapLimit(pieces, PIECES_AT_ONCE, (where) =>
    readPiece({ ...window, anyOf: undefined, from: 0, columns, where }),
  )
  const merged = pages.flatMap(({ rows }) => rows)
  const totals = pages.flatMap(({ total }) => total ?? [])
  return {
    rows: asAsked(sortLikeTheDatabase(merged, window.orderBy, key, window.ascending).slice(from, to + 1)),
    total: isCounted(window) && totals.length === pages.length ? totals.reduce((sum, total) => sum + total, 0) : null,
  }
}
