import type { WireError } from '../rest/answer'

const WEB_PAGE = /^(<!doctype html|<html[\s>]|<!--\s*\[if)/i

/** The words of a failure: never blank, and never the markup of a gateway's error page. */
export function saidOf(cause: WireError, status?: number): string {
  const said = [cause.message, cause.details, cause.hint]
    .map((text) => (typeof text === 'string' ? text.trim() : ''))
    .find(Boolean)
  const heard = typeof status === 'number' && status > 0
  if (said === undefined) {
    return heard ? `HTTP ${status} with no message from the database` : 'no answer and no message from the database'
  }
  if (!WEB_PAGE.test(said)) return said
  return `the gateway answered with a web error page (HTTP ${heard ? status : 'status unknown'}): the database was not reached`
}

/**
 * The database or its gateway responded with an error. The sentences that people read are chosen by the form of this
 * message.
 */
export class DatabaseError extends Error {
  override readonly name = 'DatabaseError'
  readonly door: string
  override readonly cause: WireError
  declare readonly status?: number

  constructor(door: string, cause: WireError, status?: number) {
    super(`${door}: ${saidOf(cause, status)}${cause.code ? ` (${cause.code})` : ''}`)
    this.door = door
    this.cause = cause
    if (typeof status === 'number') this.status = status
  }

  get code(): string | null {
    return this.cause.code
  }
}

const ORGANIZATION_REQUIRED = 'organization_context_required'

/**
 * A door refused a call by itself. With one of the two flags that is an ordinary state, such as being signed out.
 * Without them it is a defect in the calling code.
 */
export class DoorRefusedError extends Error {
  override readonly name = 'DoorRefusedError'
  readonly door: string
  readonly reason: string
  readonly signedOut: boolean
  readonly noOrganization: boolean
  declare readonly code?: typeof ORGANIZATION_REQUIRED

  constructor(door: string, reason: string, flags: { signedOut?: boolean; noOrganization?: boolean } = {}) {
    super(`${door}: ${reason}`)
    this.door = door
    this.reason = reason
    this.signedOut = flags.signedOut === true
    this.noOrganization = flags.noOrganization === true
    if (this.noOrganization) this.code = ORGANIZATION_REQUIRED
  }
}

/** A read could not collect all rows. Whoever catches it must not go on with a shorter list. */
export class IncompleteReadError extends Error {
  override readonly name = 'IncompleteReadError'
  readonly label: string
  readonly collected: number
  readonly expected: number | null
  /** The total that a later window stated, when rows changed during the read. */
  readonly movedTo: number | null

  constructor(
    label: string,
    collected: number,
    expected: number | null,
    detail: string,
    movedTo: number | null = null,
  ) {
    const of = expected === null ? '' : ` of ${expected}`
    const moved = movedTo === null ? '' : `, the total moved to ${movedTo} during the read`
    super(
      `readAllRows(${label}): ${detail} — collected ${collected}${of}${moved}. Refusing to return a partial list (a truncated read decides wrongly).`,
    )
    this.label = label
    this.collected = collected
    this.expected = expected
    this.movedTo = movedTo
  }
}
