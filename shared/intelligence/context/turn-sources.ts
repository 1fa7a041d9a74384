import type { ServerRecord } from '../turn/state'

export type TurnPhase = 'start' | 'resume'

export interface TurnSourceRequest {
  readonly conversationId: string | null
  readonly agentId: string | null
  readonly phase: TurnPhase
  readonly initiation?: 'user' | 'auto'
  readonly purpose?: 'preview'
}

export interface TurnContribution {
  /** By the name of the capability, its state; null for one without. */
  readonly capabilities?: ServerRecord
  readonly context?: ServerRecord
  readonly deviceRef?: unknown
}

type Maybe<Value> = Value | null | undefined
type Soon<Value> = Value | Promise<Value>

/** Something that only the embedding app knows, and only at the moment of sending. */
export interface TurnSource {
  readonly id: string
  contribute(request: TurnSourceRequest): Soon<Maybe<TurnContribution>>
  /** "never" forbids that a preview stands in for a late answer. */
  readonly staleAnswer?: 'never'
  whenLate?(request: TurnSourceRequest): Soon<Maybe<TurnContribution>>
  subscribe?(listener: () => void): () => void
  warm?(): void
}

export interface TurnSourceSkip {
  readonly sourceId: string
  readonly conversationId: string | null
  readonly phase: TurnPhase
  /** "timeout", or what was thrown. */
  readonly cause: unknown
  readonly budgetMs: number
  readonly message: string
}

/** What a host supplies: its sources, and how to treat them. */
export interface TurnSourcesPort {
  readonly sources: readonly TurnSource[] | (() => readonly TurnSource[])
  lateBudgetMs?(): unknown
  onSkip?(skip: TurnSourceSkip): void
}

/** Asks the sources of a host before a turn is sent. Nothing that a source does can hold the turn back. */
export interface TurnSourceReader {
  /** Null when no source has anything to add. */
  collect(request: Omit<TurnSourceRequest, 'purpose'>): Promise<TurnContribution | null>
  preview(request: Pick<TurnSourceRequest, 'conversationId' | 'agentId'>): Promise<TurnContribution | null>
  hasSources(): boolean
  subscribe(listener: () => void): () => void
  forgetPreviews(): void
  warm(): void
}
