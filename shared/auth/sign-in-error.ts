/**
 * The refusal of a sign-in door. `status` is given only when the server answered, so a caller tells a
 * request that never got through from a refusal without reading the message.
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
