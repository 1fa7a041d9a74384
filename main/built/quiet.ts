import { LOAD_STOPPED, type LoadError, type WindowLayer, type Windows } from '@quendal/window-layer/port'
import { appKey } from '../pointer'
import { ACCOUNT_KEY, profileName, sessionIn } from '../profile-session'
import { remotePagePreferences } from '../safety'
import { isOfflineCode } from '../screens'
import type { BuiltSignIn, QuietOpener } from './sign-in'

type QuietSignIn = Pick<BuiltSignIn, 'signInQuietly' | 'accessToken' | 'failure'>

interface QuietHost {
  emptied(appId: string): Promise<void>
  /** The key of the profile in which the person is signed in to the platform. */
  profileOf(appId: string): Promise<string | null>
  openerIn(key: string): QuietOpener
  isOnline(): boolean
}

/**
 * Signs an app in without a press, where the person is signed in to a profile already: once per app and run, and again when
 * that session has ended, as after a renewal whose answer was lost.
 */
export class QuietSignIns {
  readonly #host: QuietHost
  readonly #attempts = new WeakMap<QuietSignIn, Promise<boolean>>()

  constructor(host: QuietHost) {
    this.#host = host
  }

  /** After a sign-out, so that the person is not signed straight back in. */
  forgo(signIn: QuietSignIn): void {
    this.#attempts.set(signIn, Promise.resolve(false))
  }

  /** The next person gets an attempt of their own. */
  forget(signIn: QuietSignIn): void {
    this.#attempts.delete(signIn)
  }

  /** Whether the next run will sign the app in without a press, however that was done in this one. */
  async willSignIn(appId: string): Promise<boolean> {
    return (await this.#host.profileOf(appId)) !== null
  }

  /** Every ask joins the one attempt. It rejects only when the token cannot be renewed afterwards. */
  async tokenFor(signIn: QuietSignIn, appId: string, mayHaveEnded = true): Promise<string | null> {
    const earlier = this.#attempts.get(signIn)
    const signedIn = await (earlier ?? this.#begin(signIn, appId))
    const token = signedIn ? await signIn.accessToken() : null
    if (token !== null || !signedIn || !earlier || !mayHaveEnded) return token
    if (this.#attempts.get(signIn) === earlier) this.forget(signIn)
    return this.tokenFor(signIn, appId, false)
  }

  #begin(signIn: QuietSignIn, appId: string): Promise<boolean> {
    const beganOnline = this.#host.isOnline()
    const stands = () => this.#attempts.get(signIn) === attempt
    const run = async () => {
      await this.#host.emptied(appId)
      const profile = await this.#host.profileOf(appId).catch(() => null)
      // If the person has signed out meanwhile, this sign-in must not even begin.
      if (!stands()) return false
      const signedIn = profile !== null && (await signIn.signInQuietly(this.#host.openerIn(profile)).catch(() => false))
      // Only a refusal is final for the run.
      const isRefused = profile !== null && beganOnline && signIn.failure === 'refused'
      if (!signedIn && !isRefused && stands()) this.forget(signIn)
      return signedIn
    }
    const attempt: Promise<boolean> = run()
    this.#attempts.set(signIn, attempt)
    return attempt
  }
}

/** The account's profile, else the app's own of the quick form. An expired session still says who is signed in. */
export async function signedInKey(
  layer: Pick<WindowLayer, 'profile'>,
  web: string,
  appId: string,
): Promise<string | null> {
  for (const key of [ACCOUNT_KEY, appKey(appId)]) {
    // When the cookies cannot be read, nobody counts as signed in.
    if (await sessionIn(layer.profile(profileName(key)), web, true).catch(() => null)) return key
  }
  return null
}

/**
 * The window layer gives no page a new window, so this one stays alone and out of sight. A page that stays open may yet
 * lead back by itself, unless the session was ended elsewhere.
 */
export function unseenIn(
  windows: Pick<Windows, 'createUnseenPage'>,
  key: string,
  isSessionRefused: (key: string) => Promise<boolean>,
): QuietOpener {
  return (address, ends) => {
    const page = windows.createUnseenPage(remotePagePreferences(profileName(key)))
    page.load(address).then(
      async () => {
        if (await isSessionRefused(key)) ends.refused()
      },
      (failure: LoadError) => {
        if (isOfflineCode(failure.code)) ends.unreached(failure)
        // The page has gone on by itself, or was closed.
        else if (failure.code !== LOAD_STOPPED) ends.broken(failure)
      },
    )
    return page
  }
}
