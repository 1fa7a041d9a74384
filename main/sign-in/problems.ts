import { SignInError } from '@quendal/auth/sign-in-error'
import { ACCOUNT_EXISTS, EMAIL_INVALID, EMAIL_NOT_CONFIRMED, PASSWORD_TOO_WEAK } from '@quendal/bridges/contract'
import { messageOf } from '@quendal/kit/message-of'
import { blamesClock } from '../requests'

/** "wrong" also covers an account without a password, so that nobody can find out who has an account. */
export const PASSWORD_PROBLEM_LINE = {
  wrong: 'Wrong email or password.',
  unconfirmed: EMAIL_NOT_CONFIRMED,
  wait: 'Too many tries. Wait a few minutes.',
  unavailable: 'Sign-in unavailable. Try again.',
  offline: 'No connection.',
  clock: 'This computer’s date looks wrong.',
  failed: 'Sign-in didn’t finish. Try again.',
} as const

export const CREATE_ACCOUNT_PROBLEM_LINE = {
  exists: ACCOUNT_EXISTS,
  email: EMAIL_INVALID,
  wait: PASSWORD_PROBLEM_LINE.wait,
  weak: PASSWORD_TOO_WEAK,
  offline: PASSWORD_PROBLEM_LINE.offline,
  clock: PASSWORD_PROBLEM_LINE.clock,
  failed: 'Account not created.',
} as const

export const CODE_PROBLEM_LINE = {
  wrong: 'Wrong code.',
  expired: 'Code expired. Resend.',
  wait: PASSWORD_PROBLEM_LINE.wait,
  weak: CREATE_ACCOUNT_PROBLEM_LINE.weak,
  unavailable: PASSWORD_PROBLEM_LINE.unavailable,
  offline: PASSWORD_PROBLEM_LINE.offline,
  clock: PASSWORD_PROBLEM_LINE.clock,
  failed: 'Code not accepted. Try again.',
} as const

export type PasswordProblem = keyof typeof PASSWORD_PROBLEM_LINE
export type CreateAccountProblem = keyof typeof CREATE_ACCOUNT_PROBLEM_LINE
export type CodeProblem = keyof typeof CODE_PROBLEM_LINE

interface NotSignedIn<Problem> {
  readonly ok: false
  readonly problem: Problem
  /** For the error ledger. The person is shown the problem's line. */
  readonly detail: string
}

export type SignInAnswer<Problem = PasswordProblem | CreateAccountProblem | CodeProblem> =
  { readonly ok: true } | NotSignedIn<Problem>

export function notSignedIn<const Problem>(problem: Problem, detail: string): NotSignedIn<Problem> {
  return { ok: false, problem, detail }
}

/** Why no response came. */
export function notReached(detail: string): NotSignedIn<'offline' | 'clock'> {
  return notSignedIn(blamesClock(detail) ? 'clock' : 'offline', detail)
}

/** What a server said, as far as the rules below look at it. */
export interface Said {
  readonly status: number
  /** Empty when it sent none. */
  readonly code: string
}

/** The auth service's refusal behind a failure; null when it never responded. */
export function refusalIn(failure: unknown): (Said & { readonly reason: string }) | null {
  if (!(failure instanceof SignInError) || failure.status === undefined) return null
  return { status: failure.status, code: failure.code ?? '', reason: failure.reason }
}

const isGatewayTrouble = (status: number) => status >= 502 && status <= 504

const isRateLimit = ({ status, code }: Said) =>
  status === 429 || code === 'over_request_rate_limit' || code === 'over_email_send_rate_limit'

/** Why a password that brought no session was not accepted. */
export function passwordProblemOf({ status, code }: Said): NotSignedIn<PasswordProblem> {
  if (['invalid_credentials', 'invalid_grant', 'user_not_found'].includes(code)) return notSignedIn('wrong', code)
  if (code === 'email_not_confirmed') return notSignedIn('unconfirmed', code)
  if (status === 429 || code === 'over_request_rate_limit') return notSignedIn('wait', code || '429')
  return notSignedIn(isGatewayTrouble(status) ? 'unavailable' : 'failed', `${status} ${code || 'no answer'}`)
}

export function createAccountProblemOf(failure: unknown): NotSignedIn<CreateAccountProblem> {
  const refusal = refusalIn(failure)
  if (!refusal) return notReached(messageOf(failure))
  const { code, reason } = refusal
  if (code === 'user_already_exists' || code === 'email_exists') return notSignedIn('exists', code)
  if (isRateLimit(refusal)) return notSignedIn('wait', code || '429')
  if (code === 'weak_password') return notSignedIn('weak', reason)
  if (code === 'email_address_invalid' || code === 'validation_failed') return notSignedIn('email', code)
  return notSignedIn('failed', reason)
}

/** The server refuses a wrong code and an old one alike; only the caller knows whether the code has `outlived` its life. */
export function codeProblemOf(said: Said, outlived = false): CodeProblem {
  const { status, code } = said
  if (isRateLimit(said)) return 'wait'
  if (code === 'weak_password') return 'weak'
  if (isGatewayTrouble(status) || code === 'unavailable') return 'unavailable'
  if (code === 'otp_expired' || code === 'invalid_credentials' || status === 403) return outlived ? 'expired' : 'wrong'
  return 'failed'
}
