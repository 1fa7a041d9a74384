import {
  CallbackCancelledError,
  CallbackTimeoutError,
  PortBusyError,
  type SecretCipher,
  SessionVault,
  type ValueStore,
  vaultStorage,
} from '@quendal/auth/desktop'
import { createOrvekOAuth, memoryStorage, type OrvekOAuth, TransientAuthError } from '@quendal/auth/oauth'
import { everyStep } from '../../steps'
import { BrowserTrip, type QuietOpener, type TripHost } from './browser-trip'
import { redirectUri } from './config'

export interface BuiltSignInOptions extends TripHost {
  /** Of the app's sealed file. */
  readonly store: ValueStore
  readonly cipher: SecretCipher
  readonly fetch: typeof fetch
}

/**
 * Why a sign-in did not finish. "refused": the platform does not know the person, or somebody has said no. "unreached":
 * nobody could be asked. "hindered": something else was in the way, which passes, such as another program on the port.
 */
export type SignInFailure = 'refused' | 'unreached' | 'hindered'

/** In the app's file from a sign-out to the next sign-in, which may be another person's. */
const SIGNED_OUT_KEY = 'auth.signed-out.v1'
const isMark = (value: unknown): value is true => value === true

export function portBusyLine(port: number, appName = 'My Orvek'): string {
  return `Another program on this computer is using port ${port}, which ${appName} signs in through. Close that program (or another copy of ${appName}), then sign in again.`
}

/**
 * The sign-in of one app in the built form. The desktop process alone holds the session, sealed by the system
 * (or only until quit, where that cannot be done); the page is given access tokens and nothing else.
 */
export class BuiltSignIn {
  readonly #options: BuiltSignInOptions
  readonly #vault: SessionVault
  readonly #client: OrvekOAuth
  #signingIn: { readonly trip: BrowserTrip; readonly outcome: Promise<boolean> } | null = null
  /** A sign-in waits for this, or the sign-out's last step would empty the vault of the new session. */
  #signOutEnded: Promise<unknown> = Promise.resolve()
  #sessionsEnded: Promise<unknown> = Promise.resolve()
  #problem: string | null = null
  #failure: SignInFailure | null = null

  constructor(options: BuiltSignInOptions) {
    const { config, store, cipher, clock, fetch } = options
    this.#options = options
    this.#vault = new SessionVault(store, cipher)
    this.#client = createOrvekOAuth(
      {
        authUrl: config.databaseUrl,
        clientId: config.clientId,
        redirectUri: redirectUri(config),
        scope: config.scope,
        publishableKey: config.publishableKey,
        storageKeyPrefix: 'company-app-built',
      },
      {
        storage: vaultStorage(this.#vault),
        pendingStorage: memoryStorage(),
        fetch,
        now: () => clock.now(),
        timers: clock,
      },
    )
  }

  /** Why the latest sign-in failed, when the person can do something about it. */
  get problem(): string | null {
    return this.#problem
  }

  /** Of the latest sign-in. After all but a refusal, the platform may know the person all the same. */
  get failure(): SignInFailure | null {
    return this.#failure
  }

  /** Whether the browser may still be signed in as whoever was here before. */
  get asksForAccount(): boolean {
    return this.#options.store.get(SIGNED_OUT_KEY, isMark) === true
  }

  /** Whether a sign-in outlives a quit on this computer. */
  persistent(): Promise<boolean> {
    return this.#vault.persistent()
  }

  /**
   * Renewed when due, or when it is the one that the platform has refused; null while nobody is signed in. Rejects when a
   * token that is of no more use cannot be renewed.
   */
  accessToken(refused?: string): Promise<string | null> {
    return refused === undefined ? this.#client.getAccessToken() : this.#client.refresh(refused)
  }

  /** The last token, whatever its age, without a request. */
  async heldAccessToken(): Promise<string | null> {
    return (await this.#client.getSession())?.accessToken ?? null
  }

  /** The id of who is signed in, whatever the token's age. */
  heldPerson(): Promise<string | null> {
    return this.#client.getPersonId()
  }

  /** Through the system browser; joins a sign-in under way. It never rejects. */
  signIn(): Promise<boolean> {
    this.#problem = null
    if (!this.#signingIn) return this.#begin()
    this.#signingIn.trip
      .openAgain()
      .catch((failure: unknown) => console.error(`company-app: the browser could not be opened again: ${failure}`))
    return this.#signingIn.outcome
  }

  /** In a profile where the platform knows the person already; joins a sign-in under way. It never rejects. */
  signInQuietly(open: QuietOpener): Promise<boolean> {
    return this.#signingIn?.outcome ?? this.#begin(open)
  }

  /**
   * Ends a sign-in that was begun before somebody signed in elsewhere. They may have closed its browser, and a quiet one may have
   * begun for another person. A code that has come back still counts.
   */
  async endWait(): Promise<void> {
    const signingIn = this.#signingIn
    signingIn?.trip.cancel()
    await signingIn?.outcome
  }

  /**
   * Also calls off a sign-in under way. Returns when the session has ended here, while the server is still being told.
   * Rejects only when the sealed file cannot be written.
   */
  signOut(): Promise<void> {
    const calledOff = this.#signingIn
    this.#signingIn = null
    this.#failure = null
    calledOff?.trip.cancel()
    const ended = this.#endSession()
    // The sign-in that was called off still holds the port.
    this.#signOutEnded = Promise.allSettled([this.#signOutEnded, ended, calledOff?.outcome])
    return ended
  }

  /** Ends when the server has responded to each sign-out, or had its time. */
  async sessionsEnded(): Promise<void> {
    await this.#sessionsEnded
  }

  #endSession(): Promise<void> {
    return everyStep([
      async () => {
        const { revoked } = await this.#client.signOut()
        this.#sessionsEnded = Promise.all([this.#sessionsEnded, revoked])
      },
      () => this.#vault.clear(),
      () => this.#options.store.set(SIGNED_OUT_KEY, true),
    ])
  }

  #begin(openQuietly?: QuietOpener): Promise<boolean> {
    // Nobody could answer a question that is asked out of sight.
    const trip = new BrowserTrip(this.#options, openQuietly, !openQuietly && this.asksForAccount)
    const outcome = this.#run(trip).finally(() => {
      if (this.#signingIn?.trip === trip) this.#signingIn = null
    })
    this.#problem = null
    this.#failure = null
    this.#signingIn = { trip, outcome }
    return outcome
  }

  async #run(trip: BrowserTrip): Promise<boolean> {
    await this.#signOutEnded
    try {
      await this.#client.signIn(trip.authorize)
    } catch (failure) {
      await trip.answerTab(false)
      this.#problem = failure instanceof PortBusyError ? portBusyLine(failure.port, this.#options.appName) : null
      this.#failure = failureOf(failure, trip)
      const which = trip.kind === 'quiet' ? 'built quiet sign-in' : 'built sign-in'
      if (!(failure instanceof CallbackCancelledError))
        console.error(`company-app: ${which} did not finish: ${failure}`)
      return false
    }
    try {
      this.#options.store.delete(SIGNED_OUT_KEY)
    } catch (failure) {
      // The person is signed in all the same. The next sign-in then asks for the account, which costs a press.
      console.error(`company-app: the end of a sign-out was not written: ${failure}`)
    }
    await trip.answerTab(true)
    return true
  }
}

function failureOf(failure: unknown, { unreached }: BrowserTrip): SignInFailure {
  if (unreached || failure instanceof TransientAuthError) return 'unreached'
  return failure instanceof CallbackCancelledError || failure instanceof CallbackTimeoutError ? 'refused' : 'hindered'
}
