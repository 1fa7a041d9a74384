// The one way from an applet to everything outside it. The host answers; the kit and the framed pages ask.
import type { DataPort } from '@quendal/data/entity'
import type { FlatSurfaceAction } from '@quendal/kit/actions/surface-actions'
import type { AppletError, AppletRefusal, AppletReport, AppletResult } from './error'
import type { AppletRecord } from './record'
import type { JobDescription, JobRunAnswer, JobRunRef, JobRunRequest, PastJobRun, PastTurns } from './runs'

export interface AppletViewer {
  /** Null when nobody is signed in. */
  readonly userId: string | null
  readonly organizationIds: readonly string[]
  readonly activeOrganizationId: string | null
  /** Nobody is signed in, or only a guest is. */
  readonly guest: boolean
  /** A guest is signed in. */
  readonly anonymous?: true
  /** It could not be read just now who it is, or where they belong. They may be anybody, also a member. */
  readonly unsure?: true
}

/** Where in the applet the person is. */
export interface AppletRoute {
  readonly path: readonly string[]
  readonly params: Readonly<Record<string, string>>
}

export type ActionCaller = 'person' | 'agent' | 'applet' | 'page'

/** Asks the page to carry out an action itself, on the stream `actions`. It must answer by `completeAction`. */
export interface PageActionRequest {
  readonly action: string
  readonly input: unknown
  readonly runId: string
  readonly by?: ActionCaller
}

export interface ActionError extends AppletError {
  /** The inputs that are still missing. */
  readonly needs?: readonly unknown[]
  readonly remedy?: string
}

export type ActionResult =
  | {
      readonly ok: true
      readonly data: unknown
      /** The addresses of the records that the result was saved in. */
      readonly saved?: unknown
    }
  | { readonly ok: false; readonly error: ActionError }

export interface ActionOptions {
  /** Where the result is kept. */
  readonly into?: unknown
  /** Two runs with one key happen once. */
  readonly idempotencyKey?: string
  /**
   * Asked with the very action that is about to run, which may have been declared a moment ago, and with what it is given then.
   * A refusal stops it.
   */
  readonly confirm?: (action: FlatSurfaceAction, input: unknown) => Promise<AppletRefusal | undefined>
}

export interface StreamMessage {
  readonly subscriptionId: string
  readonly payload: unknown
}

/** The component that draws a kind of value, as its author stored it. */
export interface StoredKindComponent {
  readonly files: Readonly<Record<string, string>>
  readonly entry: string
  readonly row: Readonly<Record<string, unknown>>
}

export interface SoftJob {
  readonly key: string
  readonly label: string
  readonly goal: string
  readonly outputKind?: string
  readonly draftInputs?: unknown
  readonly level?: string
  readonly organizationId?: string | null
}

type Answer<Data> = Promise<AppletResult<Data>>

interface NextTurn {
  readonly userInput: string
  readonly context?: Readonly<Record<string, unknown>>
  /** The service has the message already, as the last of the conversation, and answers it again. */
  readonly retry?: boolean
}

/** What whoever sends a message wants to do until the service has it. */
export interface MessageSending {
  /** Told the id of each request before it leaves. When no answer comes, `hasRequest` tells what became of it. */
  onSent?(requestId: string): void
  /** Stops the run, also when nobody knows its id yet. */
  readonly stop?: AbortSignal
}

/** Jobs are named by their keys here; an alias of the applet's own works too. */
export interface JobsChannel {
  describe(key: string): Answer<JobDescription>
  run(request: JobRunRequest, sending?: MessageSending): Answer<JobRunRef>
  /** What the run has come to so far. */
  result(ref: JobRunRef): Answer<JobRunAnswer>
  /** Gives a run that waits what it asked for. */
  answer(ref: JobRunRef, values: Readonly<Record<string, unknown>>): Answer<unknown>
  /** Follows a run whose stream was lost. Refused as `run_queued` while the run has not begun. */
  rejoin(ref: JobRunRef): Answer<unknown>
  /** The next turn of the run's conversation. */
  continue(ref: JobRunRef, turn: NextTurn, sending?: MessageSending): Answer<JobRunRef>
  /** Whether the service has a request. One that it doesn't have is called off, and never runs. */
  hasRequest(requestId: string): Answer<boolean>
  /** What was said in the run's conversation: its latest turns, or those before the turn of this request. */
  turns(ref: JobRunRef, before?: string): Answer<PastTurns>
  stop(ref: JobRunRef): Answer<unknown>
  listRuns(key: string, appletId?: string): Answer<readonly PastJobRun[]>
  createSoft(job: SoftJob): Answer<{ readonly key: string }>
}

export interface SurfaceChannel {
  mount(surfaceName: string, parentSurfaceName?: string): Answer<{ readonly mountId: string }>
  unmount(mountId: string): Promise<void>
  getValue(name: string): Promise<unknown>
  setValue(name: string, value: unknown): Promise<void>
  listActions(): Promise<readonly FlatSurfaceAction[]>
  runAction(name: string, input: unknown, by: ActionCaller, options?: ActionOptions): Promise<ActionResult>
  completeAction(runId: string, result: AppletResult): Promise<void>
}

/** Where a method answers no result, a failure rejects with an `AppletError`. */
export interface AppletChannel {
  readonly kind: 'platform' | 'detached'
  readonly appletId: string
  readonly hostId: string
  /** When the person last came to the applet. The press that led there pays for nothing in it. */
  openedAt?(): number
  viewer(): Promise<AppletViewer>
  record(): Promise<AppletRecord>
  /** Makes the host of an applet inside this one. `forHost` gives its channel. */
  child(appletId: string): Promise<{ readonly hostId: string }>
  readonly kinds: {
    definition(kind: string): Answer<Readonly<Record<string, unknown>>>
    component(kind: string, platform: string): Answer<StoredKindComponent | undefined>
  }
  readonly pages: { definition(pageId: string): Answer<unknown> }
  /** Answers in the port's own words; `appletErrorOf` in the kit turns its refusals into errors for applets. */
  readonly data: DataPort
  readonly intelligence: JobsChannel
  readonly surface: SurfaceChannel
  readonly nav: {
    go(path: string): Promise<void>
    current(): Promise<AppletRoute>
  }
  /** Whether this person may open the table. */
  tableOpens?(tableId: string): Answer<boolean>
  /** The time zone that the organization works in. */
  businessZone?(): Answer<{ readonly zone: string | null }>
  onBusinessZoneChanged?(listener: () => void): () => void
  /** What a stream brings arrives at the listeners of `receive`, under the subscription's id. */
  readonly events: {
    on(stream: string): Promise<{ readonly subscriptionId: string }>
    off(subscriptionId: string): Promise<void>
  }
  reportError(report: AppletReport): void
  receive(listener: (message: StreamMessage) => void): () => void
  forHost(hostId: string): AppletChannel | null
}
