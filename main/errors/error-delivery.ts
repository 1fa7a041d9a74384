import { messageOf } from '@quendal/kit/message-of'
import type { CancelTimer, Clock, Unlisten } from '@quendal/window-layer/port'

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS
const FIRST_BACKOFF_MIN = 5

export const ROWS_PER_PASS = 50

export interface DeliveryKnobs {
  /** A signature is delivered at most once in this time. */
  readonly resendAfterMs: number
  /** A new record starts a pass this many seconds later. */
  readonly urgentDebounceS: number
  readonly tickMs: number
  readonly rowsPerHour: number
  readonly maxBackoffMin: number
}

/** What a pass takes from the ledger for one signature. */
export interface DueRow {
  readonly signature: string
  readonly process: string
  readonly kind: string
  /** The route, or the empty text. */
  readonly source: string
  readonly code: string | null
  readonly message: string
  readonly stack: string | null
  readonly context: Readonly<Record<string, unknown>>
  readonly appVersion: string
  readonly firstSeenMs: number
  readonly lastSeenMs: number
  readonly count: number
  /** The occurrences that this row covers. */
  readonly unsent: number
  readonly profile: string | null
}

export interface DeliveryLedger {
  /** Newest first. */
  due(nowMs: number, resendAfterMs: number, limit?: number): readonly DueRow[]
  markSent(signature: string, serverId: string, covered: number, nowMs: number): void
  onChange(listener: (signature: string) => void): Unlisten
}

export type SendResult = { readonly id: string } | { readonly error: string }

export interface DeliveryOptions<Who, Row> {
  readonly ledger: DeliveryLedger
  readonly clock: Clock
  knobs(): DeliveryKnobs
  /** The regular passes begin when this has settled. */
  ready(): Promise<unknown>
  log(level: 'warn', event: string, fields: Readonly<Record<string, unknown>>): void
  /** Anyone who is signed in; with nobody, nothing is sent. */
  who(): Promise<Who | null>
  /** Whom this row is delivered as; with nobody, it stays due. */
  whoFor(due: DueRow, anyone: Who): Promise<Who | null>
  row(due: DueRow, who: Who): Row
  send(row: Row, who: Who): Promise<SendResult>
}

/** Sends what a ledger holds, slowly enough that a failure in a loop cannot flood the platform. */
export class ErrorDelivery<Who, Row> {
  readonly #options: DeliveryOptions<Who, Row>
  #state: 'new' | 'started' | 'stopped' = 'new'
  #unlisten: Unlisten | null = null
  #cancelKick: CancelTimer | null = null
  #cancelTicks: CancelTimer | null = null
  #pass: Promise<void> | null = null
  #sendTimes: number[] = []
  #failedPasses = 0
  #backoffEnd = 0

  constructor(options: DeliveryOptions<Who, Row>) {
    this.#options = options
  }

  start(): void {
    if (this.#state !== 'new') return
    this.#state = 'started'
    this.#unlisten = this.#options.ledger.onChange(() => this.kick())
    const arm = () => {
      if (this.#state === 'stopped') return
      this.#cancelTicks = this.#options.clock.every(this.#options.knobs().tickMs, () => void this.tick())
      this.kick()
    }
    this.#options.ready().then(arm, arm)
  }

  /** Asks for a pass soon. A burst of kicks makes one. */
  kick(): void {
    if (this.#state === 'stopped' || this.#cancelKick) return
    this.#cancelKick = this.#options.clock.after(this.#options.knobs().urgentDebounceS * 1000, () => {
      this.#cancelKick = null
      void this.tick()
    })
  }

  /** Runs a pass, or joins the one that runs. It never rejects. */
  tick(): Promise<void> {
    this.#pass ??= this.#runPass()
      .catch((error) => this.#warn('errors.delivery_pass_failed', messageOf(error)))
      .finally(() => {
        this.#pass = null
      })
    return this.#pass
  }

  /** Ends after one last pass. */
  stop(): Promise<void> {
    this.#state = 'stopped'
    this.#cancelKick?.()
    this.#cancelTicks?.()
    this.#unlisten?.()
    return this.tick()
  }

  async #runPass(): Promise<void> {
    const { ledger, clock } = this.#options
    const { resendAfterMs, rowsPerHour, maxBackoffMin } = this.#options.knobs()
    const now = clock.now()
    this.#sendTimes = this.#sendTimes.filter((time) => now - time < HOUR_MS)
    const room = Math.min(ROWS_PER_PASS, rowsPerHour - this.#sendTimes.length)
    // Finding a person opens storage profiles, so everything that is cheaper to ask comes first.
    if (now < this.#backoffEnd || room <= 0 || ledger.due(now, resendAfterMs, 1).length === 0) return
    const anyone = await this.#options.who()
    if (anyone === null) return

    // All due rows, not only as many as there is room for: those that nobody can deliver must not hold back the rest.
    const delivered = await this.#deliver(ledger.due(now, resendAfterMs, Infinity), room, anyone, now)
    this.#failedPasses = delivered ? 0 : this.#failedPasses + 1
    const waitMin = Math.min(maxBackoffMin, FIRST_BACKOFF_MIN * 2 ** (this.#failedPasses - 1))
    this.#backoffEnd = delivered ? 0 : now + waitMin * MINUTE_MS
  }

  /** False when a send failed; nothing more is sent then. */
  async #deliver(rows: readonly DueRow[], room: number, anyone: Who, now: number): Promise<boolean> {
    let sent = 0
    for (const due of rows) {
      if (sent === room) break
      const who = await this.#options.whoFor(due, anyone)
      if (who === null) continue
      const result = await this.#options.send(this.#options.row(due, who), who)
      if ('error' in result) {
        this.#warn('errors.delivery_failed', result.error)
        return false
      }
      sent++
      this.#sendTimes.push(now)
      this.#options.ledger.markSent(due.signature, result.id, due.unsent, now)
    }
    return true
  }

  #warn(event: string, message: string): void {
    this.#options.log('warn', event, { message: message.slice(0, 200) })
  }
}
