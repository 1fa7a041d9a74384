// What a deck remembers of its run beside the answers themselves.

import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { AnswerDetail, CardChoice, ConfirmStep, DeckItem } from '@quendal/design-system/deck-rules/records'
import type { ChooserRow } from '../chooser'
import type { EnterFrom } from '../props'
import type { AnswerHow } from './answer-needs'

/** An answer on its way: given, but still with questions. */
export interface Asked {
  readonly item: DeckItem
  readonly answer: CardChoice
  readonly direction: Direction | null
  readonly detail: AnswerDetail | null
  readonly how: AnswerHow
}

type OpenBox =
  | ({ readonly kind: 'words'; readonly error?: string } & Asked)
  | ({ readonly kind: 'confirm'; readonly steps: readonly ConfirmStep[]; readonly at: number } & Asked)
  | {
      readonly kind: 'chooser'
      readonly item: DeckItem
      readonly title: string
      readonly rows: readonly ChooserRow[]
      readonly start: number
    }
  | { readonly kind: 'part'; readonly item: DeckItem; readonly start: number; readonly end: number }
  | { readonly kind: 'jump' | 'help' }

export interface RunState {
  /** The card of which the back was asked for. */
  readonly turned: { readonly id: string; readonly back: boolean; readonly revealMs?: number } | null
  /** What was chosen and typed before the answer, by card. */
  readonly details: Readonly<Record<string, AnswerDetail | undefined>>
  readonly words: Readonly<Record<string, string | undefined>>
  readonly box: OpenBox | null
  readonly hint: { readonly id: string; readonly text: string } | null
  readonly last: { readonly id: string; readonly label: string; readonly text: string } | null
  readonly again: ReadonlySet<string>
  /** Looking through the cards: they are only read. */
  readonly looksThrough: boolean
  readonly endOfSet: boolean
  readonly reviews: boolean
  /** The step whose card the person has in hand: no other one may take its place. */
  readonly touched: string | null
  readonly round: number
  /** Rises with each answer, so that the same card comes in anew. */
  readonly serial: number
  readonly enterFrom: EnterFrom
  readonly detailsOpen: boolean
  readonly locked: boolean
  readonly demo: boolean
}

export const AT_START: RunState = {
  turned: null,
  details: {},
  words: {},
  box: null,
  hint: null,
  last: null,
  again: new Set(),
  looksThrough: false,
  endOfSet: false,
  reviews: false,
  touched: null,
  round: 0,
  serial: 0,
  enterFrom: null,
  detailsOpen: false,
  locked: false,
  demo: false,
}
