/*
 * Describes what the tile deck is given, which answer lies on each side, and the tone a side is
 * drawn in.
 */
import type { DeckController, DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { CardChoice, Proposal } from '@quendal/design-system/deck-rules/records'
import type { ReactNode } from 'react'

export type SideName = 'left' | 'right'

export interface Side {
  readonly answer: CardChoice
  readonly destructive: boolean
}

/**
 * Either side may be missing; `ask` then does nothing for it.
 */
export type Sides = Readonly<Partial<Record<SideName, Side>>>

/**
 * Destructive wins over the answer's own tone, and an answer without a tone counts as success.
 */
export const toneOf = ({ answer, destructive }: Side) => (destructive ? 'destructive' : (answer.tone ?? 'success'))

export interface ProposalDeckProps {
  controller: DeckController
  view: DeckView
  proposalOf(id: string): Proposal | undefined
  sides: Sides
  /**
   * Read only on the first render; later changes leave the selection alone.
   */
  startAll: boolean
  consequence(ids: readonly string[], answer: CardChoice): string
  renderProposalInfo?(proposal: Proposal): ReactNode
  stale?: ReactNode
  empty?: { readonly title?: string; readonly line?: string; readonly action?: ReactNode }
  keyScope: 'page' | 'focus'
  onComplete?(): void
}
