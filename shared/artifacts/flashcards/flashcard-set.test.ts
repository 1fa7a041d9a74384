/*
 * Checks how loosely written sets become cards, from the text of a single side up to the model of
 * the block and the printed form. Most cases are tables of input and expected result. Many
 * comparisons use `toMatchObject`, which passes over fields that aren't named, so a field that
 * must be absent needs a check of its own.
 */
import { expect, test } from 'vitest'
import { faceSize } from './face-size'
import { faceText, isGenericTitle, NO_ANSWER, readCards, writeSet } from './flashcard-set'
import { flashcardsModel } from './flashcards-model'
import { printedSet } from './printed-set'

// Blank text is kept in a string, but null and empty entries vanish from lists and records. The
// inner list first becomes "- two" and then gets the outer dash, hence "- - two".
test.for([
  ['as it is ', 'as it is '],
  [4, '4'],
  [false, 'false'],
  [null, undefined],
  [['one', null, '', ['two']], '- one\n- - two'],
  [{ term: 'Bow', none: null, parts: 2 }, '**term:** Bow\n\n**parts:** 2'],
  [undefined, undefined],
] as const)('the side %j says %j', ([value, text]) => {
  expect(faceText(value)).toBe(text)
})

test('a card with details and deeper cards', () => {
  // The back is a number and is dropped, because deeper cards take strings alone. The nested list
  // stays among the details, since the reading goes one level down.
  const deeper = { front: ' Spar ', back: 3, topic: 'Wood', card_extra_subcards: [{ front: 'Mast' }] }
  // Both places have a `topic`, so the card's own gets the prefix. The card's `subcards` get it
  // too, and are still found because the empty list in the details is passed over. Of the four
  // entries, just the one with a front remains.
  const [card] = readCards({
    cards: [
      {
        front: { term: 'Bow' },
        additionalDetails: { topic: 'Ships', subcards: [] },
        topic: 'Parts',
        subcards: JSON.stringify([deeper, { front: ' ' }, null, 'text']),
        ['__proto__']: 'a name like any other',
      },
    ],
  })
  expect(card).toMatchObject({
    front: '**term:** Bow',
    additionalDetails: { topic: 'Ships', card_extra_topic: 'Parts' },
    subcards: [{ front: 'Spar', additionalDetails: { topic: 'Wood', card_extra_subcards: [{ front: 'Mast' }] } }],
  })
  // The card has a `front` of its own, so no leftover field may be taken for its back.
  expect(card).not.toHaveProperty('back')
})

// Known names are matched first and leftover fields fill the gaps in order: `english` becomes the
// front and `deutsch` the back, while `plural` is added below it. With a proper `front`, as in the
// row with the hint, a leftover never becomes the back.
test.for([
  [{ id: 'c1', term: 'correr', definition: 'to run', example: 'Corro.' }, 'correr', 'to run\n\n**Example:** Corro.'],
  [{ question: 'Bow?', answer: ['Front'] }, 'Bow?', '- Front'],
  [{ english: 'bow', deutsch: 'Bug', plural: 'Buge' }, 'bow', 'Bug\n\n**Plural:** Buge'],
  [{ kanji: '水', reading: 'みず', meaning: 'water' }, '水', 'water\n\n**Reading:** みず'],
  [{ word: 'Bug', english: 'bow' }, 'Bug', 'bow'],
  [{ front: 'Bow', hint: 'Not the stern' }, 'Bow', undefined],
  [{ front: 'Bow', back: 'Front', topic: 'Ships', frontImageUrl: 'https://a.test/b.png' }, 'Bow', 'Front'],
] as const)('the card %j has both sides', ([card, front, back]) => {
  expect(readCards({ flashcards: [card] })[0]).toMatchObject({ front, ...(back !== undefined && { back }) })
})

test('a set is called by its own name, and keeps what else it says', () => {
  // `level` is no known field of a set, so it is appended to the description instead of being
  // lost.
  const set = {
    set_title: 'Ships',
    level: 'A2',
    description: 'For the quay',
    flashcards: [{ term: 'Bow', a: 'Front' }],
  }
  const model = flashcardsModel('', set, false)
  expect(model).toMatchObject({ title: 'Ships', isNamed: true, description: 'For the quay · Level: A2' })
  expect(printedSet(set)).toMatchObject({ title: 'Ships', cards: [{ front: 'Bow', back: 'Front' }] })
  expect(flashcardsModel('', { title: 'Deck', cards: [] }, false)).toMatchObject({
    title: 'Flashcards',
    isNamed: false,
  })
})

