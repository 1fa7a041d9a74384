import type { Clock } from '@quendal/window-layer/port'
import { newVerifier } from './verifier'

const PENDING_MS = 15 * 60_000

interface PendingSignIn {
  /** The profile's key. */
  readonly key: string
  /** Null for the account's own sign-in. */
  readonly app: string | null
  readonly verifier: string
  readonly startedAt: number
}

/** A returned code that is being traded for a session. The sign-ins that it serves do not wait meanwhile. */
export interface Landing {
  readonly signIn: PendingSignIn
  /** To be called when it signs in the account, after which no other sign-in needs its browser. */
  takeTheRest(): void
  /** When the code was refused, they wait again, unless they were cancelled or started anew since. */
  end(landed: boolean): void
}

/** The browser sign-ins that wait for their code, at most one for each profile. */
export class WaitingSignIns {
  readonly #clock: Pick<Clock, 'now'>
  readonly #shareVerifier: boolean
  /** Oldest first, with those whose code is being traded in. */
  #all: readonly PendingSignIn[] = []
  readonly #takenBy = new Map<PendingSignIn, Landing>()

  /** With a shared verifier it does not matter which of several open connect pages the person finishes. */
  constructor(clock: Pick<Clock, 'now'>, shareVerifier: boolean) {
    this.#clock = clock
    this.#shareVerifier = shareVerifier
  }

  start(key: string, app: string | null): PendingSignIn {
    const [beingLanded] = this.#takenBy.keys()
    this.#all = this.#all.filter((signIn) => signIn.key !== key && this.#isYoung(signIn))
    const shared = this.#shareVerifier ? (this.#all[0] ?? beingLanded) : undefined
    const started = { key, app, verifier: shared?.verifier ?? newVerifier(), startedAt: this.#clock.now() }
    this.#all = [...this.#all, started]
    return started
  }

  cancel(key: string): void {
    this.#all = this.#all.filter((signIn) => signIn.key !== key)
  }

  cancelAll(): void {
    this.#all = []
  }

  has(key: string): boolean {
    return this.#waiting().some((signIn) => signIn.key === key)
  }

  /** Takes the sign-in that was started last; null when none waits. */
  beginLanding(): Landing | null {
    const signIn = this.#waiting().at(-1)
    if (!signIn) return null
    const landing: Landing = {
      signIn,
      takeTheRest: () => {
        for (const other of this.#waiting()) this.#takenBy.set(other, landing)
      },
      end: (landed) => {
        if (landed) this.#all = this.#all.filter((other) => this.#takenBy.get(other) !== landing)
        for (const [other, taker] of this.#takenBy) if (taker === landing) this.#takenBy.delete(other)
      },
    }
    this.#takenBy.set(signIn, landing)
    return landing
  }

  #waiting(): readonly PendingSignIn[] {
    return this.#all.filter((signIn) => this.#isYoung(signIn) && !this.#takenBy.has(signIn))
  }

  #isYoung(signIn: PendingSignIn): boolean {
    return this.#clock.now() - signIn.startedAt < PENDING_MS
  }
}
