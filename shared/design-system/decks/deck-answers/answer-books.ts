// The books are what a deck remembers of its cards and of the host's answers. Writing an answer reads them, and notes
// in them what became of it.
import type { AnswerDetail, DeckCategory, PartMark, Proposal } from '@quendal/design-system/deck-rules/records'
import type { ProposalSource } from './source'

export interface AnswerMark {
  readonly answer: string | null
  /** The host's answer when the mark was made: another one means that the host has caught up. */
  readonly over: string | null
  readonly detail: AnswerDetail | null
  readonly version?: unknown
  /** The answer that the host did not take. */
  readonly refused?: string
  /** The answer that the host still has while another one was refused. */
  readonly held?: string | null
}

/** The host's entries that a deck writes besides answers. */
export type EntryName = 'picked' | 'marked' | 'categories'
export type EntryValue = string | readonly PartMark[] | DeckCategory

export interface AnswerBooks {
  readonly source: ProposalSource
  proposalOf(id: string): Proposal | undefined
  hostAnswer(id: string): string | null
  /** As far as the deck knows, also before the host lists it. */
  answerAtHost(id: string): string | null
  laterAnswer(id: string): string | undefined
  leaveLater(id: string): void
  /** Marks the card as answered in this deck. The returned function takes the mark away, unless it was there before. */
  touch(id: string): () => void
  /** Notes an answer that the host has taken. */
  noteAnswer(id: string, answer: string | null, mark: Omit<AnswerMark, 'answer'>): void
  /** The card shows unanswered again. */
  noteRefusal(id: string, refused: string): void
  dropMark(id: string, answer: string): void
  noteEntry(name: EntryName, key: string, value: EntryValue | null): void
  refresh(): void
}
