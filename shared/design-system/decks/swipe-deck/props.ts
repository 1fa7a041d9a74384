import type { Word } from '@quendal/design-system/attributes'
import type { DeckController, DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { CategoryRow } from '@quendal/design-system/deck-answers/source'
import type { ButtonLabelMode } from '@quendal/design-system/deck-card/buttons'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { BrowseSettings, LookSettings } from '@quendal/design-system/deck-rules/looks'
import type { AnswerDetail, CardChoice, DeckItem, DeckState } from '@quendal/design-system/deck-rules/records'
import type { DeckSummary } from '@quendal/design-system/deck-rules/summary'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import type { ReactNode } from 'react'
import type { EmptyWords, ReviewSwitch } from './end-screen'

/** What a host's part of a card can do with it. */
export interface CardContext {
  readonly item: DeckItem
  readonly detail: AnswerDetail | null
  setDetail(detail: AnswerDetail | null): void
  answer(answerId: string, detail?: AnswerDetail | null): void
  /** While it is on, drags and keys are left to what edits inside the card. */
  lock(on: boolean): void
}

interface DeckTool {
  readonly key?: string
  readonly label: string
  run(item: DeckItem): void
}

export type RetakeKind = 'missed' | 'skipped' | 'all'

export interface SwipeDeckProps extends Omit<Partial<LookSettings>, 'browse'> {
  controller: DeckController
  view: DeckView
  labels: DeckLabels
  layout: 'fullscreen' | 'fill' | 'inline'
  /** Whether keys count on the whole window, or only in the deck. */
  keyScope: 'page' | 'focus'
  keyboard?: boolean
  browse?: BrowseSettings
  revealAttempt?: { explanation(item: DeckItem): ReactNode }
  answerNeeds?(item: DeckItem, answerId: string, detail: AnswerDetail | null): string | null | undefined
  onAnswer?(item: DeckItem, answer: CardChoice, after: DeckState): void
  revealKeys?: readonly string[]
  toolKeys?: readonly DeckTool[]
  edgeButtons?: Word<ButtonLabelMode>
  speak?: { listen(cardId: string, signal: AbortSignal): Promise<{ text?: string } | null | undefined>; label?: string }
  timeLimit?: { readonly seconds: number; readonly answer?: string; readonly label?: string }
  renderCardBody?(card: CardContext): ReactNode
  renderCardActions?(card: CardContext): ReactNode
  renderCardInfo?(item: DeckItem): ReactNode
  renderCardTools?(item: DeckItem): ReactNode
  renderFace?(item: DeckItem, side: 'front' | 'back'): ReactNode
  /** The face stands for a card without a back. */
  faceWithoutBack?: boolean
  renderChoice?(item: DeckItem, answer: CardChoice): ReactNode
  details?(item: DeckItem): ReactNode
  notice?: ReactNode
  scaleEnds?: boolean
  quietScale?: boolean
  sizesItself?: boolean
  counter?: boolean
  /** The tools stand beside the counter, and not in a row of their own above the card. */
  toolsBelow?: boolean
  countValue?: { readonly at: number; readonly of: number }
  footnote?(item: DeckItem): ReactNode
  tally?: { readonly right: number; readonly partly?: number; readonly wrong: number }
  menu?: ReactNode
  onExit?(): void
  onComplete?(): void
  empty?: EmptyWords
  renderEndBody?(result: DeckSummary): ReactNode
  endActions?: ReactNode
  goTo?: { readonly id: string } | null
  onWordsChange?(itemId: string, words: string): void
  retake?: { onRound(kind: RetakeKind): void }
  tourKey?: unknown
  groupLabels?: Readonly<Record<string, string>>
  pickOne?: boolean | readonly string[]
  categoryRows?: readonly CategoryRow[]
  reviewSwitch?(item: DeckItem, answerId: string): ReviewSwitch | null | undefined
  /** False when the host takes nothing back. */
  undo?: boolean
}

export type EnterFrom = Direction | 'stay' | null
