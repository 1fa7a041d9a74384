/*
 * Runs one database function and returns its checked result. A call first passes the role check,
 * then gets its organization filled in, and only then becomes a request, sent as a shared GET or
 * as a POST. The response passes through the retry after a rollback, the write handling and the
 * signed-out handling, in that order from the inside out. A set that exactly fills a page is
 * refused at the end, because it may be incomplete.
 */
import type { Db } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import { activeOrganizationOfSave, NO_ACTIVE_ORGANIZATION } from '../../connection/save-organization'
import { DEFAULT_PAGE_SIZE, type WireAnswer } from '../../rest/answer'
import type { FunctionArguments } from '../../rest/client'
import { type HeaderOptions, takesHeaders, withHeaders, withHeadersIfAble, withSignal } from '../../rest/requests'
import { doorWrites } from '../../tables/door-list.generated'
import { askAgainIfRolledBack } from '../../wire/ask-again'
import { type CaptureRules, installCaptureFilter, keepFailure } from '../../wire/capture-filter'
import { sentOnce } from '../../wire/joined-reads'
import { writeResponse } from '../../wire/lost-write'
import { check, schemaOf } from '../../wire/schema-of'
import { orSignedOut } from '../../wire/signed-out'
import { type AnyFunction, doorName, type FunctionDoor } from '../declarations'
import { callable, signedOutRefusal } from './callable'

/** The most argument text that goes into an address. Proxies refuse request lines of about 8 kB; 100 uuids fit. */
export const READ_ADDRESS_MAX = 4000

export interface CallOptions extends HeaderOptions, CaptureRules {
  readonly signal?: AbortSignal
  /** Send it as a GET where the arguments fit, so that identical calls share one request. */
  readonly read?: boolean
  /** False sends it exactly once, also after a rollback. */
  readonly askAgain?: boolean
}

export async function call<Arguments extends FunctionArguments, Result>(
  db: Db,
  fn: FunctionDoor<Arguments, Result>,
  args: NoInfer<Arguments>,
  options: CallOptions = {},
): Promise<Result> {
  const door = doorName('call', fn)
  callable(db, fn, door)
  // Worked out once and outside `ask`, so a repeat after a rollback sends the same arguments and
  // organization.
  const sent = await withActiveOrganization(db, fn, door, args ?? {})
  const ask = () => askOnce(db, fn, door, sent, options)
  const retry = { signal: options.signal, keep: keepFailure(options) }
  // A function and not a promise, so that the whole request can be made again when a session
  // arrives after a refusal.
  async function response() {
    const last = await (options.askAgain === false ? ask() : askAgainIfRolledBack(ask, retry))
    return !options.read && (fn.mayWrite || doorWrites(fn.schema, fn.name)) ? writeResponse(last) : last
  }
  const data = await orSignedOut(
    db,
    !fn.roles.includes('anon'),
    async () => check<Result>(door, await response()),
    () => {
      throw signedOutRefusal(door)
    },
  )
  // Exactly a full page cannot be told from a cut-off one: of a set, 999 rows pass and 1,000 are
  // refused. A function that returns one array value is not affected. For a writing function the
  // refusal comes after its changes are saved, so repeating the call would run it again.
  if (fn.returnsSet && Array.isArray(data) && data.length === DEFAULT_PAGE_SIZE) {
    const advice = fn.mayWrite
      ? 'it ran and saved its changes; send fewer per call or read them back'
      : 'use callAll or callPage'
    throw new DoorRefusedError(door, `${data.length} rows may be a cut-off set; ${advice}`)
  }
  return data
}

/** Names the active organization in a call that creates something, so that the database need not guess it. */
async function withActiveOrganization(
  db: Db,
  { organizationArg: name }: AnyFunction,
  door: string,
  args: FunctionArguments,
): Promise<FunctionArguments> {
  // Null, undefined and an empty string all count as not named; any other value is kept as the
  // caller gave it.
  if (!name || (args[name] ?? '') !== '') return args
  const organization = await activeOrganizationOfSave(db, door, {
    service: `a service call names its ${name}`,
    user: `${NO_ACTIVE_ORGANIZATION}, or the call names ${name} with its reason`,
  })
  return { ...args, [name]: organization }
}

function askOnce(
  db: Db,
  fn: AnyFunction,
  door: string,
  args: FunctionArguments,
  options: CallOptions,
): PromiseLike<WireAnswer> {
  if (options.read && fn.mayWrite) {
    throw new DoorRefusedError(door, 'it may write, so it is never sent as a read (drop `read: true`)')
  }
  const asRead = options.read === true && fitsInAddress(door, args)
  const request = schemaOf(db, fn.schema).rpc(fn.name, args, asRead ? { get: true } : undefined)
  const keep = keepFailure(options)
  // A read whose headers the request cannot take stays off the shared path, and
  // `withHeadersIfAble` below deals with them.
  const losesHeaders = Object.keys(options.headers ?? {}).length > 0 && !takesHeaders(request)
  // A shared request cannot follow each caller's own capture rules.
  if (asRead && !keep && !losesHeaders) return sentOnce(db, withHeaders(request, options.headers), options.signal)

  installCaptureFilter(request, keep)
  const signalled = withSignal(request, options.signal)
  // `withSignal` may hand back another object, which then needs the filter too. The comparison
  // avoids installing it twice on the same one.
  if (signalled !== request) installCaptureFilter(signalled, keep)
  return withHeadersIfAble(door, signalled, options)
}

/**
 * Kept for the life of the module, so each door warns once, however many long reads follow.
 */
const saidTooLongToRead = new Set<string>()

function fitsInAddress(door: string, args: FunctionArguments): boolean {
  // Counts the text of the values only, strings as they are and the rest as JSON. A string of
  // 3,997 characters and `[1]` make 4,000 and still fit; one character more does not.
  const texts = Object.values(args).map((value) => (typeof value === 'string' ? value : (JSON.stringify(value) ?? '')))
  if (texts.join('').length <= READ_ADDRESS_MAX) return true
  if (!saidTooLongToRead.has(door)) {
    saidTooLongToRead.add(door)
    console.warn(
      `${door}: its arguments are too long for an address, so this read is sent as POST (no read deadline covers it); ask for fewer at a time`,
    )
  }
  return false
}