// Entries that aren't records are dropped one by one, and a set without a list counts as empty.
test.for([undefined, [], { cards: 'none' }, { cards: [null, 'text', ['front']] }])('%j has no cards', (set) => {
  expect(readCards(set as never)).toEqual([])
})

// Case and punctuation are ignored and a number at the end is dropped, so "Flashcards 3" is
// compared as "flashcards". Letters of any script are kept, or the Arabic title would shrink to
// nothing and count as generic.
test.for([
  [undefined, true],
  ['Flashcards 3', true],
  [' Untitled Deck! ', true],
  ['…', true],
  ['Deck of the Week', false],
  ['بطاقات', false],
] as const)('the title %j says nothing: %s', ([title, isGeneric]) => {
  expect(isGenericTitle(title)).toBe(isGeneric)
})

/**
 * The three states of a back: written, missing, and written but empty.
 */
const CARDS = [{ front: 'Bow', back: 'Front' }, { front: 'Stern' }, { front: 'Hull', back: '' }]

test('an answer that breaks off: the card says so, and is in no deck', () => {
  const set = { title: 'Study cards', cards: CARDS }
  const settled = flashcardsModel(' ', set, false)
  // Only the missing back is replaced; the empty one stays empty.
  expect(settled.cards.map(({ back }) => back)).toEqual(['Front', NO_ANSWER, ''])
  expect(settled).toMatchObject({
    isComplete: true,
    title: 'Flashcards',
    answered: [{ front: 'Bow' }, { front: 'Hull' }],
  })
  // The blank content is passed over and the text is built from the cards. It needs both sides
  // filled, so Hull drops out here although it counts as answered. The generic title is kept.
  expect(settled.payload).toBe(
    '{"__kind":"flashcard_set","title":"Study cards","cards":[{"front":"Bow","back":"Front"}]}',
  )
  // While the set arrives, Stern keeps its missing back, which may still come.
  const arriving = flashcardsModel(' the text ', set, true)
  expect(arriving).toMatchObject({ isComplete: false, payload: 'the text', cards: CARDS })
  expect(flashcardsModel('', undefined, false).payload).toBe('')
  expect(writeSet([], '')).toBe('{"__kind":"flashcard_set","cards":[]}')
})

// The limits are exclusive: 19 characters still fit the first step, 20 already take the second.
test.for([
  [19, false, 'text-3xl md:text-4xl'],
  [20, false, 'text-2xl md:text-3xl'],
  [320, false, 'text-xs md:text-sm'],
  [19, true, 'text-xl'],
  [500, true, 'text-xs'],
] as const)('%i characters, on several lines: %s', ([length, isMultiLine, size]) => {
  expect(faceSize('x'.repeat(length), isMultiLine)).toBe(size)
})

test('on paper the sides of a card are words, also where they were written as a list', () => {
  const cards = [
    { front: '**Hull speed**', back: '$v = 1.34 \\sqrt{l}$', frontImageUrl: 'https://a.test/b.png' },
    { front: 'Cold pressing', back: ['Below *27 °C*', 'Once'] },
    { term: 'Bow', definition: 'The front' },
    'no card',
  ]
  // Markdown marks go, but formulas and image fields stay. Cards under other names keep those and
  // gain `front` and `back`.
  const printed = [
    { front: 'Hull speed', back: '$v = 1.34 \\sqrt{l}$', frontImageUrl: 'https://a.test/b.png' },
    { front: 'Cold pressing', back: '• Below 27 °C\n• Once' },
    { term: 'Bow', definition: 'The front', front: 'Bow', back: 'The front' },
    'no card',
  ]
  expect([printedSet({ title: 'Mill', cards }), printedSet(cards), printedSet(null)]).toEqual([
    { title: 'Mill', cards: printed },
    printed,
    null,
  ])
})
