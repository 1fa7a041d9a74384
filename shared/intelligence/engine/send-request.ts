import type { ClientFacts } from '../client-facts'
import type { SideEvent } from '../frames'
import type { RunStore } from '../run/store'
import type { RunStreamEnvelope } from '../streams'
import type { Segment, ServerRecord, ToolCall, TurnStore } from '../turn'
import type { SentRequest } from './routing'
import type { StartStatus } from './start-status'

/** A piece of a message that isn't text, such as a file. */
export type ContentPart = ServerRecord

/** One finished turn, for a chat that the page keeps itself. */
export interface RecordedTurn {
  readonly user: string
  readonly parts?: readonly ContentPart[]
  readonly reply: { readonly segments: readonly Segment[]; readonly text: string; readonly tools: readonly ToolCall[] }
  readonly ended: string
  readonly finishReason?: string
}

interface WireSwaps {
  readonly systemInstruction?: string
  readonly wireSwaps?: unknown
}

/** What the page knows of an unsaved chat's first turn, whose template the service fills. */
export type UnsavedWire =
  | { readonly kind: 'fill' }
  | { readonly kind: 'filled'; readonly prior: readonly ServerRecord[]; readonly firstTurn: WireSwaps }
  | { readonly kind: 'refuse'; readonly reason: string }

/** A chat that only the page keeps. */
export interface UnsavedChat {
  readonly id: string
  wire?(): UnsavedWire | null | undefined
  record?(turn: RecordedTurn): unknown
  keepFirstTurn?(data: ServerRecord): void
}

/** A chat whose words are kept on this computer. The service is sent them with each turn. */
export interface SealedChat {
  readonly conversationId: string
  isNew(): boolean
  prior(): readonly ServerRecord[] | Promise<readonly ServerRecord[]>
  record(turn: RecordedTurn): unknown
}

/** A run that brings its own definition, instead of an agent's. */
export interface ManualDefinition {
  readonly messages?: readonly ServerRecord[]
  readonly settings?: ServerRecord
  readonly modelId?: string
  readonly agentId?: string
  readonly agentIsVersion?: boolean
  readonly responseFormat?: unknown
  readonly skillConfig?: unknown
  readonly variableDefinitions?: unknown
  readonly promptBlocks?: readonly unknown[]
  readonly systemInstruction?: string
  readonly tools?: readonly ServerRecord[]
  readonly mcpServers?: readonly unknown[]
}

/** What only a start brings along. */
export interface StartOptions {
  readonly initiation?: 'user' | 'auto'
  readonly sourceFeature?: string
  /** Further fields of the request. */
  readonly scope?: ServerRecord
  /** Fields that only a first turn carries. */
  readonly startOnly?: ServerRecord
  readonly hostValueNames?: readonly string[]
  readonly noPageContext?: boolean
  readonly noPerson?: boolean
  readonly holdsAsksInStream?: boolean
  readonly toolAssembly?: { readonly facts: ServerRecord; readonly own: ServerRecord }
}

export type TakesBack = boolean | 'until-taken'

export interface DryRunAnswer extends Pick<SentRequest, 'path' | 'body'> {
  readonly answer: unknown
}

interface RequestSent {
  readonly requestId: string
  /** Asks whether the service has the request. */
  held(signal: AbortSignal, options?: { readonly offlineLimitMs?: number }): Promise<StartStatus>
}

export interface SendRequest {
  /** Null for a new conversation. */
  readonly conversationId: string | null
  readonly newConversationId?: string
  readonly text: string
  readonly attachments?: readonly ContentPart[]
  readonly runStore: RunStore
  readonly messageStore: TurnStore
  /** An agent's id, `mandate:<key>` or `workflow:<id>`. */
  readonly agent?: string
  /** Further fields of the request. */
  readonly turn?: ServerRecord & { readonly client?: ClientFacts }
  readonly start?: StartOptions
  readonly organizationId?: string | null
  readonly unsaved?: UnsavedChat
  readonly sealed?: SealedChat
  /** A new conversation that isn't kept. */
  readonly ephemeral?: boolean
  /** Answers the last message again. */
  readonly retry?: boolean
  readonly manual?: ManualDefinition
  readonly mandateTurn?: { readonly mandateKey: string; readonly values: ServerRecord }
  /** Asks what would be sent, without a run. */
  readonly dryRun?: { readonly previewDoor?: string }
  /** Ends the reading. The run goes on. */
  readonly signal?: AbortSignal
  /** Stops the run. */
  readonly stopSignal?: AbortSignal
  /** When the person pressed "Send", by the engine's clock. */
  readonly pressedAt?: number
  readonly onAccepted?: (accepted: { readonly requestId: string; readonly conversationId: string | null }) => void
  readonly onSent?: (sent: RequestSent) => void
  /** Told how often the message was sent again, because the service never got it. */
  readonly onResending?: (count: number) => void
  readonly onSide?: (event: SideEvent) => void
  readonly onEnvelope?: (envelope: RunStreamEnvelope) => void
  readonly onTakingBack?: () => void
  readonly onStoppedBeforeRun?: () => void
  readonly statusOfflineLimitMs?: number
  /** Whether a turn that is stopped before its answer begins comes back; "until-taken" only until the service has it. */
  readonly takesBackStoppedTurn?: TakesBack
}

export interface WithdrawResult {
  /** The service doesn't keep the turn, so its words can be written again. */
  readonly withdrawn?: true
  readonly pointsCharged?: number | null
  readonly chargeNote?: string | null
  readonly chargeErrorId?: string | null
  readonly withdrawnMessageIds?: readonly string[]
  /** Why the turn could not be taken back. */
  readonly withdrawFailed?: string
  /** Nobody knows whether the turn was taken back. */
  readonly withdrawUnknown?: true
  readonly finishedFirst?: true
}

export interface SendOutcome extends WithdrawResult {
  readonly conversationId: string
  readonly dryRun?: DryRunAnswer
}
