import {
  answered,
  type CallOptions,
  call,
  DatabaseError,
  type Db,
  DoorRefusedError,
  type FunctionDoor,
  qualified,
} from '@quendal/data'
import { saidOf } from '@quendal/data/connection/errors'
import type { WireError } from '@quendal/data/rest/answer'
import type { Stored } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'

/** The database refused a read of a portal. The message is its own words, which the page may show. */
export class DoorRefusal extends Error {
  override readonly name = 'DoorRefusal'
  /** The function's full name. */
  readonly door: string
  readonly hint: string | null
  readonly code: string | null

  constructor(door: string, failure: WireError) {
    super(saidOf(failure), { cause: failure })
    this.door = door
    this.hint = failure.hint || null
    this.code = failure.code || null
  }
}

type Arguments = Readonly<Record<string, unknown>>

/** Calls a function over the person's connection. A refusal is thrown as a `DoorRefusal`. */
export type DoorCaller = <Given extends Arguments, Result>(
  db: Db,
  door: FunctionDoor<Given, Result>,
  args: NoInfer<Given>,
  options?: CallOptions,
) => Promise<Result>

/** Every failure is a refusal, also one that comes from the page's own rules. */
export const answeringCall: DoorCaller = async (db, door, args, options) => {
  const { data, error } = await answered(() => call(db, door, args, options))
  if (error) throw new DoorRefusal(qualified(door), error)
  return data
}

/**
 * Only the database's own words are a refusal. Any other failure passes as it is, since its words are for engineers. So
 * does that of a gateway, which has no code.
 */
export const refusingCall: DoorCaller = async (db, door, args, options) => {
  try {
    return await call(db, door, args, options)
  } catch (failure) {
    const isRefusal = failure instanceof DatabaseError && failure.code
    throw isRefusal ? new DoorRefusal(qualified(door), failure.cause) : failure
  }
}

const RELOAD = 'Reload; if it happens again, report it.'

interface DocumentOptions {
  /** A required key may be null. */
  readonly presentOnly?: boolean
  /** These alone may be null. */
  readonly mayBeNull?: readonly string[]
}

/** The answer as a document that has these keys. */
export function checkedDocument(
  answer: unknown,
  label: string,
  required: readonly string[] = [],
  { presentOnly = false, mayBeNull = [] }: DocumentOptions = {},
): Stored {
  if (!isRecord(answer)) throw new DoorRefusedError(label, `answered something that is not a document. ${RELOAD}`)
  const mayLack = (key: string) => presentOnly || mayBeNull.includes(key)
  const missing = required.filter((key) => !Object.hasOwn(answer, key) || (answer[key] === null && !mayLack(key)))
  if (missing.length === 0) return answer
  throw new DoorRefusedError(label, `answered a document without ${missing.join(', ')}. ${RELOAD}`)
}
