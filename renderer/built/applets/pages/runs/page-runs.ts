// Follows the runs that framed pages have started. An answer for a row is saved also when its page has gone.
import {
  type AppletChannel,
  type AppletError,
  type AppletResult,
  type JobRunAnswer,
  type JobRunRef,
  runStatusOf,
  toAppletError,
} from '@quendal/applets/contract'
import { answerValueOf, saveAnswerIntoRow } from '@quendal/applets/jobs/answer-into-row'
import type { startKeptRun } from '@quendal/applets/jobs/asked-run'
import { FrameEventHub } from '@quendal/applets/jobs/event-hub'
import { RunFollower } from '@quendal/applets/jobs/run-follower'
import { nap } from '@quendal/kit/nap'
import type { PageCallAnswer } from '../bridge/messages'
import { answer, refuse } from '../calls/refuse'
import type { PageVisit } from '../visit'
import type { PageTarget } from './job-target'
import { finishKeep, type Keep } from './keep'

interface PageRun {
  readonly ref: JobRunRef
  /** Absent when the page only wants to read the answer. */
  readonly into?: PageTarget
  /** The name of the target's column. */
  readonly label?: string
  readonly keep?: Keep
}

interface Watched extends PageRun {
  readonly outcome: Promise<PageCallAnswer>
  save?: Promise<PageCallAnswer>
}

type Starting = ReturnType<typeof startKeptRun>

/** The server may know the answer a little later than the end. */
const RESULT_DELAYS_MS = [0, 250, 500, 1000, 2000, 4000]

const refused = (thrown: unknown): PageCallAnswer => ({ ok: false, error: toAppletError(thrown) })

const isComplete = ({ status, envelope }: JobRunAnswer) =>
  envelope !== null || runStatusOf(status) !== 'open' || status === 'needs_input' || status === 'waiting_input'

class PageRuns {
  readonly #channel: AppletChannel
  readonly #hub: FrameEventHub
  readonly #watched = new Map<string, Watched>()
  readonly #starting = new Map<string, { readonly visit: PageVisit; readonly started: Starting }>()

  constructor(channel: AppletChannel) {
    this.#channel = channel
    this.#hub = new FrameEventHub(channel)
  }

  /** A page that was loaded anew gets the run that it was starting before. Equal ones that it starts at once are all meant. */
  startOnce(visit: PageVisit, what: string, start: () => Starting): Starting {
    const known = this.#starting.get(what)
    if (known && known.visit !== visit) return known.started
    const started = start().finally(() => this.#starting.delete(what))
    this.#starting.set(what, { visit, started })
    return started
  }

  isFollowed = (requestId: string): boolean => this.#watched.has(requestId)

  /** With `mayRejoin`, the run may be from before this page, so that its events have to be asked for. */
  follow(run: PageRun, { mayRejoin = false }: { readonly mayRejoin?: boolean } = {}): Promise<PageCallAnswer> {
    const { requestId } = run.ref
    const known = this.#watched.get(requestId)
    if (known) return known.outcome
    const outcome = this.#ended(run, mayRejoin)
      .then((failure) => this.#readResult(run.ref, failure))
      .then((result) => this.#settle(run, result))
      .catch(refused)
    this.#watched.set(requestId, { ...run, outcome })
    // A run for a row can still be asked what became of it.
    if (!run.into) void outcome.then(() => this.#watched.delete(requestId))
    return outcome
  }

  /** What came of the run. With `value`, this is what the page chose of an answer that it wanted to see first. */
  async resultOf(ref: JobRunRef, value?: unknown): Promise<PageCallAnswer> {
    const run = this.#watched.get(ref.requestId)
    if (!run) {
      const read = await this.#readResult(ref, null)
      return read.ok ? answer(read.data) : read
    }
    const outcome = await run.outcome
    if (!outcome.ok || !run.into?.pick || value === undefined) return outcome
    return this.#save(run, outcome.data as JobRunAnswer, value)
  }

  /**
   * Settles when the run has ended, with what went wrong. One that asks something has ended for a page that only reads
   * its answer.
   */
  async #ended({ ref, into }: PageRun, mayRejoin: boolean): Promise<AppletError | null> {
    const { promise, resolve } = Promise.withResolvers<AppletError | null>()
    const follower = new RunFollower({ channel: this.#channel, hub: this.#hub }, ref, ({ error }) => {
      follower.stop()
      resolve(error)
    })
    // It is followed on: once it is answered, its stream may be lost like any other.
    const stopWaiting = follower.state.subscribe(() => {
      if (!into && follower.state.get().status === 'needs_input') resolve(null)
    })
    void follower.follow({ mayRejoin })
    return promise.finally(stopWaiting)
  }

  async #readResult(ref: JobRunRef, failure: AppletError | null): Promise<AppletResult<JobRunAnswer>> {
    for (const delay of RESULT_DELAYS_MS) {
      await nap(delay)
      const read = await this.#channel.intelligence.result(ref)
      if (read.ok ? isComplete(read.data) : !read.error.retryable) return read
    }
    return failure ? { ok: false, error: failure } : this.#channel.intelligence.result(ref)
  }

  async #settle(run: PageRun, result: AppletResult<JobRunAnswer>): Promise<PageCallAnswer> {
    const { into } = run
    if (!result.ok) return into ? this.#finish(run, result) : result
    if (!into) return answer(result.data)
    const { status, note } = result.data
    if (runStatusOf(status) === 'failed') {
      return this.#finish(run, refuse('run_failed', note || 'This run failed, so nothing was saved.'))
    }
    if (into.pick) return answer({ ...result.data, pick: true })
    return this.#save(run, result.data, answerValueOf(result.data, into.value))
  }

  /** One run is saved once, however often its page asks. */
  #save(run: PageRun, result: JobRunAnswer, value: unknown): Promise<PageCallAnswer> {
    const watched = this.#watched.get(run.ref.requestId)
    const save = watched?.save ?? this.#write(run, result, value).catch(refused)
    if (watched) watched.save = save
    return save
  }

  async #write(run: PageRun, { envelope, text, status }: JobRunAnswer, value: unknown): Promise<PageCallAnswer> {
    const { into, label } = run
    if (!into || value === undefined || value === null || value === '') {
      return this.#finish(run, refuse('nothing_to_save', 'The run finished with no answer, so nothing was saved.'))
    }
    const written = await saveAnswerIntoRow(this.#channel.data, into, value, label)
    const { source, id, field } = into
    return this.#finish(run, written.ok ? answer({ envelope, text, status, saved: { source, id, field } }) : written)
  }

  async #finish({ keep }: PageRun, outcome: PageCallAnswer): Promise<PageCallAnswer> {
    if (!keep) return outcome
    try {
      await finishKeep(keep, outcome.ok ? undefined : outcome.error)
    } catch (thrown) {
      // The answer is where it belongs; only a reload may tell of it again.
      this.#channel.reportError({ ...toAppletError(thrown), where: `job(${keep.key}).keep` })
    }
    return outcome
  }
}

const runsOf = new WeakMap<AppletChannel, PageRuns>()

export function pageRunsOf(channel: AppletChannel): PageRuns {
  const runs = runsOf.get(channel) ?? new PageRuns(channel)
  runsOf.set(channel, runs)
  return runs
}
