/** Null when it worked, else the one line to show. */
export type Refusal = string | null

/** The one refusal of a code and a new password that is about the password. */
export const PASSWORD_TOO_WEAK = 'Password too weak.'

/** The refusals of a new account that are about its address. */
export const ACCOUNT_EXISTS = 'Account exists.'
export const EMAIL_INVALID = 'Invalid email.'

/** The one refusal of a password that a mailed code mends. */
export const EMAIL_NOT_CONFIRMED = 'Email not confirmed.'

export type CodeType = 'signup' | 'recovery'

export interface ProviderChoice {
  readonly id: string
  readonly label: string
}

/** The account's sign-in, which the first screen and an app's screens offer alike. */
interface SignInVerbs {
  /** Starts in the system browser. */
  'sign-in'(provider?: string): void
  password(email: string, password: string): Refusal
  'create-account'(email: string, password: string): Refusal
  /** The password is the new one for "recovery"; for "signup" the one just chosen, tried when the code fails. */
  code(type: CodeType, email: string, code: string, password: string): Refusal
  'mail-code'(type: CodeType, email: string): Refusal
  /** The person gives up a "recovery". Its code may have been accepted already, though the new password was not. */
  'abandon-reset'(): void
}

export type SignInAsks<Group extends string> = {
  [Verb in keyof SignInVerbs as `${Group}:${Verb}`]: SignInVerbs[Verb]
}
