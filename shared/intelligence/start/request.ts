import type { ClientFacts } from '../client-facts'
import type { ScopedRequest } from '../context/page-scope/scope-request'
import type { ContextMismatch, ResolvedContextRow } from '../context/rules'
import type { TurnExtrasRequest } from '../context/turn-extras'
import type { ManualDefinition, SendRequest } from '../engine/send-request'
import type { Initiation } from '../run/handle'
import type { ServerRecord } from '../turn'
import type { WorkflowFollowOptions } from '../workflow/follow'

/** Marks that the system itself sets. A symbol never travels. */
export const START_MARKS = Symbol('start marks')

interface StartMarks {
  readonly shortcutId?: string
  readonly resultOnly?: boolean
}

/** How a message goes into a chat whose agent is still answering. */
type SendMode = 'now' | 'reject' | 'interrupt' | 'after-current' | 'steer'

export interface StartScope {
  readonly projectId?: string
  readonly taskId?: string
  readonly scopeIds?: readonly string[]
}

type StartCompute =
  | { readonly kind: 'desktop'; readonly instanceId: string }
  | { readonly kind: 'sandbox'; readonly binding: ServerRecord }

/** The definition of a manual run as a caller writes it. */
export interface ManualRun extends Omit<ManualDefinition, 'responseFormat' | 'tools'> {
  readonly tools?: unknown
  readonly outputSchema?: unknown
}

type HandedOn = Pick<
  SendRequest,
  | 'ephemeral'
  | 'unsaved'
  | 'sealed'
  | 'mandateTurn'
  | 'signal'
  | 'stopSignal'
  | 'onSent'
  | 'onResending'
  | 'statusOfflineLimitMs'
  | 'takesBackStoppedTurn'
  | 'onTakingBack'
  | 'onEnvelope'
  | 'attachments'
>

/** What is to be started, by whom and from where. The first target that is present counts. */
export interface StartRequest
  extends HandedOn,
    TurnExtrasRequest,
    Omit<ScopedRequest, 'contextRows'>,
    Omit<WorkflowFollowOptions, 'signal'> {
  readonly initiation: Initiation
  /** The screen or feature that starts the run. */
  readonly surfaceKey: string
  readonly sourceFeature?: string
  readonly hostValueNames?: readonly string[]

  readonly shortcutId?: string
  readonly surfaceValues?: ServerRecord
  readonly workflowId?: string
  readonly version?: number
  readonly mandate?: string
  readonly subject?: unknown
  readonly save?: { readonly subject: unknown; readonly args?: ServerRecord }
  readonly manual?: ManualRun
  readonly agentId?: string
  readonly agentVersionId?: string
  readonly conversationId?: string
  readonly newConversationId?: string
  readonly retry?: boolean

  readonly queue?: SendMode
  readonly inbox?: { readonly requestId?: string; readonly onPosting?: () => void }
  readonly input?: { readonly text?: string; readonly parts?: readonly ServerRecord[] }
  readonly variables?: ServerRecord
  readonly variableResourceContext?: ServerRecord
  readonly systemInstruction?: string
  readonly appletId?: string
  readonly scope?: StartScope
  readonly contextAnchor?: { readonly resourceType: string; readonly resourceId: string }
  readonly compute?: StartCompute
  readonly client?: ClientFacts | null
  /** Null for no surface and no page context. */
  readonly surfaceName?: string | null
  readonly noPerson?: boolean
  readonly withoutInterface?: boolean
  readonly holdsAsksInStream?: boolean
  readonly organizationId?: string | null
  readonly timeoutMs?: number
  readonly onConversationCreated?: (conversationId: string) => void
  readonly parentRunId?: string
  /** Plain context values by their key. */
  readonly context?: ServerRecord
  /** Context values with the rules for them. */
  readonly contextRows?: readonly ResolvedContextRow[]
  /** Told when the service has taken other context than this start sent. */
  readonly onContextMismatch?: (mismatches: readonly ContextMismatch[], ruleLag: readonly ContextMismatch[]) => void
  readonly modelOverrides?: ServerRecord
  readonly [START_MARKS]?: StartMarks
}
