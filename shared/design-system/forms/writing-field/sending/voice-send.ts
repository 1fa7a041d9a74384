/** The longest that a send waits for a dictation. */
export const VOICE_SEND_WAIT_MS = 15_000

export interface VoiceFacts {
  readonly recording: boolean
  readonly transcribing: boolean
  readonly starting: boolean
  /** Where the field writes to now, such as a chat. */
  readonly place: unknown
  /** The dictation belongs to another place. */
  readonly away: boolean
}

export interface VoiceSendHost {
  submit(): void
  canStillSend(): boolean
  stopDictation(): void
  /** A send begins to wait. */
  onWaiting?(): void
  /** The dictation that a send did not wait for has ended. */
  onLateTranscriptDone?(): void
}

const AT_REST: VoiceFacts = { recording: false, transcribing: false, starting: false, place: undefined, away: false }

/**
 * Sends once what is being dictated has arrived. A send belongs to the place where it was pressed: it ends unsent when
 * the person goes elsewhere, where another draft stands in the field.
 */
export class VoiceSend {
  #facts = AT_REST
  #waitingIn: { readonly place: unknown } | undefined
  #limit: ReturnType<typeof setTimeout> | undefined
  #turn: ReturnType<typeof setTimeout> | undefined
  #stopsWhenItStarts = false
  #isLate = false
  #listeners = new Set<() => void>()
  readonly #host: () => VoiceSendHost

  constructor(host: () => VoiceSendHost) {
    this.#host = host
  }

  readonly isWaiting = (): boolean => this.#waitingIn !== undefined

  /** Whether a message has gone out without the words that are still to come. */
  get isLate(): boolean {
    return this.#isLate
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  get #isBusy(): boolean {
    const { recording, transcribing, starting, away } = this.#facts
    return !away && (recording || transcribing || starting)
  }

  send(): void {
    if (this.#waitingIn) return
    if (!this.#isBusy) {
      this.#host().submit()
      return
    }
    this.#isLate = false
    this.#waitingIn = { place: this.#facts.place }
    this.#limit = setTimeout(() => this.#endOfPatience(), VOICE_SEND_WAIT_MS)
    this.#tell()
    this.#host().onWaiting?.()
    if (this.#facts.recording) this.#host().stopDictation()
    else this.#stopsWhenItStarts = !this.#facts.transcribing
  }

  /** To be told of every change of the dictation and of the place. */
  update(facts: VoiceFacts): void {
    this.#facts = facts
    if (this.#waitingIn && (facts.away || facts.place !== this.#waitingIn.place)) this.#stopWaiting()
    if (facts.recording && this.#stopsWhenItStarts) {
      this.#stopsWhenItStarts = false
      this.#host().stopDictation()
    }
    if (this.#isBusy) return
    // The transcript was written just now; its owner draws it before the next turn.
    if (this.#waitingIn) this.#turn ??= setTimeout(() => this.#endOfTurn())
    if (this.#isLate) {
      this.#isLate = false
      this.#host().onLateTranscriptDone?.()
    }
  }

  dispose(): void {
    this.#stopWaiting()
    this.#isLate = false
  }

  #endOfTurn(): void {
    this.#turn = undefined
    // A recorder may be at rest for a moment between its recording and its words.
    if (!this.#isBusy) this.#finish()
  }

  #finish(): void {
    this.#stopWaiting()
    if (this.#host().canStillSend()) this.#host().submit()
  }

  #endOfPatience(): void {
    const busy = this.#isBusy
    // Where nothing was sent, the words that come later belong into the field.
    this.#isLate = this.#host().canStillSend() && busy
    this.#finish()
  }

  #stopWaiting(): void {
    clearTimeout(this.#limit)
    clearTimeout(this.#turn)
    this.#turn = undefined
    this.#stopsWhenItStarts = false
    if (!this.#waitingIn) return
    this.#waitingIn = undefined
    this.#tell()
  }

  #tell(): void {
    for (const listener of this.#listeners) listener()
  }
}
