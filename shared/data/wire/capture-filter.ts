// A host may wrap its client so that failures are recorded. Through this key a request is told which outcomes the
// caller expects, so that they are not recorded as failures. No client of this application uses it.
import type { WireError } from '../rest/answer'

export const SET_CAPTURE_FILTER = Symbol.for('orvek.backendCaptureFilter')

/** Returns whether the failure is to be recorded. */
export type CaptureFilter = (failure: WireError) => boolean

export interface CaptureRules {
  /** The caller expects that the function may not exist. */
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
