/*
 * Checks which need `answerNeeds` reports first for an answer, and which detail it passes on when
 * nothing is missing. Each row overrides parts of one plain request that needs nothing, so the
 * override alone accounts for the result. The rows cover both sides of several gates: the same
 * requirement once unmet, and once satisfied or waived.
 */
import type { CardChoice } from '@quendal/design-system/deck-rules/records'
import { expect, test } from 'vitest'
import { type AskedAnswer, answerNeeds } from './answer-needs'

const YES: CardChoice = { id: 'yes', label: 'Yes' }
const OPTIONS = [{ id: 'soon', label: 'Soon' }]
const STEPS = [{ title: 'Sure?' }]
/**
 * A request that passes every gate. With an empty `how`, the answer counts as a tap.
 */
const ASKED: AskedAnswer = {
  answer: YES,
  detail: null,
  how: {},
  mustTurn: false,
  attempt: undefined,
  problemWith: () => null,
}

// Each row holds its name, the fields laid over the plain request, and the expected part of the
// result. The overlay is shallow, so a row that changes the answer spreads `YES` to keep its id
// and label.
test.for<[string, Partial<AskedAnswer>, object]>([
  ['a tap', {}, { needs: 'nothing', detail: { via: 'tap' } }],
  ['a swipe', { how: { via: 'swipe', angle: 10 } }, { needs: 'nothing', detail: { via: 'swipe', angle: 10 } }],
  ['an unseen back', { mustTurn: true }, { needs: 'turn' }],
  ['another attempt', { attempt: 'no' }, { needs: 'its-first-attempt' }],
  ['a passed attempt', { attempt: 'no', answer: { ...YES, requeue: true } }, { needs: 'nothing' }],
  [
    'a swipe on what is only pressed',
    { answer: { ...YES, pressOnly: 'Press it' } },
    { needs: 'a-button', text: 'Press it' },
  ],
  ['a press on it', { answer: { ...YES, pressOnly: true }, how: { direct: true } }, { needs: 'nothing' }],
  ['no words', { answer: { ...YES, words: 'required', wordsStart: 'Dear' } }, { needs: 'words', start: 'Dear' }],
  ['words given', { answer: { ...YES, words: 'required' }, how: { hasWords: true } }, { needs: 'nothing' }],
  [
    'words that the last question asks for',
    { answer: { ...YES, words: 'required', confirm: [{ ...STEPS[0], words: true }] } },
    { needs: 'a-confirmation' },
  ],
  ['no option', { answer: { ...YES, options: OPTIONS } }, { needs: 'an-option' }],
  [
    'the usual option',
    { answer: { ...YES, options: OPTIONS, optionChosen: 'soon' } },
    { needs: 'nothing', detail: { option: 'soon', via: 'tap' } },
  ],
  ['what the host wants', { problemWith: () => 'Tick one' }, { needs: 'something-else', text: 'Tick one' }],
  ['an unconfirmed answer', { answer: { ...YES, confirm: STEPS } }, { needs: 'a-confirmation', steps: STEPS }],
  ['a confirmed one', { answer: { ...YES, confirm: STEPS }, how: { confirmed: true } }, { needs: 'nothing' }],
])('%s', ([, asked, need]) => {
  // Compares only the fields that a row names, so a row may leave out the detail or the steps that
  // come along.
  expect(answerNeeds({ ...ASKED, ...asked })).toMatchObject(need)
})
