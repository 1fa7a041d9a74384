/*
 * Reads a list, a window of rows with its total, or a bare count. The exported functions wrap the
 * caller's filters in column checks and hand them to an inner function. That function either sends
 * its request or, when the filters have to be split, calls itself once for each piece and combines
 * the answers.
 */
import type { Db } from '../../connection/db'
import { DatabaseError, DoorRefusedError } from '../../connection/errors'
import { lazyModule } from '../../lazy'
import { statedTotal } from '../../rest/answer'
import { type AnyRow, type ColumnOf, narrowed, type Where } from '../../rest/client'
import { sentOnce } from '../../wire/joined-reads'
import { check } from '../../wire/schema-of'
import { type AnyTable, doorName, type TableDoor } from '../declarations'
import { PIECES_AT_ONCE, pieceFilters, splitLongIn } from '../reads/long-lists'
import { mapLimit } from '../reads/map-limit'
import { checkedWindow, isRowCount, readFirstRows, type WindowReader } from '../reads/windows'
import { ensureEmbedArchive, shownTable } from '../rules/archive-law'
import { columnWhere } from '../rules/column-names'
import { ordered, orderingsOf, readableKey } from '../rules/ordering'
import { type CountOptions, isCounted, type ListOptions, type Page, type PageWindow, type Selected } from './options'
import { reading, readRequest } from './read-request'

/** The code of a count that the database answered without a total. */
export const COUNT_UNAVAILABLE = 'COUNT_UNAVAILABLE'

const EXACT = { count: 'exact' } as const

/**
 * Loaded only when a read is split into pieces.
 */
const pieceReaders = lazyModule(() => import('../reads/pieces'))
const wholeRead = lazyModule(() => import('../reads/whole-read'))
wholeRead.warm()

/** Every matching row (or the first `limit`), or a failure: never a list that was cut off. */
export function listAll<Row, Column extends ColumnOf<Row> = ColumnOf<Row>, Key extends string = never>(
  db: Db,
  table: TableDoor<Row, unknown>,
  where?: Where<NoInfer<Row>>,
  options: ListOptions<NoInfer<Row>, Column, Key> = {},
): Promise<Selected<Row, Column, Key>[]> {
  // The filter is wrapped here and not in `listRows`, which calls itself for pieces of a filter
  // that is already wrapped.
  const narrowing = where && columnWhere(doorName('listAll', table), where)
  return listRows(db, table, narrowing, options as ListOptions) as Promise<Selected<Row, Column, Key>[]>
}

function listRows(db: Db, table: AnyTable, where: Where | undefined, options: ListOptions): Promise<AnyRow[]> {
  const door = doorName('listAll', table)
  const { limit, orderBy, pageSize, maxRows, signal } = options
  // Builds a new request for each window, with the same filter and order, because one list can
  // take several windows. The order must be fixed, or windows read one after another could repeat
  // or skip rows.
  const readWindow: WindowReader = async ({ from, to, count }) => {
    const request = readRequest(db, shownTable(db, table), 'listAll', options, count ? EXACT : undefined)
    const window = ordered(door, db, narrowed(request, where), table, orderBy).range(from, to)
    return checkedWindow(door, await sentOnce(db, window, signal))
  }
  return reading(db, table, [], async () => {
    const pieces = splitLongIn(where)
    if (pieces) {
      const { listOverPieces } = await pieceReaders.load()
      const key = readableKey(db, table, table.pk)
      // Each piece comes back through `listRows` with the options in `asked`, so it follows the
      // same archive and limit rules as an undivided list.
      return listOverPieces(door, pieces, options, key, (piece, asked) => listRows(db, table, piece, asked))
    }
    // Awaited before a window is read, because the request is built in one go and cannot wait for
    // it.
    await ensureEmbedArchive(options.embed)
    // Compared with undefined, so a limit of 0 is not taken for a whole read. `pageSize` and
    // `maxRows` shape only the whole read here.
    if (limit === undefined) {
      const { readAllRows } = await wholeRead.load()
      return readAllRows(readWindow, { label: door, countWhenFull: true, pageSize, maxRows })
    }
    if (!isRowCount(limit)) throw new DoorRefusedError(door, `limit ${limit}: not a count`)
    return readFirstRows(readWindow, limit)
  })
}

