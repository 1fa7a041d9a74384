import { getOrMake } from '@quendal/data/remember'
import { isLostWrite } from '@quendal/data/wire/lost-write'
import { createListeners, createStore, type Listeners } from '@quendal/kit/listeners'
import type { QueryClient } from '@tanstack/react-query'
import type {
  AnnounceRefusal,
  AppletChannel,
  AppletColumn,
  AppletError,
  AppletResult,
  IntoTarget,
  JobRunRef,
  JobStatus,
} from '../../contract'
import type { StartedRun } from '../../jobs/asked-run'
import type { FrameEventHub } from '../../jobs/event-hub'
import type { JobState } from '../../jobs/job-state'
import { RunFollower } from '../../jobs/run-follower'
import { joinEqualCalls } from '../equal-calls'
import { dataKey, runsKey } from '../frame/keys'
import { valueText } from '../records/value-text'
import { noteSaved } from '../rows/former-rows'
import { AnswerSave, type SaveState, type Written } from './answer-save'
import type { JobPress } from './job-session'

export interface JobRun {
  readonly follower: RunFollower
  /** Absent for a run whose answer isn't for a row. */
  readonly save: AnswerSave | undefined
  /** How many parts of the page show it. */
  viewers: number
}

export interface FollowOptions {
  readonly alias: string
  readonly mayRejoin: boolean
  readonly into?: IntoTarget
  /** Told once nothing is left to do: the answer is there, in its row too, or never will be. */
  readonly onSettled?: (error: AppletError | null) => unknown
  /** Tells the person when no part of the page is left that would. */
  readonly announceRefusal?: AnnounceRefusal
}

const ASKS: AppletError = {
  code: 'needs_input',
  message: 'Nothing is written yet, since the AI job asks you something.',
  retryable: false,
}

const isSameField = (one: IntoTarget, other: IntoTarget) =>
  one.source === other.source && one.id === other.id && one.field === other.field

/**
 * The runs of an applet's jobs. All parts that show one run share it, and a run whose answer is for a row is followed until
 * the answer is there, whatever the page shows meanwhile.
 */
export class JobRuns {
  /** The runs that the page draws, with what they ask. */
  readonly drawn = createStore<readonly string[]>([], '[applets] a listener of drawn runs threw')
  readonly #runs = new Map<string, JobRun>()
  readonly #started = new Map<string, Listeners<[JobRun, JobPress]>>()
  readonly #past = new Set<string>()
  readonly #buttons = new Set<{ readonly requestId: string; readonly isOthers: boolean }>()
  readonly #lastStatuses = new Map<string, JobStatus>()
  readonly #channel: AppletChannel
  readonly #hub: FrameEventHub
  readonly #cache: QueryClient

  constructor(frame: {
    readonly channel: AppletChannel
    readonly hub: FrameEventHub
    readonly queryClient: QueryClient
  }) {
    this.#channel = frame.channel
    this.#hub = frame.hub
    this.#cache = frame.queryClient
  }

  /** A part of the page that asks for what another one is starting, or a closed one has been, gets that run. */
  readonly startOnce = joinEqualCalls((_what: string, start: () => Promise<AppletResult<StartedRun>>) => start())

  follow(ref: JobRunRef, options: FollowOptions): JobRun {
    const known = this.#runs.get(ref.requestId)
    if (known) return known
    const { into } = options
    const run: JobRun = {
      follower: new RunFollower({ channel: this.#channel, hub: this.#hub }, ref, (state) => {
        this.#ended(run, state, options)
        this.#dropUnused(run)
      }),
      save:
        into &&
        new AnswerSave(this.#channel.data, into, (state, written) => {
          this.#tried(run, state, written, options)
          this.#dropUnused(run)
        }),
      viewers: 0,
    }
    this.#runs.set(ref.requestId, run)
    const { state } = run.follower
    state.subscribe(() => {
      const { status } = state.get()
      const hasAsked = status === 'needs_input' && this.#lastStatuses.get(ref.requestId) !== status
      this.#lastStatuses.set(ref.requestId, status)
      if (hasAsked && into && this.#isUnseen(run)) void this.#tellUnwritten(into, ASKS, options)
    })
    void run.follower.follow(options)
    return run
  }

