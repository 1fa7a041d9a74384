import { errorOfThrown, failure, mapStoreError, success } from '@quendal/data/results'
import { textOr } from '@quendal/data/stored-values'
import { doorWrites } from '@quendal/data/tables/door-list.generated'
import type { RecordsError, RecordsFailure, RecordsResult, StoreError } from '@quendal/data/types'
import { isAbsentDoor } from '@quendal/data/wire/capture-filter'
import { announceTableChanged, resetRecords } from '../signals'
import { absentDoorError } from './absent'
import { askRecordsAgain, type RetryOptions } from './ask-again'
import { answerOf, type DoorArguments, type RecordsDataSource, STORE_SCHEMA, type StoreAnswer } from './data-source'
import { callKeyOf, keptAnswersOf } from './kept-answers'
import { type RecordsErrorReporter, recordsErrorReporter, reported } from './report'
import { announceWriteEffects } from './write-effects'

export type HeldAnswer = { readonly data: unknown } | undefined

export interface DoorCallerConfig {
  readonly dataSource: RecordsDataSource
  readonly schema?: string
  readonly onError?: RecordsErrorReporter
  readonly absent?: (door: string) => RecordsError
  /** A door that it denies is refused before any call. */
  readonly doorReady?: (door: string) => boolean
  readonly held?: (door: string, args: DoorArguments) => HeldAnswer | Promise<HeldAnswer>
  readonly wrote?: (door: string, args: DoorArguments) => void
  readonly retry?: RetryOptions | false
}

export interface DoorCallOptions {
  /** The caller expects refusals: they are logged, not reported. */
  readonly quiet?: boolean
  /** A store without the door is an answer, not an error. */
  readonly absentOk?: boolean
  /** Past the held answers. */
  readonly direct?: boolean
  /** The answer joins the page's kept answers. */
  readonly keep?: boolean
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
  const inFlight = new Map<string, { readonly answer: Promise<StoreAnswer>; readonly kept: object }>()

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
    if (retry === false) return answerOf(ask)
    return askRecordsAgain(ask, { ...retry, safe: !doorWrites(schema, door), timeoutRetry: !('p_chunk' in args) })
  }

  /** News of a change replaces the kept answers. A read that began under the former ones is too old to join. */
  function joined(key: string, kept: object, ask: () => Promise<StoreAnswer>): Promise<StoreAnswer> {
    const out = inFlight.get(key)
    if (out?.kept === kept) return out.answer
    const answer: Promise<StoreAnswer> = ask().finally(() => {
      if (inFlight.get(key)?.answer === answer) inFlight.delete(key)
    })
    inFlight.set(key, { answer, kept })
    return answer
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

  async function heldAnswerOf(door: string, args: DoorArguments): Promise<HeldAnswer> {
    try {
      return await held?.(door, args)
    } catch {
      // The door itself can still answer.
      return undefined
    }
  }

  async function call(door: string, args: DoorArguments, where: string, options: DoorCallOptions) {
    const empty = emptyArgumentError(door, args)
    if (empty) return refuse(empty, where, options)

    const key = doorWrites(schema, door) ? undefined : callKeyOf(door, args)
    const kept = keptAnswersOf(dataSource)
    const known = (key && kept.get(key)) || (held && !options.direct && (await heldAnswerOf(door, args)))
    if (known) return success(known.data)
    if (doorReady?.(door) === false) return reported(report, absent(door), where)

    const ask = () => request(door, args, options)
    // Whatever became of a write, no later read may join one that began before it.
    const { data, error } = await (key ? joined(key, kept, ask) : ask().finally(() => inFlight.clear()))
    if (error) return refusalOf(error, door, args, where, options)
    if (!key) afterWrite(door, args)
    else if (options.keep) kept.set(key, { data })
    return success(data)
  }

  // Arguments that are no JSON, such as a record that holds itself, are what can throw.
  return ((door, args, where, options = {}) =>
    call(door, args, where, options).catch((thrown) =>
      refuse(errorOfThrown(thrown, where), where, options),
    )) as DoorCall
}
