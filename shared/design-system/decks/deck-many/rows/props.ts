/*
 * Sets what a host hands to the list of rows. The controller takes the answers and the view is
 * what is drawn from, while proposalOf and answersOf lead from a row's id to its proposal and the
 * answers offered for it.
 */
import type { Word } from '@quendal/design-system/attributes'
import type { DeckController, DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { ProposalSource } from '@quendal/design-system/deck-answers/source'
import type { ButtonLabelMode } from '@quendal/design-system/deck-card/buttons'
import type { AnswerDetail, Choice, DeckItem, Proposal } from '@quendal/design-system/deck-rules/records'
import type { ReactNode } from 'react'
import type { WordsFieldRecord } from '../settings'

export interface ProposalRowsProps {
  controller: DeckController
  view: DeckView
  proposalOf(id: string): Proposal | undefined
  answersOf(proposal: Proposal): readonly Choice[]
  batchSize?: number
  statusOf?: ProposalSource['statusOf']
  renderRowDetail?(proposal: Proposal): ReactNode
  renderWordsField?(field: WordsFieldRecord): ReactNode
  buttons?: Word<ButtonLabelMode>
  /**
   * Just false hides the counter from sight; screen readers still get it.
   */
  count?: boolean
  renderProposalInfo?(proposal: Proposal): ReactNode
  /**
   * A text returned here stops the answer and is shown at the row; null, undefined or an empty
   * string lets it through.
   */
  answerNeeds?(item: DeckItem, answerId: string, detail: AnswerDetail | null): string | null | undefined
  stale?: ReactNode
  empty?: { readonly title?: string; readonly line?: string; readonly action?: ReactNode }
  goTo?: { readonly id: string }
  endActions?: ReactNode
  keyScope: 'page' | 'focus'
  onExit?(): void
  exitLabel?: string
  focus?: { readonly label: string; run(): void }
  menu?: ReactNode
  onComplete?(): void
}
