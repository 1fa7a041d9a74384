import { PortBusyError } from '@quendal/auth/desktop'

export type SignInKind = 'browser' | 'quiet'

/** Gives the port to whoever is next. */
export type EndTurn = () => void

interface Asker {
  readonly kind: SignInKind
  readonly turn: PromiseWithResolvers<EndTurn>
}

/**
 * The sign-ins of all apps share one port. Quiet ones are short, so they take it one after another, and a browser
 * sign-in goes before those that still wait. That one can take minutes: whoever meets it finds the port busy.
 */
export class PortTurns {
  static readonly #byPort = new Map<number, PortTurns>()

  /** One for each port in the process, as the port itself is. */
  static of(port: number): PortTurns {
    const turns = PortTurns.#byPort.get(port) ?? new PortTurns(port)
    PortTurns.#byPort.set(port, turns)
    return turns
  }

  readonly #port: number
  #holder: SignInKind | null = null
  readonly #waiting = new Set<Asker>()

  private constructor(port: number) {
    this.#port = port
  }

  /** Rejects with a `PortBusyError`, or with the signal's reason when that ends the wait. */
  async take(kind: SignInKind, signal: AbortSignal): Promise<EndTurn> {
    signal.throwIfAborted()
    const asker = { kind, turn: Promise.withResolvers<EndTurn>() }
    signal.addEventListener('abort', () => this.#refuse(asker, signal.reason))
    this.#waiting.add(asker)
    this.#serve()
    return asker.turn.promise
  }

  #serve(): void {
    const waiting = [...this.#waiting]
    const next = waiting.find(({ kind }) => kind === 'browser') ?? waiting[0]
    if (next && this.#holder === null) this.#grant(next)
    if (this.#holder !== 'browser') return
    for (const asker of this.#waiting) this.#refuse(asker, new PortBusyError(this.#port))
  }

  #grant(asker: Asker): void {
    this.#waiting.delete(asker)
    this.#holder = asker.kind
    asker.turn.resolve(() => {
      this.#holder = null
      this.#serve()
    })
  }

  #refuse(asker: Asker, reason: unknown): void {
    if (this.#waiting.delete(asker)) asker.turn.reject(reason)
  }
}
