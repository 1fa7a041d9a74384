import { globalSlot } from '@quendal/kit/global-slot'
import { createStore } from '@quendal/kit/listeners'
import { nap } from '@quendal/kit/nap'
import {
  type AppletChannel,
  type AppletError,
  type AppletResult,
  appletRefusal,
  CUT_OFF,
  type JobRunAnswer,
  type JobRunEvent,
  type JobRunRef,
  runStatusOf,
  runStream,
  toAppletError,
} from '../contract'
import type { FrameEventHub } from './event-hub'
import { endsRun, IDLE_JOB, isStreamLost, type JobState, type JobStep, jobStateStep, RUN_FAILED } from './job-state'
import { waitForNetwork } from './wait-for-network'

const REJOIN_DELAYS_MS = [0, 1000, 2000, 4000]
/** After so many tries the network is probably away for longer, and the follower waits until it is back. */
const QUICK_REJOINS = 30
/** A stream that ends sooner than this doesn't count as a working connection. */
const STEADY_MS = 10_000

export const NOT_CONFIRMED = appletRefusal('not_confirmed', 'Not run.', { retryable: true })

/**
 * The ids of runs that some part of the page has joined at the server. Joining again would start their text anew for
 * all.
 */
const joinedRuns = () => globalSlot('quendal.applets.followed-job-runs', () => new Set<string>())

export const thrownAsRefusal = (thrown: unknown) => ({ ok: false, error: toAppletError(thrown) }) as const

const isAllWords = ({ status, envelope }: JobRunAnswer) => !envelope && runStatusOf(status) === 'done'

/** Follows one run until it ends, also when the connection to it is lost in between. */
export class RunFollower {
  readonly state = createStore<JobState>(IDLE_JOB, '[applets] a listener of a job run threw')
  readonly #channel: AppletChannel
  readonly #hub: FrameEventHub
  readonly #onEnd: (state: JobState) => void
  readonly #stopped = new AbortController()
  #stopHearing = () => {}
  #hasEnded = false
  /** The whole answer was read before its stream has brought it, and must not be added to it again. */
  #hasWhole = false
  /** So much of the text was said before the last question. */
  #askedAt = 0
  #rejoins = 0
  #joinedAt = 0
  #isWaiting = false

  constructor(
    { channel, hub }: { readonly channel: AppletChannel; readonly hub: FrameEventHub },
    readonly ref: JobRunRef,
    /** Told each time that the run has come to an end. */
    onEnd: (state: JobState) => void,
  ) {
    this.#channel = channel
    this.#hub = hub
    this.#onEnd = onEnd
  }

