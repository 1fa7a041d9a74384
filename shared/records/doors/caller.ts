import { errorOfThrown, failure, mapStoreError, success } from '@quendal/data/results'
import { textOr } from '@quendal/data/stored-values'
import { doorWrites } from '@quendal/data/tables/door-list.generated'
import type { RecordsError, RecordsFailure, RecordsResult, StoreError } from '@quendal/data/types'
import { isAbsentDoor } from '@quendal/data/wire/capture-filter'
import { writeResponse } from '@quendal/data/wire/lost-write'
import { announceTableChanged, resetRecords } from '../signals'
import { absentDoorError } from './absent'
import { askRecordsAgain, type RetryOptions } from './ask-again'
import { cachedTableFacts, callKeyOf, type TableFacts } from './cached-table-facts'
import { type DoorArguments, type RecordsDataSource, responseOf, STORE_SCHEMA, type StoreResponse } from './data-source'
import { type RecordsErrorReporter, recordsErrorReporter, reported } from './report'
import { announceWriteEffects } from './write-effects'

/** What a page bundle has brought for one read; nothing when the store is to be asked. */
export type BundledPart = { readonly data: unknown } | undefined

export interface DoorCallerConfig {
  readonly dataSource: RecordsDataSource
  readonly schema?: string
  readonly onError?: RecordsErrorReporter
  readonly absent?: (door: string) => RecordsError
  /** A door that it denies is refused before any call. */
  readonly doorReady?: (door: string) => boolean
  /** Looks among the page bundles that the client holds. */
  readonly held?: (door: string, args: DoorArguments) => BundledPart | Promise<BundledPart>
  /** Told after each write, so that the client can drop what that write has changed. */
  readonly wrote?: (door: string, args: DoorArguments) => void
  readonly retry?: RetryOptions | false
}

export interface DoorCallOptions {
  /** The caller expects refusals: they are logged, not reported. */
  readonly quiet?: boolean
  /** The caller expects that the store may lack the door: that is neither logged nor reported. */
  readonly absentOk?: boolean
  /** Do not look among the page bundles. */
  readonly direct?: boolean
  /** The call reads a fact about a table's shape, which the page may cache. */
  readonly cache?: boolean
  readonly opId?: string
}

/** `where` labels the operation in diagnostics and reports. The caller vouches for `Data`; nothing checks it. */
export type DoorCall = <Data = unknown>(
  door: string,
  args: DoorArguments,
  where: string,
  options?: DoorCallOptions,
) => Promise<RecordsResult<Data>>

function emptyArgumentError(door: string, args: DoorArguments): RecordsError | undefined {
  const name = Object.keys(args).find((name) => name.startsWith('p_') && args[name] === '')
  if (!name) return undefined
  return {
    code: 'invalid_argument',
    message: `${door} was asked with an empty ${name.slice(2)}, so it was not run.`,
    hint: 'The screen asked before it knew what to act on; pass null when there is none.',
  }
}

/** An argument without a value is left out of the request, so the store looks for another function. */
function missingArgumentError(door: string, args: DoorArguments): RecordsError | undefined {
  const names = Object.keys(args).filter((name) => args[name] === undefined)
  if (names.length === 0) return undefined
  return {
    code: 'invalid_argument',
    message: `${door} was asked without ${names.join(', ')}, so it was not run.`,
    hint: 'Name what it should act on and ask again.',
  }
}

