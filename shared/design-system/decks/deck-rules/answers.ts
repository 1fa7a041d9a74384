import { isRecord } from '@quendal/kit/unknown-value'
import { DECK_DIRECTIONS, type Direction, isDirection } from './directions'
import type { CardChoice, Choice, ConfirmStep, DeckItem, DeckRules, EdgeMap } from './records'

/** The edge that a choice claims before all others choose. */
export function pinnedEdgeOf({ edge }: Pick<Choice, 'edge'>): Direction | undefined {
  const only = Array.isArray(edge) && edge.length === 1 ? edge[0] : edge
  return isDirection(only) ? only : undefined
}

export function confirmSteps(confirm: unknown): readonly ConfirmStep[] {
  const steps = Array.isArray(confirm) ? confirm : [confirm]
  return steps
    .map((step) => (typeof step === 'string' ? { title: step } : step))
    .filter((step): step is ConfirmStep => isRecord(step) && Boolean(step.title || step.body || step.words))
}

/** Later and Skip pass a card: they may be given before it is turned. */
export const passesCard = (answer: Pick<Choice & CardChoice, 'later' | 'requeue' | 'meaning'>): boolean =>
  Boolean(answer.later || answer.requeue) || answer.meaning === 'later' || answer.meaning === 'skip'

export const edgeAnswers = (key: EdgeMap): CardChoice[] =>
  DECK_DIRECTIONS.map((direction) => key[direction]).filter((answer) => answer !== null)

/** The answer with that id in a key or among the further answers. */
export function findAnswer(
  key: EdgeMap,
  id: string | null | undefined,
  more: readonly CardChoice[] = [],
): CardChoice | undefined {
  if (id == null) return undefined
  for (const direction of DECK_DIRECTIONS) if (key[direction]?.id === id) return key[direction]
  return more.find((answer) => answer.id === id)
}

export const edgeOfAnswer = (key: EdgeMap, id: string | null | undefined): Direction | undefined =>
  id == null ? undefined : DECK_DIRECTIONS.find((direction) => key[direction]?.id === id)

/** A card's own answer with that id, else the deck's. */
export const answerRecordOf = (
  rules: DeckRules | undefined,
  item: Pick<DeckItem, 'answers' | 'more'>,
  id: string | null | undefined,
): CardChoice | undefined => findAnswer(item.answers, id, item.more) ?? (rules && findAnswer(rules.key, id, rules.more))
