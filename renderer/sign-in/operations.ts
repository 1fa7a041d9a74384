import type { Refusal, ScreensBridge } from '@quendal/bridges/contract'
import { reported } from '../reported'

/** What the first screen's bridge and the screens bridge offer alike. */
export type SignInBridge = Pick<
  ScreensBridge,
  'signIn' | 'passwordSignIn' | 'createAccount' | 'codeSignIn' | 'mailCode' | 'abandonReset' | 'page'
>

export interface CreateAccountOperations {
  create(email: string, password: string): Promise<Refusal>
  verify(email: string, code: string, password: string): Promise<Refusal>
  resend(email: string): Promise<Refusal>
}

export interface ResetOperations {
  send(email: string): Promise<Refusal>
  reset(email: string, code: string, newPassword: string): Promise<Refusal>
  abandon(): void
}

/** The caller's side of signing in with a password. */
export interface PasswordSignIn {
  readonly busy: boolean
  readonly error: Refusal
  onSubmit(email: string, password: string): void
  /** Called when the person leaves the form. Its error, and an answer still to come, then mean nothing any more. */
  onLeave?(): void
  readonly createAccount?: CreateAccountOperations
  readonly reset?: ResetOperations
}

export function passwordOperations(bridge: SignInBridge): {
  createAccount: CreateAccountOperations
  reset: ResetOperations
} {
  return {
    createAccount: {
      create: (email, password) => bridge.createAccount(email, password),
      verify: (email, code, password) => bridge.codeSignIn('signup', email, code, password),
      resend: (email) => bridge.mailCode('signup', email),
    },
    reset: {
      send: (email) => bridge.mailCode('recovery', email),
      reset: (email, code, newPassword) => bridge.codeSignIn('recovery', email, code, newPassword),
      abandon: reported(() => bridge.abandonReset()),
    },
  }
}
