import type { Word } from '@quendal/design-system/attributes'
import type { ButtonLabelMode } from '@quendal/design-system/deck-card/buttons'
import type { AnswerDetail, CardChoice, Proposal } from '@quendal/design-system/deck-rules/records'
import type { ReactNode } from 'react'

export const MANY_MODES = ['one_by_one', 'batch', 'accept_all', 'reject_all', 'rows'] as const
export type ManyMode = (typeof MANY_MODES)[number]

export interface WordsFieldRecord {
  readonly proposal: Proposal
  readonly answer: CardChoice
  readonly required: boolean
  readonly value: string
  setValue(text: string): void
  /** More fields of the answer's detail. */
  setExtra(fields: AnswerDetail): void
  setError(text: string): void
  send(): void
  cancel(): void
}

/** How a deck answers many proposals at once. */
export interface ManySettings {
  readonly mode: Word<ManyMode>
  readonly modes?: readonly Word<ManyMode>[]
  /** The ids of the answers on the right and on the left. */
  readonly accept?: string
  readonly reject?: string
  consequence?(proposals: readonly Proposal[], answerId: string): string
  onModeChange?(mode: ManyMode): void
  readonly batchSize?: number
  readonly buttons?: Word<ButtonLabelMode>
  readonly count?: boolean
  renderRowDetail?(proposal: Proposal): ReactNode
  renderWordsField?(field: WordsFieldRecord): ReactNode
  readonly focus?: { readonly label: string; run(): void }
  readonly menu?: ReactNode
}
