import type { Refusal, ScreensBridge } from '@quendal/bridges/contract'
import { reported } from '../reported'

/** What the first screen's bridge and the screens bridge offer alike. */
export type SignInBridge = Pick<
  ScreensBridge,
  'signIn' | 'passwordSignIn' | 'createAccount' | 'codeSignIn' | 'mailCode' | 'abandonTyped' | 'page'
>

export interface CreateAccountOperations {
  create(email: string, password: string): Promise<Refusal>
  verify(email: string, code: string, password: string): Promise<Refusal>
  resend(email: string): Promise<Refusal>
  abandon(): void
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
  /** Called when the person leaves the form. Its error then means nothing any more, and no answer may still sign them in. */
  onLeave?(): void
  readonly createAccount?: CreateAccountOperations
  readonly reset?: ResetOperations
}

export function passwordOperations(bridge: SignInBridge): {
  createAccount: CreateAccountOperations
  reset: ResetOperations
} {
  const abandon = reported(() => bridge.abandonTyped())
  return {
    createAccount: {
      create: (email, password) => bridge.createAccount(email, password),
      verify: (email, code, password) => bridge.codeSignIn('signup', email, code, password),
      resend: (email) => bridge.mailCode('signup', email),
      abandon,
    },
    reset: {
      send: (email) => bridge.mailCode('recovery', email),
      reset: (email, code, newPassword) => bridge.codeSignIn('recovery', email, code, newPassword),
      abandon,
    },
  }
}
