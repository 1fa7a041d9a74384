/**
 * Pairs each refusal code with its HTTP status and message, and defines the error that carries
 * them. Code that throws names just the code, and the constructor looks up the rest, so one code
 * can't be sent with two statuses. `as const` keeps keys and statuses as literal types, so an
 * unlisted code doesn't compile.
 */
const REFUSALS = {
  invalid_credentials: [400, 'Invalid login credentials'],
  email_not_confirmed: [400, 'Email not confirmed'],
  email_address_invalid: [400, 'Email address is invalid'],
  validation_failed: [400, 'The request is not valid'],
  refresh_token_not_found: [400, 'Invalid Refresh Token: Refresh Token Not Found'],
  refresh_token_already_used: [400, 'Invalid Refresh Token: Already Used'],
  oauth_client_not_found: [400, 'Invalid client_id or redirect_uri'],
  no_authorization: [401, 'This endpoint requires a valid Bearer token'],
  bad_jwt: [403, 'invalid JWT: unable to parse or verify signature, or the token is expired'],
  session_not_found: [403, 'Session from session_id claim in JWT does not exist'],
  otp_expired: [403, 'Token has expired or is invalid'],
  weak_password: [422, 'Password should be at least 8 characters.'],
  over_email_send_rate_limit: [429, 'For security purposes, you can only request this again in a moment.'],
  unexpected_failure: [500, 'Error generating ID token'],
} as const

/** A refusal by the auth service. Each of its routes writes it in its own form. */
export class AuthRefusal extends Error {
  /**
   * The union of the literal statuses in the table, not plain `number`, so that Hono's `c.json`
   * takes it without a cast.
   */
  readonly status: (typeof REFUSALS)[keyof typeof REFUSALS][0]

  constructor(readonly code: keyof typeof REFUSALS) {
    super(REFUSALS[code][1])
    this.status = REFUSALS[code][0]
  }
}
