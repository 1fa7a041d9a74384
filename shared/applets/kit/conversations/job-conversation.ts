import { getOrMake } from '@quendal/data/remember'
import { createStore } from '@quendal/kit/listeners'
import {
  type AppletError,
  type AppletResult,
  appletRefusal,
  type JobRunAnswer,
  type JobRunRef,
  type JobRunView,
  type JobStatus,
  runStatusOf,
} from '../../contract'
import { isOnlyAsked, lookForAskedRun } from '../../jobs/asked-run'
import { IDLE_JOB, type JobState, jobStateStep, RUN_FAILED } from '../../jobs/job-state'
import { plainJobError } from '../../jobs/plain-job-error'
import { thrownAsRefusal } from '../../jobs/run-follower'
import type { AppletFrameContext } from '../frame/context'
import { runsKey } from '../frame/keys'
import { jobOf, readRecord } from '../frame/queries'
import { jobRequestFor } from '../jobs/job-request'
import type { JobRun } from '../jobs/job-runs'

type Variables = Readonly<Record<string, unknown>>

/** What a person said, and what came of it. */
export interface ConversationTurn extends Pick<JobRunView, 'answer'> {
  readonly id: string
  readonly userInput: string
  readonly variables?: Variables
  /** The id for the conversation that this message begins. A message that is sent again gets another one. */
  readonly conversationId?: string
  /** Told once the service has the message. */
  readonly onArrived?: () => unknown
  readonly run: JobState
  /** Sends a message that failed again, in its place. */
  readonly retry?: () => unknown
}

interface ShownConversation {
  readonly turns: readonly ConversationTurn[]
  /** The run that the conversation began with. */
  readonly ref: JobRunRef | null
  /** Why the last message was not sent. */
  readonly error: AppletError | null
}

const NOTHING: ShownConversation = { turns: [], ref: null, error: null }
const RESOLVING = jobStateStep(IDLE_JOB, { type: 'reset', status: 'resolving' })
const LEFT = appletRefusal('conversation_left', 'This conversation was closed before the message was sent.')
const STOPPED: AppletError = { code: 'stopped', message: 'You stopped this answer.', retryable: true }

export const conversationStatus = ({ turns }: Pick<ShownConversation, 'turns'>): JobStatus => {
  const status = turns.at(-1)?.run.status ?? 'idle'
  return status === 'queued' ? 'running' : status
}

export const isAnswering = (status: JobStatus): boolean => status === 'resolving' || status === 'running'

/** What a run from before has come to; nothing while it goes on. */
function endedStateOf(ref: JobRunRef, { status, text, envelope, note }: JobRunAnswer): JobState | undefined {
  const started = jobStateStep(IDLE_JOB, { type: 'started', ref })
  const meaning = runStatusOf(status)
  if (envelope || meaning === 'done') return jobStateStep(started, { type: 'catch-up', text, envelope })
  if (meaning !== 'failed') return undefined
  return jobStateStep(
    { ...started, text },
    { type: 'fail', error: note ? { ...RUN_FAILED, message: note } : RUN_FAILED },
  )
}

/** Turns with one AI job: the first starts a run of it, and each later one goes on with that run's conversation. */
export class JobConversation {
  readonly store = createStore<ShownConversation>(NOTHING, '[applets] a listener of a conversation threw')
  readonly #frame: () => AppletFrameContext
  readonly #alias: string
  readonly #runs = new Map<string, JobRun>()
  readonly #leaveRuns = new Map<string, () => void>()
  /** The start before. Messages reach the agent in the order in which they were sent. */
  #starting: Promise<unknown> = Promise.resolve()
  /** A new object for each conversation, by which late answers know whether theirs is still shown. */
  #conversation = {}
  /** The past conversation that is to be shown next. */
  #opening: JobRunRef | undefined
  #isJoined = false
  readonly #sent = new Map<string, Promise<JobRunRef | undefined>>()

  constructor(frame: () => AppletFrameContext, alias: string) {
    this.#frame = frame
    this.#alias = alias
  }

