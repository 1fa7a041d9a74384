// Functions that return many rows. `call` cannot tell whether a full response holds all of them; these doors can.
import type { Db } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import { statedTotal } from '../../rest/answer'
import {
  type AnyRow,
  type ColumnOf,
  type CountMode,
  type FunctionArguments,
  narrowed,
  type Where,
} from '../../rest/client'
import { type HeaderOptions, withHeadersIfAble, withSignal } from '../../rest/requests'
import { askAgainIfRolledBack } from '../../wire/ask-again'
import { check, schemaOf } from '../../wire/schema-of'
import { doorName, type FunctionDoor, functionDoorOf } from '../declarations'
import { readAllRows } from '../reads/whole-read'
import { checkedWindow, isRowCount, readFirstRows, type WindowReader } from '../reads/windows'
import { assertColumns, columnWhere } from '../rules/column-names'
import { type Embed, embedParts } from '../rules/embed-shape'
import { type Ordering, orderAll } from '../rules/ordering'
import { callable } from './callable'

export interface CallAllOptions<Row = AnyRow> {
  /** It must end on a key, so that windows neither repeat nor skip a row. `function`: its own ORDER BY does. */
  readonly order: readonly Ordering<ColumnOf<Row>>[] | 'function'
  /**
   * Left out or empty, it takes whole rows.
   */
  readonly columns?: readonly ColumnOf<Row>[]
  readonly embed?: Embed
  readonly where?: Where<Row>
  readonly limit?: number
  /**
   * This and `maxRows` apply only when the whole set is read; with a `limit` they have no effect.
   */
  readonly pageSize?: number
  readonly maxRows?: number
  readonly signal?: AbortSignal
}

/** Every row of the function's set (or the first `limit`), or a failure. */
export async function callAll<Arguments extends FunctionArguments, Row = AnyRow>(
  db: Db,
  fn: FunctionDoor<Arguments, readonly Row[]> | FunctionDoor<Arguments>,
  args: NoInfer<Arguments>,
  options: CallAllOptions<NoInfer<Row>>,
): Promise<Row[]> {
  const door = doorName('callAll', fn)
  const refuse = (reason: string): never => {
    throw new DoorRefusedError(door, reason)
  }
  const { order, columns = [], where, limit, pageSize, maxRows, signal } = options
  callable(db, fn, door)
  // The text `function` passes this check too, since it has a length. A missing or empty list is
  // refused, because windows without a fixed order could repeat or skip rows.
  if (!order?.length) refuse('a paged read needs an order ending on a key (or "function": its own ORDER BY)')
  assertColumns(door, columns)
  const embeds = embedParts(options.embed, (part) =>
    refuse(`embed ${part} is not a relation expression like "stage:agent_run_stage(id,name)"`),
  )
  // An absent `limit` means the whole set, so 0 is refused and not taken for "no limit".
  if (limit !== undefined && !isRowCount(limit)) refuse('limit is a count of rows (1 or more)')

  // Naming only an embed would drop the function's own columns, so `*` is added: the embed `{ a:
  // 'b(c)' }` gives `*,a:b(c)`. With neither columns nor embeds the text is empty and no select is
  // sent.
  const select = [...(columns.length === 0 && embeds.length > 0 ? ['*'] : columns), ...embeds].join(',')
  const readWindow: WindowReader = async ({ from, to, count }) => {
    // Builds a new request at every call, so that a repeat after a rollback does not reuse one
    // already sent.
    function ask() {
      const request = schemaOf(db, fn.schema).rpc(fn.name, args, count ? { count: 'exact' } : undefined)
      const rows = narrowed(select ? request.select(select) : request, where && columnWhere(door, where))
      // With `function` no ordering is added, so the rows keep the order the function gives them.
      return withSignal(order === 'function' ? rows : orderAll(door, rows, order), signal).range(from, to)
    }
    return checkedWindow(door, await askAgainIfRolledBack(ask, { signal }))
  }
  // Without a `limit` the windows are read until the set is whole, within `maxRows`; with one,
  // only the first rows are fetched.
  const rows =
    limit === undefined
      ? readAllRows(readWindow, { label: door, pageSize, maxRows, signal })
      : readFirstRows(readWindow, limit)
  // The cast only tells the compiler the row type; the columns are not compared with it here.
  return rows as Promise<Row[]>
}

export interface CallPagedOptions extends HeaderOptions {
  /** Row offsets from 0, both included. */
  readonly range: readonly [from: number, to: number]
  readonly count?: CountMode
  readonly order?: readonly Ordering[]
  /** False sends it exactly once, also after a rollback. */
  readonly askAgain?: boolean
  readonly signal?: AbortSignal
}

/** Returns exactly the window that was asked for. The function needs no declaration. */
export async function callPaged<Row = AnyRow>(
  db: Db,
  schema: string,
  name: string,
  args: FunctionArguments,
  options: CallPagedOptions,
): Promise<{ rows: Row[]; count: number | null }> {
  // The door made from the two names only labels messages. No role check runs here, unlike in
  // `callAll`, so a missing permission shows up in the response.
  const door = doorName('callPaged', functionDoorOf(schema, name))
  const { range, count, order = [], signal } = options
  const [from, to] = range
  // Both ends are included, so `[0, 0]` is one row and `[0, 99]` is a hundred, while `[5, 4]` and
  // `[0, 1.5]` are refused.
  if (!Number.isInteger(from) || !Number.isInteger(to) || from < 0 || to < from) {
    throw new DoorRefusedError(door, 'range is row offsets, to >= from >= 0')
  }
  function ask() {
    const request = withHeadersIfAble(door, schemaOf(db, schema).rpc(name, args, count && { count }), options)
    return withSignal(orderAll(door, request, order).range(from, to), signal)
  }
  // A repeat calls `ask` again and asks for the same window.
  const answer = await (options.askAgain === false ? ask() : askAgainIfRolledBack(ask, { signal }))
  // A null result becomes an empty list, while the total may stay null when none is stated.
  return { rows: check<Row[] | null>(door, answer) ?? [], count: statedTotal(answer.count) }
}
