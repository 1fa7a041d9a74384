import type { BridgeOf, Methods } from './bridge'
import type { ProviderChoice, Refusal, SignInAsks } from './sign-in'

export interface ListedApp {
  /** An app's id; a suggestion's key. */
  readonly id: string
  readonly name: string
  readonly company: string
  readonly icon: string | null
  /** The picture is the app's own, not one that the web site draws for the company. */
  readonly ownIcon: boolean
  readonly section: string | null
  readonly kind: string | null
  readonly companyLogo: string | null
  readonly companyAbbreviation?: string
  /** The one that it has chosen, if any. */
  readonly companyColor?: string
  readonly companyMember?: true
  /** Only on a suggestion: the key that makes the person's own app of it. */
  readonly suggestion?: string
  readonly draft?: true
}

/** A listed app as the home draws it. Its `companyLogo` is a `data:` address once the picture has been read. */
export interface HomeApp extends ListedApp {
  /** Its face, as a `data:` address. */
  readonly icon: string
  /** The face lacks the app's picture, which is being read. */
  readonly awaitsPicture?: boolean
  /** Installed on this computer. */
  readonly added: boolean
  readonly docked: boolean
  /** An installed app in place of a list that was not read, so that its company's mark is not known. */
  readonly unlisted?: true
}

export interface HomeStarter {
  readonly key: string
  readonly name: string
  /** Its face, as a `data:` address. */
  readonly icon: string
}

export interface ProblemLine {
  readonly id: string
  readonly line: string
  readonly tone: 'neutral' | 'danger'
  /** The line offers Try Again, which asks for the state again. */
  readonly retry?: boolean
}

export type FirstScreenMode = 'welcome' | 'add'

export interface FirstScreenState {
  readonly mode: FirstScreenMode
  /** False in a single-app copy, which has no account. */
  readonly canSignIn: boolean
  readonly signedIn: boolean
  /** The account's sign-in waits for the browser. */
  readonly waiting: boolean
  /** The person signed out on this computer. */
  readonly signedOut: boolean
  readonly problem: ProblemLine | null
  /** The company of the app that was in front last. */
  readonly lastCompany: string | null
  readonly apps: readonly HomeApp[]
  /** Offered only to a person whose list is empty. */
  readonly starters: readonly HomeStarter[]
  readonly canKeepInDock: boolean
  readonly canBuild: boolean
  readonly email: string | null
  readonly providers: readonly ProviderChoice[]
}

export type FirstScreenPage = 'new_app' | 'sign_up' | 'forgot_password' | 'help'

export interface FirstScreenAsks extends SignInAsks<'first-screen'> {
  'first-screen:state'(): FirstScreenState | null
  'first-screen:sign-out'(): void
  /** Drops the sign-in that waits for the browser. */
  'first-screen:cancel'(): void
  'first-screen:page'(page: FirstScreenPage): void
  'first-screen:build'(text: string): void
  'first-screen:add'(): void
  'first-screen:home'(): void
  /** A listed app's id or a starter's key. */
  'first-screen:open-app'(id: string): Refusal
  'first-screen:keep-in-dock'(id: string, on: boolean): void
  /** What the person typed or pasted on Add App. */
  'first-screen:open'(text: string): Refusal
}

export interface FirstScreenEvents {
  'first-screen:changed': []
}

export const FIRST_SCREEN_METHODS = {
  state: { ask: 'first-screen:state' },
  signIn: { ask: 'first-screen:sign-in' },
  passwordSignIn: { ask: 'first-screen:password' },
  createAccount: { ask: 'first-screen:create-account' },
  codeSignIn: { ask: 'first-screen:code' },
  mailCode: { ask: 'first-screen:mail-code' },
  abandonReset: { ask: 'first-screen:abandon-reset' },
  signOut: { ask: 'first-screen:sign-out' },
  cancel: { ask: 'first-screen:cancel' },
  page: { ask: 'first-screen:page' },
  build: { ask: 'first-screen:build' },
  addApp: { ask: 'first-screen:add' },
  home: { ask: 'first-screen:home' },
  openApp: { ask: 'first-screen:open-app' },
  keepInDock: { ask: 'first-screen:keep-in-dock' },
  open: { ask: 'first-screen:open' },
  onChanged: { listen: 'first-screen:changed' },
} as const satisfies Methods<FirstScreenAsks, FirstScreenEvents>

/** `companyApp` on the first screen. */
export type FirstScreenBridge = BridgeOf<typeof FIRST_SCREEN_METHODS, FirstScreenAsks, FirstScreenEvents>
