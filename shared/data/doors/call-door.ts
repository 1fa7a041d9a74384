// Apart from the other doors of the facade, because the desktop process has this one alone.
import { answered, type DoorAnswer } from '../connection/answered'
import type { Db } from '../connection/db'
import { bodiesOnFirstCall } from '../lazy'
import type { FunctionArguments } from '../rest/client'
import { functionDoorOf } from './declarations'
import type { CallOptions } from './functions/call'

export const call = bodiesOnFirstCall(() => import('./functions/call'))('call')

/** Calls a function that has no declaration, and answers instead of throwing. */
export function answeredCall(
  db: Db,
  schema: string,
  name: string,
  args: FunctionArguments = {},
  options?: CallOptions,
): Promise<DoorAnswer> {
  return answered(() => call(db, functionDoorOf(schema, name), args, options))
}
