import type { Clock, Profile } from '@quendal/window-layer/port'
import { profileName } from '../profile-session'

type Report = (key: string, reason: string) => void

export interface QuickSignInHost {
  /** The origin of the platform's web site. */
  readonly web: string
  /** This build's link scheme. */
  readonly scheme: string
  /** A general build: the person signs in once, to the account profile, and apps are signed in from there. */
  readonly accountWide: boolean
  readonly auth: { readonly database: string; readonly publishableKey: string } | null

  readonly profile: (name: string) => Profile
  /** Ends when the profile is not being emptied of a person any more. */
  readonly emptied: (key: string) => Promise<void>
  readonly clock: Clock
  /** For the auth service, which is never sent a profile's cookies. */
  readonly fetch: typeof fetch
  readonly openExternal: (address: string) => Promise<void>
  readonly env: NodeJS.ProcessEnv

  /** The profile's session could not be ended on the server. */
  readonly onNotEnded: Report
  /** The profile's cookies could not be written out. */
  readonly onNotWritten: Report
  /** No browser could be opened for the profile's sign-in. */
  readonly onNotOpened: Report
}

export const profileOf = (host: Pick<QuickSignInHost, 'profile'>, key: string) => host.profile(profileName(key))
