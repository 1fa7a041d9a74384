// This door stands apart from the facade's other doors, because the desktop process uses it alone.
import { answered, type DoorAnswer } from '../connection/answered'
import type { Db } from '../connection/db'
import { bodiesOnFirstCall } from '../lazy'
import type { FunctionArguments } from '../rest/client'
import { functionDoorOf } from './declarations'
import type { CallOptions } from './functions/call'

export const call = bodiesOnFirstCall(() => import('./functions/call'))('call')

/** Calls a function that has no declaration. A failure is returned, not thrown. */
export function answeredCall(
  db: Db,
  schema: string,
  name: string,
  args: FunctionArguments = {},
  options?: CallOptions,
): Promise<DoorAnswer> {
  return answered(() => call(db, functionDoorOf(schema, name), args, options))
}