/** One window of rows, with the total of all that match. */
export function page<Row, Column extends ColumnOf<Row> = ColumnOf<Row>, Key extends string = never>(
  db: Db,
  table: TableDoor<Row, unknown>,
  window: PageWindow<NoInfer<Row>, Column, Key>,
): Promise<Page<Selected<Row, Column, Key>>> {
  const checked = (where: Where<Row>) => columnWhere(doorName('page', table), where)
  const { where, anyOf } = window
  // Each alternative in `anyOf` gets the same column checks as `where`.
  const asked = { ...(window as PageWindow), where: where && checked(where), anyOf: anyOf?.map(checked) }
  return pageOfRows(db, table, asked) as Promise<Page<Selected<Row, Column, Key>>>
}

function pageOfRows(db: Db, table: AnyTable, window: PageWindow): Promise<Page> {
  const door = doorName('page', table)
  const { where, orderBy, ascending, tiebreakByKey = true } = window
  const counted = isCounted(window)
  // A null total says that no count was asked for, so the empty page says 0 only when one was.
  return reading<Page>(db, table, { rows: [], total: counted ? 0 : null }, async () => {
    // Alternatives in `anyOf` take part in the split here, besides long lists in `where`. Each
    // piece is then read as a page of its own.
    const pieces = pieceFilters(where, window.anyOf)
    if (pieces) {
      const { pageOverPieces } = await pieceReaders.load()
      // The key is left out when the caller turned the tiebreak off, so the pieces follow the same
      // ordering rule as a single request.
      const key = tiebreakByKey ? readableKey(db, table, table.pk) : []
      return pageOverPieces(door, window, pieces, key, (piece) => pageOfRows(db, table, piece))
    }
    await ensureEmbedArchive(window.embed)
    const request = narrowed(readRequest(db, table, 'page', window, counted ? EXACT : undefined), where)
    // With neither an order nor the key, nothing would fix which rows fall in a window, and
    // neighbouring pages could overlap.
    if (!tiebreakByKey && orderingsOf(orderBy).length === 0) {
      throw new DoorRefusedError(door, 'tiebreakByKey: false needs an orderBy')
    }
    const inOrder = ordered(door, db, request, table, orderBy, ascending, tiebreakByKey)
    const { data, count } = checkedWindow(
      door,
      await sentOnce(db, inOrder.range(window.from, window.to), window.signal),
    )
    // Missing data becomes an empty list.
    return { rows: [...(data ?? [])], total: statedTotal(count) }
  })
}

/** The exact number of matching rows. It is never guessed as 0. */
export function count<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  where?: Where<NoInfer<Row>>,
  options: CountOptions = {},
): Promise<number> {
  return countRows(db, table, where && columnWhere(doorName('count', table), where), options)
}

function countRows(db: Db, table: AnyTable, where: Where | undefined, options: CountOptions): Promise<number> {
  const door = doorName('count', table)
  const { archived, includeArchived, includeDeleted, signal } = options
  // Only the archive and deletion options are passed on. With `head` true the request asks for the
  // total without a body.
  const request = (head: boolean) =>
    narrowed(readRequest(db, table, 'count', { archived, includeArchived, includeDeleted }, { ...EXACT, head }), where)
  return reading(db, table, 0, async () => {
    const pieces = splitLongIn(where)
    if (pieces) {
      const counts = await mapLimit(pieces, PIECES_AT_ONCE, (piece) => countRows(db, table, piece, options))
      // Adding is right only while no row matches two pieces: pieces of 3 and 4 rows give 7.
      return counts.reduce((sum, rows) => sum + rows, 0)
    }
    // Replaced by the GET's answer when the HEAD was refused, and the limit of 0 keeps that GET
    // from bringing rows. An error with status 0 is not asked again.
    let answer = await sentOnce(db, request(true), signal)
    // A refused HEAD has no body, so nothing tells an expired token or a visitor from a fault. A GET says why.
    if (answer.error && answer.status > 0) answer = await sentOnce(db, request(false).limit(0), signal)
    // Comes before the total is read, so a refusal is reported as itself and not as
    // `COUNT_UNAVAILABLE`.
    check(door, answer)
    const total = statedTotal(answer.count)
    // Compared with null, because 0 is a valid total.
    if (total !== null) return total
    const error = {
      message: 'the database answered without a total',
      code: COUNT_UNAVAILABLE,
      details: null,
      hint: null,
    }
    throw new DatabaseError(door, error, answer.status)
  })
}
