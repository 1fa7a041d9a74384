import {
  type Callback,
  CallbackCancelledError,
  type CallbackParams,
  CallbackTimeoutError,
  LoopbackReceiver,
  loopbackPages,
} from '@quendal/auth/desktop'
import type { OpenAuthorization } from '@quendal/auth/oauth'
import type { Clock } from '@quendal/window-layer/port'
import type { BuiltAuthConfig } from './config'
import type { OpenBrowser } from './open-browser'
import { type EndTurn, PortTurns, type SignInKind } from './port-turns'

/** How long a tab that has come back waits to hear how the sign-in ended. */
const BROWSER_WAIT_MS = 10_000
const SIGN_IN_WAIT_MS = 10 * 60_000
const QUIET_WAIT_MS = 20_000
/** Presses closer together than this are one impatient press. It is less than a page waits before it takes another. */
const OPEN_AGAIN_AFTER_MS = 3_000

interface QuietEnds {
  /** The network has failed. */
  unreached(failure: Error): void
  /** The page itself has failed, which says nothing of the person. */
  broken(failure: Error): void
  /** The platform no longer knows the person, and would ask where nobody sees it. */
  refused(): void
}

interface UnseenPage {
  /** A page that has loaded, and has not led back by itself, waits for a person. */
  isLoading(): boolean
  close(): void
}

/** Loads the address where nobody sees it. */
export type QuietOpener = (address: string, ends: QuietEnds) => UnseenPage

export interface TripHost {
  readonly config: BuiltAuthConfig
  readonly clock: Clock
  readonly openBrowser: OpenBrowser
  /** This copy's name on the pages that end a sign-in in the browser. */
  readonly appName?: string
  readonly quietWaitMs?: number
}

/** The browser may still be signed in as whoever was here before. */
const askingForAccount = (address: string) => `${address}&prompt=login`

/** One sign-in's way out to the authorize address and back to the loopback port, with all that it keeps open. */
export class BrowserTrip {
  readonly kind: SignInKind
  /** The network has failed, or the computer was too slow, so the platform has said nothing of the person. */
  unreached = false
  readonly #host: TripHost
  readonly #openQuietly: QuietOpener | undefined
  readonly #asksForAccount: boolean
  readonly #receiver: LoopbackReceiver
  readonly #cancelled = new AbortController()
  #endTurn: EndTurn | undefined
  #unseen: UnseenPage | undefined
  #respond: Callback['respond'] | undefined
  /** Set while the system browser shows the sign-in. */
  #opened: { readonly address: string; readonly at: number } | null = null

  constructor(host: TripHost, openQuietly?: QuietOpener, asksForAccount = false) {
    this.#asksForAccount = asksForAccount
    this.kind = openQuietly ? 'quiet' : 'browser'
    this.#host = host
    this.#openQuietly = openQuietly
    this.#receiver = new LoopbackReceiver(host.config.redirectPort, host.config.redirectPath, {
      pages: loopbackPages(host.appName ?? 'My Orvek'),
      clock: host.clock,
      browserWaitMs: () => BROWSER_WAIT_MS,
    })
  }

  /** Returns the address that the browser came back to. However it ends, `answerTab` has to follow. */
  readonly authorize: OpenAuthorization = async (address, { state, redirectUri }) => {
    const { config, quietWaitMs = QUIET_WAIT_MS } = this.#host
    const { signal } = this.#cancelled
    this.#endTurn = await PortTurns.of(config.redirectPort).take(this.kind, signal)
    await this.#receiver.open()
    signal.throwIfAborted()

    // The wait begins first, so that a quick return is not missed. A failure to open ends that same wait.
    const returned = this.#receiver.wait(this.kind === 'quiet' ? quietWaitMs : SIGN_IN_WAIT_MS, state)
    this.#open(this.#asksForAccount ? askingForAccount(address) : address).catch((failure: unknown) =>
      this.#receiver.finish(failure instanceof Error ? failure : new Error(String(failure))),
    )
    const { params, respond } = await returned
      .catch((failure: unknown) => {
        this.unreached ||= failure instanceof CallbackTimeoutError && this.#unseen?.isLoading() === true
        throw failure
      })
      .finally(() => {
        this.#opened = null
      })
    this.#respond = respond
    return `${redirectUri}?${returnQuery(params)}`
  }

  /** For a further press of Sign In: the person may have closed the tab, and nothing else could finish the wait. */
  async openAgain(): Promise<void> {
    const opened = this.#opened
    if (opened && this.#host.clock.now() - opened.at > OPEN_AGAIN_AFTER_MS) await this.#open(opened.address)
  }

  cancel(): void {
    this.#cancelled.abort(new CallbackCancelledError())
    this.#receiver.cancel()
  }

  /** Tells the tab the outcome, then lets go of the port and of the unseen page. */
  async answerTab(ok: boolean): Promise<void> {
    this.#respond?.(ok)
    await this.#receiver.close()
    this.#endTurn?.()
    this.#unseen?.close()
  }

  async #open(address: string): Promise<void> {
    if (this.#openQuietly) {
      this.#unseen = this.#openQuietly(address, {
        unreached: (failure) => {
          this.unreached = true
          this.#receiver.finish(failure)
        },
        broken: (failure) => this.#receiver.finish(failure),
        refused: () => this.#receiver.finish(new CallbackCancelledError()),
      })
    } else {
      this.#opened = { address, at: this.#host.clock.now() }
      await this.#host.openBrowser(address)
    }
  }
}

function returnQuery(params: CallbackParams): URLSearchParams {
  const { state } = params
  if (params.kind === 'code') return new URLSearchParams({ state, code: params.code })
  // The person pressed Deny, which is no failure.
  if (params.error === 'access_denied') throw new CallbackCancelledError()
  return new URLSearchParams({ state, error: params.error, error_description: params.description })
}
