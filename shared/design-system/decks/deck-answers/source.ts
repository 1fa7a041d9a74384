// What a host hands to a deck, and what it answers to a write.
import type { AnswerDetail, Choice, DeckCategory, PartMark, Proposal } from '@quendal/design-system/deck-rules/records'
import { isRecord } from '@quendal/kit/unknown-value'

export interface WriteOptions {
  /** Aborted when the deck has given the write up. */
  readonly signal: AbortSignal
  /** The same for a repeated write: a host that has taken it takes it only once. */
  readonly key: string
}

export interface ListWriteOptions extends WriteOptions {
  /** The key of each card's own answer. */
  readonly keys: Readonly<Record<string, string>>
}

/**
 * Nothing is "saved", and a text is a receipt for the person. `notGiven` says why the host did not take the answer,
 * of a list only those of `items`.
 * `later` is an answer that is accepted now and confirmed when it resolves. `error` is as good as a rejection.
 */
export type WriteResult =
  | undefined
  | null
  | string
  | { readonly notGiven: string; readonly items?: readonly string[] }
  | { readonly later: Promise<unknown> }
  | { readonly error: unknown }

export const isNotGiven = (
  result: unknown,
): result is { readonly notGiven: string; readonly items?: readonly string[] } =>
  isRecord(result) && typeof result.notGiven === 'string'

export interface ManyResult {
  readonly refused?: readonly string[]
  readonly notGiven?: readonly string[]
  readonly unconfirmed?: readonly string[]
  readonly message?: string
}

export type ChangeRecord =
  | {
      readonly kind: 'answer'
      readonly proposal: Proposal
      readonly answer: string
      readonly detail: AnswerDetail | null
      readonly key?: string
    }
  | { readonly kind: 'takeBack'; readonly proposal: Proposal; readonly was: string; readonly key?: string }
  | { readonly kind: 'pick'; readonly group: string; readonly proposal: Proposal | null }
  | { readonly kind: 'mark'; readonly proposal: Proposal; readonly parts: readonly PartMark[] }
  | { readonly kind: 'category'; readonly name: string; readonly category: DeckCategory | null }

/** The cards, the answers that the host holds, and what records an answer. Hand `signal` and `key` on to requests. */
export interface ProposalSource {
  readonly status: 'loading' | 'ready' | 'error'
  readonly error?: unknown
  readonly proposals: readonly Proposal[]
  /** For cards without answers of their own. */
  readonly answers: readonly Choice[]
  readonly answered?: Readonly<Record<string, string>>
  readonly answeredDetail?: Readonly<Record<string, AnswerDetail>>
  readonly picked?: Readonly<Record<string, string>>
  readonly marked?: Readonly<Record<string, readonly PartMark[]>>
  readonly categories?: Readonly<Record<string, DeckCategory>>
  /** A new value deals the listed cards again, on top. */
  readonly dealKey?: unknown
  readonly resumeAt?: string | null
  /** The person answers every card anew. */
  readonly revisit?: boolean
  readonly final?: boolean
  readonly irreversible?: boolean
  /** Until when each answer may be undone, in ms since the epoch. */
  readonly undoUntil?: Readonly<Record<string, number>>
  readonly more?: { load(): unknown; readonly total: number }
  /** Cards are still being made. */
  readonly dealing?: boolean
  answer(
    proposal: Proposal,
    answer: string,
    detail: AnswerDetail | null,
    options: WriteOptions,
  ): WriteResult | Promise<WriteResult>
  takeBack?(proposal: Proposal, answer: string, options: WriteOptions): unknown
  answerMany?(proposals: readonly Proposal[], answer: string, options: ListWriteOptions): unknown
  change?(changes: readonly ChangeRecord[], options: ListWriteOptions): unknown
  pick?(group: string, proposal: Proposal | null, options: WriteOptions): unknown
  mark?(proposal: Proposal, parts: readonly PartMark[], options: WriteOptions): unknown
  category?(name: string, category: DeckCategory | null, options: WriteOptions): unknown
  /** Told of an answer before it is written. */
  given?(proposal: Proposal, answer: string | null, detail: AnswerDetail | null): void
  retry?(): unknown
  onCurrent?(proposal: Proposal | null): void
  statusOf?(proposal: Proposal): { readonly tone?: string; readonly text: string } | null | undefined
  readonly categoryRows?: readonly CategoryRow[]
}

export interface CategoryRow {
  readonly id: string
  readonly label: string
  readonly categories: readonly string[]
}
