import type { BridgeOf, Methods } from './bridge'

export interface BuiltSession {
  readonly accessToken: string
  /** The platform cannot be reached, and this is the last token there was, whatever its age. */
  readonly offline?: true
}

/** A part that the page asked for is being fetched or has arrived (its path), or a newer page bundle is current (its version). */
export type PagesMessage = { readonly waiting: string } | { readonly arrived: string } | { readonly installed: string }

/** What a database read gave, stored for when the network is gone. */
export interface KeptAnswer {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  readonly body: string
}

export interface BuiltAsks {
  /** `refused` is a token that the platform no longer takes: it is renewed now, however long it should have lasted. */
  'built:session'(refused?: string): BuiltSession | null
  /** True when the sign-in finished; the page is then loaded again. */
  'built:sign-in'(): boolean
  /** With `hasEnded` the platform has ended the session. Nobody has signed out then, so what they have written stays. */
  'built:sign-out'(hasEnded?: boolean): void
  /** Why the last sign-in did not finish, as a sentence. */
  'built:sign-in-problem'(): string | null
  /**
   * Whether the person may be signed in, and the platform could not be asked. The page is then loaded again once it can
   * be.
   */
  'built:await-network'(): boolean
  /** The sentence to show once when a sign-in on this computer ends with the run. */
  'built:not-kept'(): string | null
  'built:chat-on'(): boolean
  'built:chat-open'(): void
  /** The window gives way to the app in its quick version. */
  'built:open-quick'(): void
  /** The organization that this person last chose in this profile. */
  'built:organization-held'(userId: string): string | null
  'built:organization-hold'(userId: string, organizationId: string): void
  'built:pages-version'(): string | null
  /** Draws the page again from the newest verified bundle. */
  'built:reload'(): void
  'built:keep'(key: string, answer: KeptAnswer): void
  'built:kept'(key: string): KeptAnswer | null
}

export interface BuiltEvents {
  /** The path, query and fragment of an in-app link that the person pressed. */
  'built:navigate': [path: string]
  'built:pages': [message: PagesMessage]
}

export const BUILT_METHODS = {
  session: { ask: 'built:session' },
  signIn: { ask: 'built:sign-in' },
  signOut: { ask: 'built:sign-out' },
  signInProblem: { ask: 'built:sign-in-problem' },
  awaitNetwork: { ask: 'built:await-network' },
  notKept: { ask: 'built:not-kept' },
  chatOn: { ask: 'built:chat-on' },
  openChat: { ask: 'built:chat-open' },
  openQuick: { ask: 'built:open-quick' },
  heldOrganization: { ask: 'built:organization-held' },
  holdOrganization: { ask: 'built:organization-hold' },
  pagesVersion: { ask: 'built:pages-version' },
  reload: { ask: 'built:reload' },
  keep: { ask: 'built:keep' },
  kept: { ask: 'built:kept' },
  onNavigate: { listen: 'built:navigate', payload: true },
  onPages: { listen: 'built:pages', payload: true },
} as const satisfies Methods<BuiltAsks, BuiltEvents>

/** `companyApp` on a built page. */
export type BuiltBridge = BridgeOf<typeof BUILT_METHODS, BuiltAsks, BuiltEvents>
