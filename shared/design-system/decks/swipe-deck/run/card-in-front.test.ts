/*
 * Checks what `cardInFront` derives from a deck: which side shows, whether the back must be turned
 * to first, whether an attempt is revealed and whether the card can be dragged. Each row builds a
 * small deck around a single card and names only the fields it is about.
 */
import { normalDeckState } from '@quendal/design-system/deck-rules/operations'
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { expect, test } from 'vitest'
import { cardInFront, type Deck } from './card-in-front'
import { AT_START } from './run-state'

/**
 * The second argument replaces whole fields, not parts of them, so a row that changes the state
 * spreads `AT_START` itself. The item is cast because rows give only the properties that matter to
 * them.
 */
const deckOf = (item: Partial<DeckItem>, deck: Partial<Deck> = {}): Deck => ({
  props: {},
  view: { browseAt: null, state: normalDeckState(null) },
  walk: {
    steps: [
      { kind: 'card', id: 'card:a', item: { id: 'a', ...item } as DeckItem },
      { kind: 'end', id: 'end' },
    ],
    isDone: () => false,
  },
  state: AT_START,
  seenBacks: new Set(),
  ...deck,
})
/**
 * Records 'yes' for card 'a', the id that `deckOf` gives its card, so a quiz row with this view
 * expects `revealed` to be 'yes'.
 */
const answered = { browseAt: null, state: normalDeckState({ answers: { a: 'yes' } }) }
const quiz = { revealAttempt: { explanation: () => null } }
const back = { text: 'Answer' }

// Several rows come in pairs that differ in one condition: a required back unseen and then seen,
// an attempt revealed and then asked again through `again`.
test.for<[string, Deck, object]>([
  ['a card without a back has no sides', deckOf({}), { side: undefined, mustTurn: false, canDrag: true }],
  ['a back that must be seen', deckOf({ back }, { props: { reveal: 'required' } }), { side: 'front', mustTurn: true }],
  [
    'a back that was seen',
    deckOf({ back }, { props: { reveal: 'required' }, seenBacks: new Set(['a']) }),
    { mustTurn: false },
  ],
  [
    'a turned card',
    deckOf({ back }, { state: { ...AT_START, turned: { id: 'a', back: true } } }),
    { side: 'back', mustTurn: false },
  ],
  [
    'an attempt shows what came of it',
    deckOf({ correct: 'yes' }, { props: quiz, view: answered }),
    { revealed: 'yes', canDrag: false },
  ],
  [
    'asked again, it does not',
    deckOf({ correct: 'yes' }, { props: quiz, view: answered, state: { ...AT_START, again: new Set(['a']) } }),
    { revealed: undefined, canDrag: true },
  ],
  ['a card to read is not answered', deckOf({ readOnly: true, degree: {} }), { grades: undefined, canDrag: false }],
  ['a scale is guessed before the back is seen', deckOf({ back, predict: {} }), { predict: {}, asksPredict: true }],
])('%s', ([, deck, front]) => {
  expect(cardInFront(deck)).toMatchObject(front)
})
