/*
 * Inserts rows and returns them as stored, and settles which organization a save belongs to. An
 * insert passes the door check, fills in a missing organization and creator, moves the test run
 * out of the rows, and only then builds its request. Other code hears of the write once the answer
 * has been checked.
 */
import { readSessionPerson } from '@quendal/auth/custody/session-person'
import { isUuid } from '@quendal/kit/format/ids'
import type { Db } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import {
  activeOrganizationOfSave,
  NO_ACTIVE_ORGANIZATION,
  namedOrganizationOf,
  type SaveOrganization,
} from '../../connection/save-organization'
import type { AnyRow, RestRequest } from '../../rest/client'
import { TEST_RUN_HEADER } from '../../rest/headers'
import { takesHeaders, withSignal } from '../../rest/requests'
import { askAgainIfRolledBack } from '../../wire/ask-again'
import { writeResponse } from '../../wire/lost-write'
import { check } from '../../wire/schema-of'
import { type AnyTable, doorName, type TableDoor } from '../declarations'
import { assertDoor } from '../rules/open-doors'
import { selectOf } from '../rules/select-list'
import { announceTableWrite } from '../table-writes'
import { tableOf } from './read-request'

const isUnset = (value: unknown) => value === null || value === undefined

/**
 * Under the `parent` rule a row whose `org.via` column is filled gets no stamp, while one without
 * a parent is treated like a `binding` row. An organization that the row already names is kept.
 */
function takesActiveOrganization({ org }: AnyTable, row: AnyRow): boolean {
  const belongsByItself = org.rule === 'binding' || (org.rule === 'parent' && isUnset(row[org.via]))
  return belongsByItself && isUnset(row.organization_id)
}

/** `value` is asked once for all rows, and only when one of them needs it. */
async function stamped(
  rows: readonly AnyRow[],
  column: string,
  needsIt: (row: AnyRow) => boolean,
  value: () => Promise<string | undefined>,
): Promise<readonly AnyRow[]> {
  // When no row needs the value, `value` is not called, so an insert that names every organization
  // cannot fail for want of an active one.
  const stamp = rows.some(needsIt) && (await value())
  // Stamped rows are copies, so the caller's objects stay as they were. Without a value the rows
  // pass through unstamped.
  return stamp ? rows.map((row) => (needsIt(row) ? { ...row, [column]: stamp } : row)) : rows
}

/**
 * The run travels as one header for the whole request, so rows without a run join the run that
 * another row names. The same uuid in upper and lower case counts as one run, because each is
 * trimmed and lowercased before it enters the set.
 */
function testRunOf(rows: readonly AnyRow[], door: string): string | null {
  const runs = new Set<string>()
  for (const { test_run_id: given } of rows) {
    if (isUnset(given)) continue
    const run = String(given).trim().toLowerCase()
    if (!isUuid(run)) throw new DoorRefusedError(door, `test_run_id ${given} is not a uuid`)
    runs.add(run)
  }
  if (runs.size > 1) throw new DoorRefusedError(door, 'one test run per insert')
  return [...runs][0] ?? null
}

/**
 * When `run` is set, `rows` no longer carry `test_run_id`, so a request built from them must go
 * through `declare` or the run is lost.
 */
interface RowsToCreate {
  readonly rows: readonly AnyRow[]
  readonly run: string | null
  /** Declares the test run on a request, when there is one. */
  declare(request: RestRequest): RestRequest
}

/** The rows as an insert sends them: with their organization and creator, and their test run moved to a header. */
export async function rowsToCreate(
  db: Db,
  table: AnyTable,
  given: readonly AnyRow[],
  door: string,
): Promise<RowsToCreate> {
  const placed = await stamped(
    given,
    'organization_id',
    (row) => takesActiveOrganization(table, row),
    () =>
      activeOrganizationOfSave(db, door, {
        service: 'a service insert names its organization_id',
        user: `${NO_ACTIVE_ORGANIZATION}, or the save names organization_id with its reason`,
      }),
  )
  // Only a signed-in role on a table with `createdBy` is stamped, and a creator that the row names
  // stays.
  const rows = await stamped(
    placed,
    'created_by',
    (row) => table.createdBy && db.role === 'user' && isUnset(row.created_by),
    // Without a readable session the rows go unstamped, and the database judges them.
    async () => (await readSessionPerson(db.client).catch(() => null))?.userId,
  )
  const run = testRunOf(rows, door)
  if (!run) return { rows, run, declare: (request) => request }
  return {
    rows: rows.map(({ test_run_id: _declared, ...row }) => row),
    run,
    declare(request) {
      // The run has already left the rows, so going on without the header would drop it silently.
      if (!takesHeaders(request)) throw new DoorRefusedError(door, 'client has no setHeader for the test run')
      return request.setHeader(TEST_RUN_HEADER, run)
    },
  }
}

interface InsertOptions {
  readonly signal?: AbortSignal
}

/** Returns the rows as they are stored. */
export function insert<Row, NewRow>(
  db: Db,
  table: TableDoor<Row, NewRow>,
  rows: readonly NoInfer<NewRow>[],
  options?: InsertOptions,
): Promise<Row[]>
export function insert<Row, NewRow>(
  db: Db,
  table: TableDoor<Row, NewRow>,
  row: NoInfer<NewRow>,
  options?: InsertOptions,
): Promise<Row>
export async function insert(
  db: Db,
  table: AnyTable,
  given: unknown,
  { signal }: InsertOptions = {},
): Promise<unknown> {
  // Comes before the rows are prepared, so a refused insert looks up neither organization nor
  // session.
  assertDoor(db, table, 'insert')
  const door = doorName('insert', table)
  const { rows, declare } = await rowsToCreate(db, table, Array.isArray(given) ? given : [given], door)
  // A function, so that a repeated attempt gets a fresh request. The rows are prepared once
  // outside it, so each attempt sends the same organization, creator and run.
  function ask() {
    // Otherwise a column that only some rows name would be null in the others, in place of its default.
    const request = tableOf(db, table).insert(rows, { defaultToNull: false })
    return withSignal(declare(request.select(selectOf(db, table))), signal)
  }
  const stored = check(door, writeResponse(await askAgainIfRolledBack(ask, { signal })))
  // One row is also sent as an array, so the answer must be an array in both cases before its
  // length and first entry are read.
  if (!Array.isArray(stored)) {
    const what = isUnset(stored) ? 'null' : typeof stored
    const reason = `the client answered ${what}, not the stored rows array (insert().select() answers an array)`
    throw new DoorRefusedError(door, reason)
  }
  // An answer without rows announces nothing.
  if (stored.length > 0) announceTableWrite(table, 'insert')
  return Array.isArray(given) ? stored : stored[0]
}

const NOWHERE_TO_SAVE =
  'no organization is active, so there is nowhere to save this. Choose the organization you are working in.'

/** The record's own organization, else the one that the host's port names, else the active one. */
export async function organizationOfWrite(
  db: Db,
  port: SaveOrganization | null | undefined,
  own: string | null | undefined,
  door: string,
): Promise<string> {
  // `||` lets an empty string fall through as well as null. Each source is asked only when the one
  // before it gave nothing, so a record with its own organization never consults the port.
  return (
    own ||
    (await namedOrganizationOf(port))?.organizationId ||
    activeOrganizationOfSave(db, door, { user: NOWHERE_TO_SAVE, service: NOWHERE_TO_SAVE })
  )
}