/** The one way from a records operation to the store. */
export function recordsDoorCaller(config: DoorCallerConfig): DoorCall {
  const { dataSource, schema = STORE_SCHEMA, absent = absentDoorError, doorReady, held, wrote, retry } = config
  const report = recordsErrorReporter(config.onError)
  const inFlight = new Map<string, { readonly response: Promise<StoreResponse>; readonly facts: TableFacts }>()

  function refuse(error: RecordsError, where: string, { quiet }: DoorCallOptions): RecordsFailure {
    if (!quiet) return reported(report, error, where)
    console.info(`[@quendal/records] ${where}: ${error.code} - ${error.message}`)
    return failure(error)
  }

  function request(door: string, args: DoorArguments, { quiet, absentOk, opId }: DoorCallOptions) {
    const ask = () =>
      dataSource.rpc(door, args, {
        schema,
        ...(quiet && { allowRefusal: true, allowMissing: true }),
        ...(absentOk && { allowAbsentDoor: true }),
        ...(opId && { opId }),
      })
    if (retry === false) return responseOf(ask)
    return askRecordsAgain(ask, { ...retry, safe: !doorWrites(schema, door), timeoutRetry: !('p_chunk' in args) })
  }

  /**
   * Whether what was remembered together with these facts may still serve. The page notices another person when it reads
   * the session, and then clears its caches, as it does after news of a change.
   */
  async function isCurrent(facts: TableFacts): Promise<boolean> {
    await dataSource.readSession?.()
    return cachedTableFacts(dataSource) === facts
  }

  /** Shares the response of an identical read in flight, unless the cache was cleared since it began. */
  async function joined(key: string, facts: TableFacts, ask: () => Promise<StoreResponse>): Promise<StoreResponse> {
    const started = inFlight.get(key)
    if (started?.facts === facts && (await isCurrent(facts))) return started.response
    const response: Promise<StoreResponse> = ask().finally(() => {
      if (inFlight.get(key)?.response === response) inFlight.delete(key)
    })
    inFlight.set(key, { response, facts })
    return response
  }

  function refusalOf(said: StoreError, door: string, args: DoorArguments, where: string, options: DoorCallOptions) {
    if (!said.code || !isAbsentDoor(said.code)) return refuse(mapStoreError(said, where), where, options)
    const missing = missingArgumentError(door, args)
    const sqlstate = said.code
    const error = missing ? { ...missing, sqlstate } : doorReady ? mapStoreError(said, where) : absent(door)
    return options.absentOk ? failure({ ...error, code: 'door_absent', sqlstate }) : refuse(error, where, options)
  }

  function afterWrite(door: string, args: DoorArguments): void {
    resetRecords()
    wrote?.(door, args)
    announceTableChanged(textOr(args.p_table_id, undefined))
    announceWriteEffects(door, args)
  }

  async function bundledPartOf(door: string, args: DoorArguments): Promise<BundledPart> {
    try {
      return await held?.(door, args)
    } catch {
      // The store can still be asked.
      return undefined
    }
  }

  /**
   * A read passes three memories before it costs a request, in this order: the page's cached table facts; the client's
   * page bundles, which first take a bundle that was prefetched for this page; and the identical reads in flight.
   */
  async function call(door: string, args: DoorArguments, where: string, options: DoorCallOptions) {
    const empty = emptyArgumentError(door, args)
    if (empty) return refuse(empty, where, options)

    const readKey = doorWrites(schema, door) ? undefined : callKeyOf(door, args)
    const facts = cachedTableFacts(dataSource)
    const known = (readKey && facts.get(readKey)) || (held && !options.direct && (await bundledPartOf(door, args)))
    if (known && (await isCurrent(facts))) return success(known.data)
    if (doorReady?.(door) === false) return reported(report, absent(door), where)

    const ask = () => request(door, args, options)
    // Whatever became of a write, no later read may join one that began before it.
    const write = async () => writeResponse(await ask().finally(() => inFlight.clear()))
    const { data, error } = await (readKey ? joined(readKey, facts, ask) : write())
    if (error) return refusalOf(error, door, args, where, options)
    if (!readKey) afterWrite(door, args)
    else if (options.cache) facts.set(readKey, { data })
    return success(data)
  }

  // Only arguments that cannot be written as JSON get here, such as a record that holds itself.
  return ((door, args, where, options = {}) =>
    call(door, args, where, options).catch((thrown) =>
      refuse(errorOfThrown(thrown, where), where, options),
    )) as DoorCall
}
