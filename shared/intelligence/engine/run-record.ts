import type { OrvekTransport } from '@quendal/backend/transport'
import type { ClientFacts } from '../client-facts'
import type { RunFollower, StreamCursor } from '../follow'
import { initialFrameState, type RunFrameState } from '../frames'
import type { ServerRecord, TurnStore } from '../turn'
import type { BackendFacts } from './backend'
import type { LatencyReporter } from './latency'
import type { SentRequest } from './routing'
import type { RunMeter } from './run-meter'
import type { SendRequest, StartOptions, TakesBack } from './send-request'

/** One request to the service, whose answer several callers share. It counts only for the run with this id. */
interface OnceFor<Answer> {
  readonly requestId: string
  readonly answer: Promise<Answer>
}

/** How the service has answered when a turn was to be taken back. */
export type Withdrawal = { readonly answer: unknown } | { readonly failure: unknown }

/** What a turn that goes on after tool calls has to say again. */
export interface ResumeFacts {
  readonly client?: ClientFacts
  readonly pageFields: ServerRecord
  readonly agentId: string | null
  readonly start: Pick<StartOptions, 'noPageContext' | 'noPerson' | 'holdsAsksInStream' | 'toolAssembly'>
}

/** All that the engine keeps of a run beside its two stores. Each send has a record of its own. */
export class RunRecord {
  frames: RunFrameState
  transport: OrvekTransport | undefined
  backend: BackendFacts | undefined
  organizationId: string | null = null
  /** The id that the last attempt was sent with. */
  attemptRequestId: string | null = null
  cursor: StreamCursor | undefined
  follower: RunFollower | undefined
  /** Holds the answer. */
  message: TurnStore | undefined
  /** The page reads the run from the stream that its own send has opened. */
  startedHere = false

  stopMode: 'cancel' | 'interrupt' = 'cancel'
  stopController: AbortController | undefined
  stopTimer: ReturnType<typeof setTimeout> | undefined
  /** The stop was answered a while ago. Whatever the answer still says isn't wanted. */
  isStopSettled = false
  cancel: OnceFor<unknown> | undefined
  isTakenBack = false
  wasStoppedBeforeRun = false
  withdrawal: OnceFor<Withdrawal> | undefined

  latency: LatencyReporter | undefined
  meter: RunMeter | undefined
  sentRequest: SentRequest | undefined
  sentAt = 0
  systemInstruction: string | undefined
  resume: ResumeFacts | undefined

  constructor(
    /** Absent for a run that this engine has only joined. */
    readonly send: SendRequest | undefined,
    readonly conversationId: string | null,
    requestId: string | null = null,
    public listeners: Pick<SendRequest, 'onSide' | 'onEnvelope' | 'onTakingBack' | 'onStoppedBeforeRun'> = send ?? {},
  ) {
    this.frames = initialFrameState(conversationId, requestId)
    this.message = send?.messageStore
  }

  get takesBack(): TakesBack {
    return this.send?.takesBackStoppedTurn ?? false
  }

  /** A message that is answered again was not sent with this run, and stays. */
  get isOwnTurn(): boolean {
    return this.send !== undefined && !this.send.retry
  }

  /** The service keeps the conversation. */
  get isStored(): boolean {
    return !this.send?.unsaved
  }
}
