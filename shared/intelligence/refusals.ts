/** An agent run was not started, answered or continued. */
export class RunRefused extends Error {
  override readonly name = 'RunRefused'
  /** For programs, which never read the message. */
  readonly kind: string
  declare readonly details?: unknown
  /** Which surface asked for the start. */
  declare surfaceKey?: string

  /** `message` is a sentence for people. `details` is only there when it is given, also as null. */
  constructor(kind: string, message: string, ...given: [details?: unknown]) {
    super(message)
    this.kind = kind
    if (given.length > 0) this.details = given[0]
  }
}

export const SHORTCUT_SOURCE_MISSING =
  "This app cannot start shortcuts: it gave the engine no shortcut source. Start the shortcut's agent or mandate instead."
export const MISSING_PROVENANCE = 'Every start says who started it and where: initiation and surfaceKey are required.'
export const NOT_CONTINUABLE = 'This run has no saved conversation to continue.'
export const NOT_WAITING = 'This run is not waiting for an answer.'
export const NOT_LIMIT_STOPPED = 'This run was not stopped at a limit, so there is nothing to continue from.'

/** The time limit of whoever asked for the result stopped the run. */
export const TIMED_OUT = 'timed_out'

/** Another message of the same conversation is still being answered. */
export const RUN_IN_FLIGHT = 'run_in_flight'
export const RUN_IN_FLIGHT_SENTENCE =
  'This chat is still answering another message. Press Retry once that answer is done.'
/** How long a message waits for the answer before it. */
export const RUN_IN_FLIGHT_WAIT_MS = 120_000

export const SAVE_NOT_DECLARED = 'save_not_declared'

export const ORGANIZATION_CONTEXT_REQUIRED_CODE = 'organization_context_required'
export const NO_ORGANIZATION_SENTENCE =
  'No organization is selected, so nothing was started. Choose an organization, then try again.'
export const SIGNED_OUT_SENTENCE = 'Nobody is signed in, so nothing was started. Sign in, then try again.'
