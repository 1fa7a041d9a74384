import { textFieldOf, textOf } from '@quendal/kit/unknown-value'

type OAuthErrorCode =
  | 'config_missing'
  | 'unsupported_environment'
  | 'callback_error'
  | 'callback_incomplete'
  | 'state_mismatch'
  | 'verifier_lost'
  | 'attempt_expired'
  | 'token_exchange_failed'
  | 'superseded'
  | 'invalid_token'
  | 'grant_refused'
  | 'transient'

export class OrvekOAuthError extends Error {
  override readonly name: string = 'OrvekOAuthError'
  readonly code: OAuthErrorCode

  constructor(code: OAuthErrorCode, message: string) {
    super(message)
    this.code = code
  }
}

/** The refresh token is no longer honoured. Only this ends a session. */
export class GrantRefusedError extends OrvekOAuthError {
  override readonly name = 'GrantRefusedError'
  readonly serverCode: string

  constructor(serverCode: string, detail: string) {
    super('grant_refused', `sign-in refused (${serverCode}): ${detail}`)
    this.serverCode = serverCode
  }
}

/** The service sent no usable response. The next request may succeed, so the session stays. */
export class TransientAuthError extends OrvekOAuthError {
  override readonly name = 'TransientAuthError'

  constructor(detail: string) {
    super('transient', detail)
  }
}

/** The beginning of a text from outside, short enough to be quoted in a message. */
export const excerpt = (text: string) => text.slice(0, 200)

export const excerptOfFailure = (failure: unknown) => excerpt(textFieldOf(failure, 'message') || textOf(failure))