  /** What the run has answered, without what it said to ask something, unless that was all. */
  get lastAnswer(): Pick<JobRunAnswer, 'text' | 'envelope'> {
    const { text, result } = this.state.get()
    const last = text.slice(this.#askedAt)
    return { text: last.trim() || result ? last : text, envelope: result }
  }

  get hasEnded(): boolean {
    return this.#hasEnded
  }

  /** With `mayRejoin`, the run may be from before this page: then its events do not come by themselves. */
  async follow({ mayRejoin }: { readonly mayRejoin: boolean }): Promise<void> {
    this.#step({ type: 'started', ref: this.ref })
    this.#stopHearing()
    const stream = this.#hub.subscribe(runStream(this.ref.requestId), (event: JobRunEvent) => this.#hear(event))
    this.#stopHearing = stream.unsubscribe
    await stream.ready
    const read = await this.#channel.intelligence.result(this.ref).catch(thrownAsRefusal)
    if (this.#isOver) return
    // Only its stream tells whether an answer was cut off.
    const ended = mayRejoin && read.ok && isAllWords(read.data) ? read.data : undefined
    if (read.ok && !ended) this.#catchUp(read.data)
    else if (mayRejoin && !read.ok && !read.error.retryable) this.#fail(read.error)
    if (mayRejoin && !this.#isOver && !joinedRuns().has(this.ref.requestId)) await this.#join(ended)
  }

  /** Asks for the run at once, although it may seem to have ended. */
  async rejoin(): Promise<void> {
    joinedRuns().delete(this.ref.requestId)
    this.#hasEnded = false
    this.#rejoins = 0
    await this.follow({ mayRejoin: true })
  }

  /** The run goes on with it, and costs anew. `agrees` tells whether the person wants that. */
  async answer(values: Readonly<Record<string, unknown>>, agrees: () => Promise<boolean>): Promise<AppletResult> {
    if (!(await agrees())) return NOT_CONFIRMED
    this.#step({ type: 'started', ref: this.ref })
    const result = await this.#channel.intelligence.answer(this.ref, values).catch(thrownAsRefusal)
    if (!result.ok && !this.#isOver)
      this.#step({ type: result.error.retryable ? 'unanswered' : 'fail', error: result.error })
    return result
  }

  /** The run itself goes on. */
  stop(): void {
    this.#stopped.abort()
    this.#stopHearing()
    joinedRuns().delete(this.ref.requestId)
  }

  get #isOver(): boolean {
    return this.#hasEnded || this.#stopped.signal.aborted
  }

  #step(step: JobStep): void {
    this.state.set(jobStateStep(this.state.get(), step))
  }

  #hear(event: JobRunEvent): void {
    if (isStreamLost(event)) return void this.#joinLater()
    if (event.type === 'status' && event.status === 'rejoined') {
      this.#hasWhole = false
      this.#askedAt = 0
    }
    if (event.type === 'needs_input') this.#askedAt = this.state.get().text.length
    if (event.type === 'text' && this.#hasWhole) return
    if (Date.now() - this.#joinedAt > STEADY_MS) this.#rejoins = 0
    this.#step({ type: 'event', event })
    if (endsRun(event)) this.#end()
  }

  #catchUp({ status, text, envelope, note }: JobRunAnswer): void {
    const meaning = runStatusOf(status)
    if (envelope || meaning === 'done') {
      this.#hasWhole = text !== ''
      if (text) this.#askedAt = 0
      this.#step({ type: 'catch-up', text, envelope })
      this.#end()
    } else if (meaning === 'failed') {
      // Without a note, the text may be the reason.
      if (note && text && !this.state.get().text) this.#step({ type: 'event', event: { type: 'text', delta: text } })
      const code = status === CUT_OFF ? CUT_OFF : RUN_FAILED.code
      this.#fail(note ? { ...RUN_FAILED, code, message: note } : RUN_FAILED)
    }
  }

  #fail(error: AppletError): void {
    this.#step({ type: 'fail', error })
    this.#end()
  }

  #end(): void {
    if (this.#hasEnded) return
    this.#hasEnded = true
    joinedRuns().delete(this.ref.requestId)
    this.#onEnd(this.state.get())
  }

  /** With `ended`, the run is known to have ended with this. Its stream may be gone. */
  async #join(ended?: JobRunAnswer): Promise<void> {
    joinedRuns().add(this.ref.requestId)
    this.#joinedAt = Date.now()
    const result = await this.#channel.intelligence.rejoin(this.ref).catch(thrownAsRefusal)
    if (result.ok || this.#isOver) return
    joinedRuns().delete(this.ref.requestId)
    if (result.error.code === 'run_queued') this.#step({ type: 'queued', error: result.error })
    if (result.error.retryable) void this.#joinLater(ended)
    else if (ended) this.#catchUp(ended)
    else this.#fail(result.error)
  }

  /** The run goes on meanwhile, so whoever waits for it finds it again whenever the network is back. */
  async #joinLater(ended?: JobRunAnswer): Promise<void> {
    if (this.#isWaiting) return
    this.#isWaiting = true
    const { signal } = this.#stopped
    const delay = REJOIN_DELAYS_MS[this.#rejoins] ?? REJOIN_DELAYS_MS.at(-1) ?? 0
    this.#rejoins += 1
    try {
      await (this.#rejoins > QUICK_REJOINS ? waitForNetwork(signal) : nap(delay, signal))
    } catch {
      // Nobody follows the run any more.
      return
    } finally {
      this.#isWaiting = false
    }
    await this.#join(ended)
  }
}
