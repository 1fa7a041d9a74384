// What a direction stands for on the card in front, by drag, key or edge. It knows no page: the deck does it.
import { passesCard } from '@quendal/design-system/deck-rules/answers'
import { degreeAnswer, edgeValues } from '@quendal/design-system/deck-rules/degrees'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { CardChoice, DeckItem } from '@quendal/design-system/deck-rules/records'
import type { AnswerHow } from './answer-needs'
import type { RunNow } from './shared-run'

type DirectionMeaning =
  | { readonly means: 'nothing' }
  | { readonly means: 'a-step'; readonly by: 1 | -1 }
  /** The back comes first. Who studies turns the card so; all others are told. */
  | { readonly means: 'a-turn'; readonly turns: boolean }
  | { readonly means: 'a-value'; readonly value: number }
  | { readonly means: 'an-answer'; readonly answer: CardChoice }
  | { readonly means: 'more-answers' }

export interface DirectedCard extends Pick<RunNow, 'mustTurn' | 'grades'> {
  readonly item: Pick<DeckItem, 'answers' | 'more'>
  readonly study: boolean
  readonly looksThrough: boolean
}

/**
 * The order of the checks is the ranking: looking through, then an unseen back, then the scale,
 * then the edge's answer, then further answers.
 */
export function directionMeans(direction: Direction, { via }: AnswerHow, card: DirectedCard): DirectionMeaning {
  const { item, study, looksThrough, mustTurn, grades } = card
  const isSideways = direction === 'left' || direction === 'right'
  // Left leads on and right leads back, as if the card were pushed away to the left.
  if (looksThrough) return isSideways ? { means: 'a-step', by: direction === 'left' ? 1 : -1 } : { means: 'nothing' }

  const choice = item.answers[direction]
  const passes = choice !== null && passesCard(choice)
  // In study a passing answer needs no look at the back. Any other direction stops here, and only
  // a sideways one in study turns the card.
  if (mustTurn && !(study && passes)) return { means: 'a-turn', turns: study && isSideways }

  const value = grades && edgeValues(grades)[direction]
  // The scale takes an edge that is empty, hidden or its own answer, and in study any edge that
  // does not pass. With YES on the right and value 5 there, study gives 5 and other decks give
  // YES.
  const isOfScale = !choice || choice.id === (grades && degreeAnswer(grades).id) || choice.hidden || study
  // Compared with undefined, so a value of 0 still counts.
  if (value !== undefined && isOfScale && !passes) return { means: 'a-value', value }
  if (choice) return { means: 'an-answer', answer: choice }
  const hasMore = direction === 'up' && via === 'swipe' && item.more.some(({ hidden }) => !hidden)
  return { means: hasMore ? 'more-answers' : 'nothing' }
}
