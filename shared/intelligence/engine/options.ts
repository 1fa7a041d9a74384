import type { BackendApi } from '@quendal/backend'
import type { OrvekTransport } from '@quendal/backend/transport'
import type { RunTierReader } from '../context/page-scope'
import type { ReadTurnDefaults } from '../context/turn-defaults'
import type { TurnSourcesPort } from '../context/turn-sources'
import type { DropInfo, DropReason, FollowCredential } from '../follow'
import type { SideEvent } from '../frames'
import type { RunRegistry } from '../registry'
import type { StartRequest } from '../start/request'
import type { ShortcutSource } from '../start/shortcut'
import type { RunStreamEnvelope } from '../streams'
import type { ExecutorSlot } from '../tool-calls/delegated-call'
import type { ServerRecord } from '../turn'
import type { FindBackend } from './backend'
import type { LatencyClock } from './latency'
import type { StartArrived } from './start-status'

type Soon<Value> = Value | Promise<Value>

/** Who is sending. */
export interface EngineContext {
  readonly userId?: string | null
  readonly organizationId?: string | null
  /** Somebody whom the page lets in without a sign-in. */
  readonly visitor?: boolean
}

interface GateVerdict {
  readonly allowed: boolean
  readonly code?: string
  readonly userMessage?: string
}

export interface StreamDrop {
  readonly why: DropReason
  readonly detail: DropInfo
  readonly requestId: string | null
  readonly conversationId: string | null
}

/** Has dropped streams joined again. Without it, a run whose stream breaks stays "reconnecting". */
export interface FollowDrops {
  readonly silenceMs?: number
  readonly rejoinDelaysMs?: readonly number[]
  readonly onDrop?: (drop: StreamDrop) => void
  readonly credential?: FollowCredential
}

export interface RunEngineOptions {
  readonly transport: OrvekTransport
  readonly context: () => Soon<EngineContext>
  /** The page's own, unless given. */
  readonly registry?: RunRegistry
  /** Answers whatever is sent to nobody in particular. */
  readonly mandateKey?: string
  /** The page's tools for agents. */
  readonly executors?: ExecutorSlot
  /** Picks the server of a conversation. */
  readonly backend?: FindBackend
  readonly turnSources?: TurnSourcesPort
  /** Questions to the person may wait within the stream. */
  readonly holdsAsksInStream?: boolean
  readonly latencyClock?: LatencyClock
  readonly followDrops?: FollowDrops
  readonly conversations?: { applySide(event: SideEvent): void }
  /** Told what an agent has changed in the organization's records. */
  readonly onChangeReceipt?: (data: ServerRecord, told: { readonly startedHere: boolean }) => void
  readonly onEnvelope?: (
    envelope: RunStreamEnvelope,
    conversationId: string | null,
    run: { readonly requestId: string | null },
  ) => void
  /** How long the service may take to begin its answer. */
  readonly startAnswerWaitMs?: number
  /** How often a message is sent again that the service never got. */
  readonly untakenResends?: number
  readonly surface?: string
  readonly reads?: readonly string[]
  readonly app?: { readonly sourceApp?: string; readonly sourceFeature?: string }
  readonly followUps?: boolean
  readonly startArrived?: StartArrived
  /** Asked before every send. */
  readonly gate?: (conversationId: string | null) => Soon<GateVerdict>
  /** Makes an identity for a guest. */
  readonly ensureIdentity?: () => Soon<{ readonly minted?: boolean; readonly organizationId?: string | null } | null>
  readonly recordHostValueNames?: (
    conversationId: string,
    names: readonly string[],
    options?: { readonly hostSuppliesContext?: true },
  ) => unknown
  /** Finds what a saved shortcut starts. */
  readonly shortcuts?: ShortcutSource
  /** Knows what agents declare. */
  readonly runTier?: RunTierReader
  /** For messages that wait, where the backend brings no transport. */
  readonly api?: BackendApi
  /** Changes every start before it begins. */
  readonly shapeStart?: (request: StartRequest) => StartRequest
  /** Told that whoever started a run could not use its answer. */
  readonly recordOutputRefused?: (requestId: string, reason: string) => unknown
  readonly turnDefaults?: ReadTurnDefaults
}
