/*
 * Checks which meaning directionMeans picks when a card's answers, its scale, an unseen back and
 * looking through compete for one direction. Each case changes a few fields of a plain card, and
 * nothing is drawn.
 */
import type { CardChoice, Degree } from '@quendal/design-system/deck-rules/records'
import { expect, test } from 'vitest'
import { type DirectedCard, directionMeans } from './direction-means'

const YES: CardChoice = { id: 'yes', label: 'Yes' }
/**
 * The answer that passes the card: it goes through before the back is seen on a study card, and
 * wins over the scale's value on its edge.
 */
const LATER: CardChoice = { id: 'later', label: 'Later', requeue: true }
const CARD: DirectedCard = {
  item: { answers: { up: null, left: LATER, right: YES, down: null }, more: [] },
  study: false,
  looksThrough: false,
  mustTurn: false,
  grades: undefined,
}
/**
 * Left and right also carry answers, so these values collide with them. Right gives YES and not 5
 * outside study, while down has no answer and gives 3.
 */
const GRADES: Degree = { edges: { left: 1, right: 5, down: 3 } }

test.for<[string, Parameters<typeof directionMeans>[0], Partial<DirectedCard>, object]>([
  ['an edge with an answer', 'right', {}, { means: 'an-answer', answer: YES }],
  ['an edge without one', 'down', {}, { means: 'nothing' }],
  ['looking through, to the left', 'left', { looksThrough: true }, { means: 'a-step', by: 1 }],
  ['looking through, upwards', 'up', { looksThrough: true }, { means: 'nothing' }],
  ['an unseen back', 'right', { mustTurn: true }, { means: 'a-turn', turns: false }],
  ['an unseen back of a study card', 'right', { mustTurn: true, study: true }, { means: 'a-turn', turns: true }],
  ['passing a study card unseen', 'left', { mustTurn: true, study: true }, { means: 'an-answer', answer: LATER }],
  ['an answer beside a scale', 'right', { grades: GRADES }, { means: 'an-answer', answer: YES }],
  ['a free edge of a scale', 'down', { grades: GRADES }, { means: 'a-value', value: 3 }],
  ['passing a graded study card', 'left', { grades: GRADES, study: true }, { means: 'an-answer', answer: LATER }],
])('%s', ([, direction, card, meaning]) => {
  expect(directionMeans(direction, { via: 'key' }, { ...CARD, ...card })).toMatchObject(meaning)
})

test('a swipe up lists further answers, and a key does not', () => {
  // Up has no answer of its own on this card, so the lookup gets as far as the further answers.
  const card = { ...CARD, item: { ...CARD.item, more: [{ id: 'maybe', label: 'Maybe' }] } }
  expect(directionMeans('up', { via: 'swipe' }, card)).toEqual({ means: 'more-answers' })
  expect(directionMeans('up', { via: 'key' }, card)).toEqual({ means: 'nothing' })
})
