import type { DeckItem, DeckOp, DeckRules, DeckState, DeckStep } from '@quendal/design-system/deck-rules/records'
import type { WriteResult } from './source'

/** What a deck shows of its host's cards and answers. */
export interface DeckBindingState {
  readonly status: 'loading' | 'ready' | 'error'
  readonly error?: unknown
  readonly errorDetails?: Readonly<Record<string, unknown>>
  /** In the order they were dealt, those held for later last. */
  readonly items: readonly DeckItem[]
  readonly state: DeckState
  /** The deck-wide answers. */
  readonly rules: Pick<DeckRules, 'key' | 'more'>
  /** The cards whose answer is one for later. */
  readonly heldLater: readonly string[]
  readonly undoUntil?: Readonly<Record<string, number>>
  /** How many times a card was dealt again. */
  readonly dealtAgain: Readonly<Record<string, number>>
  readonly answerAgain: boolean
  readonly total?: number
}

/** The store beside React from which a deck's controller reads, and to which it writes. */
export interface DeckBinding {
  read(): DeckBindingState
  subscribe(listener: () => void): () => void
  apply(ops: readonly DeckOp[], options?: { signal?: AbortSignal }): Promise<WriteResult>
  /** Hands on what the person just answered, before it is written. */
  given?(ops: readonly DeckOp[]): void
  /** The answers that the host holds and that can still be taken back. */
  history(): readonly DeckStep[]
  /** Takes the last hundred steps after each change. */
  saveHistory?(steps: readonly DeckStep[]): void
  retry(): void
}
