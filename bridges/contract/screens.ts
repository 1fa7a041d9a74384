import type { BridgeOf, Methods } from './bridge'
import type { ProviderChoice, SignInAsks } from './sign-in'

/** The shell's pages that an app window shows in place of its app, each as `<name>.html`. */
export const SCREEN_NAMES = ['offline', 'problem', 'signed-out', 'signing-in'] as const

export type ScreenName = (typeof SCREEN_NAMES)[number]

/** Built pages are local files too. The handlers, which know the whole path, check once more. */
export const isScreenPath = (path: string) => SCREEN_NAMES.some((name) => path.endsWith(`/renderer/${name}.html`))

export type ScreenPage = 'sign_up' | 'forgot_password'

export interface SignInChoices {
  readonly providers: readonly ProviderChoice[]
}

export interface ScreenAsks extends SignInAsks<'screen'> {
  'screen:retry'(): void
  /** Null in a single-app copy, which has no account. */
  'screen:sign-in-choices'(): SignInChoices | null
  'screen:page'(page: ScreenPage): void
  /** Removes the app, once the person has confirmed it. */
  'screen:remove'(): void
  'screen:home'(): void
}

export const SCREENS_METHODS = {
  retry: { ask: 'screen:retry' },
  signIn: { ask: 'screen:sign-in' },
  signInChoices: { ask: 'screen:sign-in-choices' },
  passwordSignIn: { ask: 'screen:password' },
  createAccount: { ask: 'screen:create-account' },
  codeSignIn: { ask: 'screen:code' },
  mailCode: { ask: 'screen:mail-code' },
  abandonReset: { ask: 'screen:abandon-reset' },
  page: { ask: 'screen:page' },
  remove: { ask: 'screen:remove' },
  home: { ask: 'screen:home' },
} as const satisfies Methods<ScreenAsks, unknown>

/** `companyApp` on an app window's own screens. */
export type ScreensBridge = BridgeOf<typeof SCREENS_METHODS, ScreenAsks, unknown>
