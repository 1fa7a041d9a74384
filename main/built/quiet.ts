import { LOAD_STOPPED, type LoadError, type Page, type WindowLayer, type Windows } from '@quendal/window-layer/port'
import { appKey } from '../pointer'
import { ACCOUNT_KEY, profileName, sessionIn } from '../profile-session'
import { remotePagePreferences } from '../safety'
import { isOfflineCode } from '../screens'
import type { BuiltSignIn, QuietOpener } from './sign-in'

type QuietSignIn = Pick<BuiltSignIn, 'signInQuietly' | 'isSigningInQuietly' | 'accessToken' | 'failure'>

/** "outdated": somebody has signed in or out meanwhile, so that it says nothing of who is here now. */
type Outcome = boolean | 'outdated'

interface QuietHost {
  emptied(appId: string): Promise<void>
  /** The key of the profile in which the person is signed in to the platform. */
  profileOf(appId: string): Promise<string | null>
  openerIn(key: string): QuietOpener
  isOnline(): boolean
}

/**
 * Signs an app in without a press, where the person is signed in to a profile already: once per app and run, and again when
 * that session has ended. The answer to a renewal can be lost in a tunnel, and the platform gives it only once.
 */
export class QuietSignIns {
  readonly #host: QuietHost
  readonly #attempts = new WeakMap<QuietSignIn, Promise<Outcome>>()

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
    const outcome = await (earlier ?? this.#begin(signIn, appId))
    if (outcome === 'outdated') return this.tokenFor(signIn, appId, mayHaveEnded)
    const token = outcome ? await signIn.accessToken() : null
    if (token !== null || !outcome || !earlier || !mayHaveEnded) return token
    if (this.#attempts.get(signIn) === earlier) this.forget(signIn)
    return this.tokenFor(signIn, appId, false)
  }

  #begin(signIn: QuietSignIn, appId: string): Promise<Outcome> {
    const beganOnline = this.#host.isOnline()
    const stands = () => this.#attempts.get(signIn) === attempt
    const run = async (): Promise<Outcome> => {
      await this.#host.emptied(appId)
      const profile = await this.#host.profileOf(appId).catch(() => null)
      // If the person has signed out meanwhile, this sign-in must not even begin.
      if (!stands()) return 'outdated'
      // One that is joined may have begun for the person before.
      const joins = profile !== null && signIn.isSigningInQuietly
      const signedIn = profile !== null && (await signIn.signInQuietly(this.#host.openerIn(profile)).catch(() => false))
      if (signedIn) return true
      if (!stands()) return 'outdated'
      // Only what the platform itself has said is final for the run.
      const isFinal = profile !== null && beganOnline && !joins && signIn.failure === 'refused'
      if (!isFinal) this.forget(signIn)
      return joins ? 'outdated' : false
    }
    const attempt: Promise<Outcome> = run()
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
    page.once('process-ended', ({ reason }) => ends.broken(new Error(`the unseen page stopped: ${reason}`)))
    page.load(address).then(
      async () => {
        if (await isSessionRefused(key)) ends.refused()
        else if (!page.isDestroyed() && !(await waitsForPerson(page)))
          ends.broken(new Error('the platform sent an error page'))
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

/**
 * An overloaded platform's page looks like one with a question. Asked again, the platform fails once more, or would now
 * lead back by itself.
 */
async function waitsForPerson(page: Page): Promise<boolean> {
  const status = await page.profile.fetch(page.address(), { redirect: 'manual' }).then(
    (response) => response.status,
    () => null,
  )
  return status !== null && (status < 300 || (status >= 400 && status < 500))
}