  /** Follows the runs until the returned function is called. */
  join(): () => void {
    this.#isJoined = true
    for (const [id, run] of this.#runs) this.#show(id, run)
    return () => {
      this.#isJoined = false
      this.#leaveAll()
    }
  }

  /** `id` is that of the message, by which `findSent` finds the conversation that it has begun. */
  readonly send = (
    text: string,
    variables?: Variables,
    onArrived?: () => unknown,
    id: string = crypto.randomUUID(),
  ): Promise<AppletResult<JobRunRef>> => {
    // Writing into this conversation cancels the opening of another one.
    this.#opening = undefined
    const retry = () => this.#sendAgain(id)
    const turn = { id, userInput: text, variables, onArrived, conversationId: id, run: RESOLVING, retry }
    this.#set({ turns: [...this.store.get().turns, turn] })
    return this.#start(turn)
  }

  readonly stop = async (): Promise<AppletResult> => {
    const turn = this.store.get().turns.at(-1)
    // It may have been stopped before the run had a name.
    if (turn?.run.status === 'resolving') await this.#starting
    const ref = turn && this.#runs.get(turn.id)?.follower.ref
    if (!ref) return appletRefusal('no_run', 'There is no turn running.')
    const result = await this.#frame().channel.intelligence.stop(ref).catch(thrownAsRefusal)
    if (result.ok && this.#turn(turn.id)?.run.status !== 'done') {
      this.#leave(turn.id)
      this.#fail(turn.id, STOPPED)
    }
    return result
  }

  readonly reset = (): void => {
    this.#leaveAll()
    this.#runs.clear()
    this.#conversation = {}
    this.#opening = undefined
    this.#starting = Promise.resolve()
    this.store.set(NOTHING)
  }

  /** Opens a past conversation, of which its latest run is shown. */
  readonly resume = async (ref: JobRunRef): Promise<AppletResult<null>> => {
    this.#opening = ref
    const read = await this.#frame().channel.intelligence.result(ref).catch(thrownAsRefusal)
    if (!read.ok) return read
    // Somebody has opened another one meanwhile.
    if (this.#opening !== ref) return { ok: true, data: null }
    this.reset()
    const id = ref.requestId
    const ended = endedStateOf(ref, read.data)
    this.#set({ ref, turns: [{ id, userInput: '', run: ended ?? jobStateStep(IDLE_JOB, { type: 'started', ref }) }] })
    if (!ended) this.#follow(id, ref, { mayRejoin: true })
    return { ok: true, data: null }
  }

  /** The run that a message has begun shortly before the page was left, so that nobody was told; nothing without one. */
  readonly findSent = (id: string): Promise<JobRunRef | undefined> =>
    getOrMake(this.#sent, id, () => this.#findSent(id))

  async #findSent(conversationId: string): Promise<JobRunRef | undefined> {
    const frame = this.#frame()
    const record = await readRecord(frame)
    const job = jobOf(record.mandates, this.#alias)
    if (!job) return undefined
    const asked = { requestId: '', conversationId, mandateKey: job.key }
    // It looks only once: until the answer comes, the message is missing in the field.
    const run = await lookForAskedRun(frame.channel.intelligence, asked, record.id, [0])
    return isOnlyAsked(run) ? undefined : run
  }

  #sendAgain(id: string): Promise<AppletResult<JobRunRef>> | undefined {
    const turn = this.#turn(id)
    if (turn?.run.status !== 'error') return undefined
    this.#leave(id)
    this.#change(id, { run: RESOLVING, conversationId: undefined })
    return this.#start({ ...turn, conversationId: undefined })
  }

  async #start(turn: ConversationTurn): Promise<AppletResult<JobRunRef>> {
    const { id, variables, onArrived } = turn
    const conversation = this.#conversation
    const isLeft = () => this.#conversation !== conversation
    const before = this.#starting
    const begin = async (): Promise<AppletResult<JobRunRef>> => {
      await before
      if (isLeft()) return LEFT
      this.#set({ error: null })
      const { ref, turns } = this.store.get()
      // Only a new run takes what the form held. It is sent again as long as nobody has gone on from there.
      const isFormAgain = turns.length === 1 && Object.keys(variables ?? {}).length > 0
      const goesOn = isFormAgain ? null : ref
      const result = await this.#begin(goesOn, turn).catch(thrownAsRefusal)
      if (result.ok) onArrived?.()
      if (result.ok && !isLeft()) this.#set({ ref: goesOn ?? result.data })
      return result
    }
    const starting = begin()
    this.#starting = starting
    const started = await starting
    if (isLeft()) return started
    if (started.ok) {
      this.#follow(id, started.data, { mayRejoin: false })
      return started
    }
    const error = plainJobError(started.error)
    this.#fail(id, error)
    if (this.store.get().turns.at(-1)?.id === id) this.#set({ error })
    return { ok: false, error }
  }

  async #begin(
    ref: JobRunRef | null,
    { userInput: text, variables, conversationId }: ConversationTurn,
  ): Promise<AppletResult<JobRunRef>> {
    const frame = this.#frame()
    const { intelligence } = frame.channel
    if (ref) return intelligence.continue(ref, { userInput: text })
    const prepared = await jobRequestFor(frame, this.#alias, variables, text.trim() ? text : undefined)
    if (!prepared.ok) return prepared
    return intelligence.run({ ...prepared.data.request, ...(conversationId && { conversationId }) })
  }

  #follow(id: string, ref: JobRunRef, { mayRejoin }: { readonly mayRejoin: boolean }): void {
    const { runs, queryClient, channel } = this.#frame()
    const run = runs.follow(ref, { alias: this.#alias, mayRejoin })
    this.#runs.set(id, run)
    this.#change(id, { answer: (values) => run.follower.answer(values) })
    if (this.#isJoined) this.#show(id, run)
    // It is one of the past conversations from now on.
    void queryClient.invalidateQueries({ queryKey: runsKey(channel, ref.mandateKey) })
  }

  #show(id: string, run: JobRun): void {
    const draw = () => this.#change(id, { run: run.follower.state.get() })
    draw()
    const stops = [this.#frame().runs.show(run), run.follower.state.subscribe(draw)]
    this.#leaveRuns.set(id, () => {
      for (const stop of stops) stop()
    })
  }

  #leave(id: string): void {
    this.#leaveRuns.get(id)?.()
    this.#leaveRuns.delete(id)
    this.#runs.delete(id)
  }

  #leaveAll(): void {
    for (const leave of this.#leaveRuns.values()) leave()
    this.#leaveRuns.clear()
  }

  #turn(id: string): ConversationTurn | undefined {
    return this.store.get().turns.find((turn) => turn.id === id)
  }

  #fail(id: string, error: AppletError): void {
    const turn = this.#turn(id)
    if (turn) this.#change(id, { run: jobStateStep(turn.run, { type: 'fail', error }) })
  }

  #change(id: string, changed: Partial<ConversationTurn>): void {
    // The other turns stay the same objects, so that they need not be drawn again.
    this.#set({ turns: this.store.get().turns.map((turn) => (turn.id === id ? { ...turn, ...changed } : turn)) })
  }

  #set(changed: Partial<ShownConversation>): void {
    this.store.set({ ...this.store.get(), ...changed })
  }
}
