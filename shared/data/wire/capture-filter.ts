// A host may wrap its client to file failures. Through this key a request is told which failures are none.
// No client of this application answers the key.
import type { WireError } from '../rest/answer'

export const SET_CAPTURE_FILTER = Symbol.for('orvek.backendCaptureFilter')

/** True files the failure. */
export type CaptureFilter = (failure: WireError) => boolean

export interface CaptureRules {
  /** A function that does not exist is no failure to file. */
  readonly absentDoorOk?: boolean
  readonly refusalIsAnswer?: (failure: WireError) => boolean
}

export const isAbsentDoor = (code: string | null | undefined) => code === 'PGRST202' || code === '42883'

/** The caller's rules as one filter; nothing when it has none. */
export function keepFailure({ absentDoorOk, refusalIsAnswer }: CaptureRules): CaptureFilter | undefined {
  if (!absentDoorOk && !refusalIsAnswer) return undefined
  return (failure) => !(absentDoorOk && isAbsentDoor(failure.code)) && !refusalIsAnswer?.(failure)
}

export function installCaptureFilter(request: object, filter: CaptureFilter | undefined): void {
  const setFilter: unknown = Reflect.get(request, SET_CAPTURE_FILTER)
  if (filter && typeof setFilter === 'function') setFilter.call(request, filter)
}
