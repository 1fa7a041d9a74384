/**
 * A sign-in operation was refused or failed. `status` is only there when the server responded, so that callers can tell
 * a refusal from a request that never got through.
 */
export class SignInError extends Error {
  override readonly name = 'SignInError'
  readonly door: string
  /** The auth server's own words, without the door. */
  readonly reason: string
  declare readonly status?: number
  declare readonly code?: string

  constructor(door: string, reason: string, status?: number, code?: string, cause?: unknown) {
    super(`${door}: ${reason}`, cause === undefined ? undefined : { cause })
    this.door = door
    this.reason = reason
    if (status !== undefined) this.status = status
    if (code !== undefined) this.code = code
  }
}
