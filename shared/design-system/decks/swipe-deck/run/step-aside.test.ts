/*
 * Checks where stepAside leads from a given standing: to a stop, to a card's back or grades, past
 * the last card, or nowhere. Each case starts from the last of two answered cards and overrides
 * some fields.
 */
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import type { SequenceStep } from '@quendal/design-system/deck-rules/steps'
import { expect, test } from 'vitest'
import { type Standing, stepAside } from './step-aside'

const stop = (id: string): SequenceStep => ({ kind: 'card', id, item: { id } as DeckItem })
const [A, B, END] = [stop('a'), stop('b'), { kind: 'end', id: 'end' } as const]

/** On the last of two cards, of which both are answered. */
const AT_LAST: Standing = {
  walk: { steps: [A, B, END], isDone: ({ kind }) => kind !== 'end' },
  index: 1,
  props: { browse: {} },
  state: { looksThrough: false, endOfSet: false },
  mustTurn: false,
  grades: undefined,
  isAnswered: true,
}
/**
 * Here even the end counts as open, yet a step on from the last card leads nowhere while cards are
 * open.
 */
const OPEN = { ...AT_LAST.walk, isDone: () => false }
const LOOKING = { looksThrough: true, endOfSet: false }
/**
 * The scale is an empty object, since these cases need only its presence. The back comes before
 * the grades when both are due.
 */
const STUDY = { props: { browse: {}, study: true }, grades: {}, isAnswered: false }

test.for<[string, 1 | -1, Partial<Standing>, object]>([
  ['back', -1, {}, { leads: 'to-a-stop', stop: A }],
  ['back from the first', -1, { index: 0 }, { leads: 'nowhere' }],
  ['on, when all is answered', 1, {}, { leads: 'to-a-stop', stop: END }],
  ['on, while cards are open', 1, { walk: OPEN }, { leads: 'nowhere' }],
  ['on, only looking', 1, { state: LOOKING }, { leads: 'past-the-last' }],
  ['on from past the last', 1, { state: { looksThrough: true, endOfSet: true } }, { leads: 'nowhere' }],
  ['back from past the last', -1, { state: { looksThrough: true, endOfSet: true } }, { leads: 'back-to-the-last' }],
  ['on from an ungraded study card', 1, STUDY, { leads: 'to-its-grades' }],
  ['on from an unseen one', 1, { ...STUDY, mustTurn: true }, { leads: 'to-its-back' }],
  ['back from it', -1, STUDY, { leads: 'to-a-stop', stop: A }],
  [
    'on from it, where grades are free',
    1,
    { ...STUDY, index: 0, props: { browse: { free: true }, study: true } },
    { leads: 'to-a-stop', stop: B },
  ],
])('a step %s', ([, by, standing, leads]) => {
  // The merge is shallow: a case that overrides props or state must give the whole object, which
  // is why STUDY repeats browse.
  expect(stepAside(by, { ...AT_LAST, ...standing })).toEqual(leads)
})
