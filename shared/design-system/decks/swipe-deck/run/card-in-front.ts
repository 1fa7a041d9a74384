// Which card stands in front, and what can be done with it just now. It knows no page.
import type { DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { AnswerDetail, DeckItem, Degree } from '@quendal/design-system/deck-rules/records'
import type { SequenceStep } from '@quendal/design-system/deck-rules/steps'
import type { SwipeDeckProps } from '../props'
import { placeIn, type Walk } from './deck-position'
import type { RunState } from './run-state'

export interface Front {
  readonly index: number
  readonly entry: SequenceStep | undefined
  readonly item: DeckItem | null
  /** Nothing for a card without sides. */
  readonly side: 'front' | 'back' | undefined
  /** The scale on which the card is answered. */
  readonly grades: Degree | undefined
  readonly mustTurn: boolean
  readonly detail: AnswerDetail | null
  /** The scale on which the back is guessed before it is seen. */
  readonly predict: Degree | undefined
  readonly asksPredict: boolean
  /** A quiz shows what came of this answer. */
  readonly revealed: string | undefined
  readonly canDrag: boolean
}

export interface Deck {
  readonly props: Pick<SwipeDeckProps, 'reveal' | 'revealAttempt'>
  readonly view: Pick<DeckView, 'browseAt' | 'state'>
  readonly walk: Walk
  readonly state: RunState
  /** The cards whose backs were seen. */
  readonly seenBacks: ReadonlySet<string>
}

export const hasRightAnswer = ({ correct, correctDegree }: DeckItem): boolean =>
  correct !== undefined || correctDegree !== undefined

export function cardInFront({ props, view, walk, state, seenBacks }: Deck): Front {
  const index = placeIn(walk, view.browseAt, state.touched)
  const entry = walk.steps[index]
  const item = entry?.kind === 'card' ? entry.item : null
  const nothing = { side: undefined, grades: undefined, predict: undefined, revealed: undefined } as const
  if (!item) {
    return { index, entry, item, ...nothing, mustTurn: false, detail: null, asksPredict: false, canDrag: false }
  }

  const { id, readOnly = false } = item
  const answered = view.state.answers[id]
  const isAskedAgain = state.again.has(id)
  const isTurned = state.turned?.id === id && state.turned.back
  const side = item.back ? (isTurned ? 'back' : 'front') : undefined
  const detail = state.details[id] ?? (isAskedAgain ? null : (view.state.details[id] ?? null))
  const predict = (side === 'front' && item.predict) || undefined
  const revealed = props.revealAttempt && hasRightAnswer(item) && !isAskedAgain ? answered : undefined
  return {
    index,
    entry,
    item,
    side,
    grades: readOnly ? undefined : item.degree,
    mustTurn: side === 'front' && props.reveal === 'required' && answered === undefined && !seenBacks.has(id),
    detail,
    predict,
    asksPredict: Boolean(predict) && detail?.predicted === undefined && detail?.predictedBand === undefined,
    revealed,
    canDrag: !readOnly && !state.box && !state.locked && revealed === undefined && !state.reviews,
  }
}