  /** Keeps the run followed until the returned function is called. */
  show(run: JobRun): () => void {
    run.viewers += 1
    return () => {
      run.viewers -= 1
      // The next part of the page may take it over in the same turn.
      queueMicrotask(() => this.#dropUnused(run))
    }
  }

  /** The run is drawn until the returned function is called. */
  noteDrawn(requestId: string): () => void {
    const { drawn } = this
    drawn.set([...drawn.get(), requestId])
    return () => drawn.set(drawn.get().toSpliced(drawn.get().indexOf(requestId), 1))
  }

  /** A button has this run until the returned function is called, but shows nothing of it where it stands for another row by now. */
  noteButton(requestId: string, isOthers: boolean): () => void {
    const button = { requestId, isOthers }
    this.#buttons.add(button)
    return () => this.#buttons.delete(button)
  }

  #isUnseen({ follower, viewers }: JobRun): boolean {
    const { requestId } = follower.ref
    const buttons = [...this.#buttons].filter((button) => button.requestId === requestId)
    const isShown = buttons.length === 0 || buttons.some(({ isOthers }) => !isOthers)
    return viewers === 0 || !(isShown || this.drawn.get().includes(requestId))
  }

  /** Nobody waits for this run any more: it had ended before the page was loaded, or its end was told. */
  notePast(requestId: string): void {
    this.#past.add(requestId)
  }

  readonly isPast = (requestId: string): boolean => this.#past.has(requestId)

  /** How far a run was when this page last heard of it. */
  readonly lastStatusOf = (requestId: string): JobStatus | undefined => this.#lastStatuses.get(requestId)

  /** Leaves all runs to the server: whoever started them is no longer there. */
  stop(): void {
    for (const { follower } of this.#runs.values()) follower.stop()
    this.#runs.clear()
  }

  /** Tells the other parts that show the same job of a new run. */
  announce(keepKey: string, run: JobRun, press: JobPress): void {
    this.#started.get(keepKey)?.tell(run, press)
  }

  onStarted(keepKey: string, listener: (run: JobRun, press: JobPress) => void): () => void {
    return getOrMake(this.#started, keepKey, () =>
      createListeners<[JobRun, JobPress]>('[applets] a listener of new job runs threw'),
    ).subscribe(listener)
  }

  #ended(run: JobRun, { status, error }: JobState, options: FollowOptions): void {
    const { follower, save } = run
    void this.#cache.invalidateQueries({ queryKey: runsKey(this.#channel, follower.ref.mandateKey) })
    if (status !== 'done' || !save) {
      if (save && error && this.#isUnseen(run)) void this.#tellUnwritten(save.into, error, options)
      options.onSettled?.(error)
    }
    // A run that was joined again ends a second time. Its answer is saved only once.
    else if (save.state.get()?.status !== 'saved') void save.save(follower.lastAnswer)
  }

  /** Whoever has gone on to another row would take the answer for written. They may have asked for several. */
  async #tellUnwritten(
    { source, id }: IntoTarget,
    error: AppletError,
    { alias, announceRefusal }: FollowOptions,
    retry?: SaveState['retry'],
  ) {
    const { data } = this.#channel
    const [row, columns] = await Promise.all([data.get(source, id), data.columns(source)])
    const title = columns.ok && (columns.data as readonly AppletColumn[]).find((column) => column.title)
    const name = row.ok && title ? valueText(row.data?.[title.key], title) : ''
    const message = [name, error.message].filter(Boolean).join(': ')
    announceRefusal?.({ ...error, message }, `job(${alias}).into(${source}.${id})`, retry)
  }

  #tried(
    run: JobRun,
    { error, source, field, retry }: SaveState,
    written: Written | undefined,
    options: FollowOptions,
  ): void {
    const { save } = run
    if (error) {
      const where = `job(${options.alias}).into(${source}.${field})`
      this.#channel.reportError({ ...error, where })
      if (save && this.#isUnseen(run)) void this.#tellUnwritten(save.into, error, options, retry)
      // The row may have it, and a later page would write it there again after somebody has deleted it.
      if (isLostWrite(error)) options.onSettled?.(null)
      else if (!retry) options.onSettled?.(error)
      return
    }
    options.onSettled?.(null)
    if (written?.row) noteSaved(this.#cache, written.row)
    void this.#cache.invalidateQueries({ queryKey: [...dataKey(this.#channel), 'alias', source] })
    // Other runs for the same field must not take this write for a change by somebody else.
    for (const other of this.#runs.values()) {
      if (save && other.save && isSameField(save.into, other.save.into)) {
        other.save.into = { ...other.save.into, before: written?.value }
      }
    }
  }

  #dropUnused(run: JobRun): void {
    const { follower, save, viewers } = run
    const isOnItsWay = save && (!follower.hasEnded || save.state.get()?.status === 'saving')
    if (viewers > 0 || isOnItsWay) return
    follower.stop()
    this.#runs.delete(follower.ref.requestId)
  }
}
