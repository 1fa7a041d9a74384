/*
 * Pins down the deck rules as plain functions, from placing choices on edges to conditions,
 * scales, undo, steps and summaries. Tables hold the edge cases, one row each. Cards are mostly
 * built by running proposals through `toDeckItem` and then `readShowIfs`, and a state comes from
 * `normalDeckState`, so the later tests also rest on those functions.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { expect, test } from 'vitest'
import { applyFinality, spreadChoices, toDeckItem } from './choices'
import { checkShowIf, readShowIfs, showIfHolds } from './conditions'
import { bandKey, degreeMatches, degreeValueLabel, degreeValues, degreeZoneAt } from './degrees'
import { partsOfItem } from './marks'
import { applyDeckOps, normalDeckState, stepOfOps } from './operations'
import type { AnswerDetail, Choice, DeckOp, Degree, DegreeCondition, Proposal, ShowIf } from './records'
import { deckSteps } from './steps'
import { cardTranscript, deckSummary, deckTranscript } from './summary'
import { DECK_TEXTS } from './texts'

/**
 * The label is the id in capitals, so an expected "YES" shows that a label was used and "yes" that
 * an id was.
 */
const choice = (id: string, more: Partial<Choice> = {}): Choice => ({ id, label: id.toUpperCase(), ...more })
const YES_NO = [choice('yes', { edge: 'right' }), choice('no', { edge: 'left' })]

/**
 * Cards are named c1, c2 and so on with the texts "Text 1", "Text 2", unless the proposal says
 * otherwise. The whole list is read at once because a condition may name another card by its
 * number or text.
 */
const itemsOf = (proposals: readonly Partial<Proposal>[], fallback: readonly Choice[] = YES_NO) =>
  readShowIfs(
    proposals.map((proposal, at) =>
      toDeckItem({ id: `c${at + 1}`, title: '', value: `Text ${at + 1}`, ...proposal }, fallback),
    ),
  )

const RULES = { key: spreadChoices(YES_NO).edges, more: [] }

test.for<[string, readonly Choice[], object]>([
  [
    'five without edges',
    ['a', 'b', 'c', 'd', 'e'].map((id) => choice(id)),
    { right: 'a', left: 'b', up: 'c', down: 'd', more: 'e' },
  ],
  ['one edge for two', [choice('a', { edge: 'up' }), choice('b', { edge: 'up' })], { up: 'a', right: 'b' }],
  ['two edges for one', [choice('a', { edge: ['right', 'left'] })], { right: 'a', left: 'a' }],
  ['later goes up', [choice('a', { later: true }), choice('b')], { up: 'a', right: 'b' }],
  ['hidden has no edge', [choice('a', { edge: 'up', hidden: true })], { more: 'a' }],
  ['an unknown edge is none', [choice('a', { edge: 'constructor' })], { right: 'a' }],
])('edges: %s', ([, choices, placed]) => {
  const { edges, more } = spreadChoices(choices)
  // Empty edges are dropped, so a row lists only the filled ones. Of the further answers only the
  // first is compared.
  const found = Object.entries(edges).flatMap(([edge, answer]) => (answer ? [[edge, answer.id]] : []))
  expect({ ...Object.fromEntries(found), ...(more[0] && { more: more[0].id }) }).toEqual(placed)
})

test('what cannot be taken back is final, and pressed where it is irreversible', () => {
  const choices = [
    choice('a'),
    choice('b', { later: true }),
    choice('c', { swipe: true }),
    choice('d', { hidden: true }),
  ]
  // `toBe` asks for the very same array, not an equal copy.
  expect(applyFinality(choices, {})).toBe(choices)
  const facts = applyFinality(choices, { final: true, irreversible: true }).map(({ final, pressOnly }) => [
    final,
    pressOnly,
  ])
  // In order: a plain choice becomes final and pressed, one for later is left alone, and those
  // with `swipe` or `hidden` become final without having to be pressed.
  expect(facts).toEqual([
    [true, true],
    [undefined, undefined],
    [true, undefined],
    [true, undefined],
  ])
})

test('a bad word of a choice is told once, and left out', () => {
  const heard = heardConsole()
  const bad = choice('a', { meaning: 'toString', stamp: 'seventeen letters', words: 'required', wordsKind: 'loud' })
  // Two rounds but three warnings: one each for the meaning, the 17-letter stamp and the words
  // kind. The second round repeats the same texts and stays silent.
  for (let times = 0; times < 2; times++) expect(spreadChoices([bad]).edges.right?.meaning).toBeUndefined()
  expect(heard.warn).toHaveLength(3)
})

const detail = (given: AnswerDetail) => given

// `0.1 + 0.2` is slightly over 0.3, so the `near` row needs the rounding margin. The last row
// fails because a bound compares the degree, and a detail with only a band has none.
test.for<[DegreeCondition, AnswerDetail, boolean]>([
  [{}, { degree: 3 }, false],
  [{ band: 2 }, { band: 2 }, true],
  [{ band: [1, 3] }, { band: 2 }, false],
  [{ gte: 3, lt: 5 }, { degree: 5 }, false],
  [{ near: 0.3 }, { degree: 0.1 + 0.2 }, true],
  [{ gte: 3 }, { band: 1 }, false],
])('degree condition %j on %j: %s', ([condition, given, holds]) => {
  expect(degreeMatches(condition, detail(given))).toBe(holds)
})

// The step sets the decimals: 0.25 gives two, and 0.123456 is cut to four. A band from 1 to 2 is
// one step wide, so its label says enough; one from 1 to 4 needs the number as well.
test.for<[Degree, AnswerDetail, string | null]>([
  [{ min: 0, max: 1, step: 0.25 }, { degree: 0.5 }, '0.50 of 1'],
  [{ min: 0, max: 1, step: 0.123456 }, { degree: 0.5 }, '0.5000 of 1'],
  [{ bands: [{ from: 1, to: 2, label: 'Low' }] }, { degree: 1 }, 'Low'],
  [{ bands: [{ from: 1, to: 4, label: 'Low' }] }, { degree: 2 }, '2 · Low'],
  [{ bands: [{ from: 1, to: 4, label: 'Low' }] }, { band: 1 }, 'Low'],
  [{}, {}, null],
])('%j reads %j as %s', ([degree, given, text]) => {
  expect(degreeValueLabel(degree, given, DECK_TEXTS.outOf)).toBe(text)
})

test('a scale of any step has at most a hundred values, both ends among them', () => {
  // 0.3 / 0.1 comes out just under 3, so without the rounding margin the last value would be lost.
  expect(degreeValues({ min: 0, max: 0.3, step: 0.1 })).toEqual([0, 0.1, 0.2, 0.3])
  // The last three are no usable steps and count as 1. That makes 999 steps, drawn 11 apart: 91
  // values up to 991, and then the end, 1000, is added.
  for (const step of [0.0001, 0, Number.NaN, -1]) {
    const values = degreeValues({ min: 1, max: 1000, step })
    expect([values.length <= 100, values[0], values.at(-1)]).toEqual([true, 1, 1000])
  }
  expect([1, 9, 10].map((band) => bandKey({}, band))).toEqual(['1', '9', undefined])
})

// Straight up is 90 degrees, half of the upper arc, which gives 5 - 0.5 * 4 = 3. The drag to the
// left gives about 1.01 and snaps to 1, being within 0.2 of the end. The one to the lower right
// falls into the corner of the high end, and 50 pixels are short of the 72 needed.
test.for([
  [[100, 0], { kind: 'value', value: 5 }],
  [[0, -100], { kind: 'value', value: 3 }],
  [[-100, -1], { kind: 'value', value: 1 }],
  [[0, 100], { kind: 'edge', dir: 'down' }],
  [[90, 40], { kind: 'value', value: 5 }],
  [[50, 0], undefined],
] as const)('a drag by %o turns a scale of five to %o', ([[dx, dy], target]) => {
  expect(degreeZoneAt({ min: 1, max: 5 }, dx, dy)).toEqual(target)
})

// The third card carries the condition, and the first is answered "yes". An empty `is` differs
// from a missing one: it allows no answer, so it never holds. A condition without an item reads as
// none, and the card is asked.
test.for<[string, unknown, ShowIf | undefined, boolean]>([
  ['a list', [{ item: 1, is: 'Yes' }], { all: [{ item: 'c1', is: ['yes'] }] }, true],
  ['isNot', { item: 'c1', is_not: ['no'] }, { item: 'c1', isNot: ['no'] }, true],
  ['an empty is', { item: 'c1', is: [] }, { item: 'c1', is: [] }, false],
  ['unanswered', { item: 'Text 2', answered: false }, { item: 'c2', answered: false }, true],
  ['not', { not: { item: 'c1', answered: true } }, { not: { item: 'c1', answered: true } }, false],
  ['nothing', { item: null }, undefined, true],
])('condition: %s', ([, raw, read, holds]) => {
  const [, , item] = itemsOf([{}, {}, { showIf: raw }])
  expect(item?.showIf).toEqual(read)
  const state = normalDeckState({ answers: { c1: 'yes' } })
  expect(!item?.showIf || showIfHolds(item.showIf, state, new Set(['c1', 'c2']))).toBe(holds)
})

test('an author hears of conditions that can never be met', () => {
  const items = itemsOf([
    { showIf: { item: 'c2', is: 'yes' } },
    { showIf: { item: 'gone' } },
    { showIf: { item: 'c1', is: 'maybe' } },
  ])
  // A reference or answer that cannot be resolved keeps the author's own text, which is how "gone"
  // and "maybe" get into these messages.
  expect(checkShowIf(items)).toEqual([
    '"Text 1" depends on "Text 2", which comes after it, so it can never be asked.',
    '"Text 2" depends on a card that is not in the deck (gone).',
    '"Text 3" waits for an answer "maybe" that "Text 1" does not have.',
  ])
})

test('undoing steps of all kinds gives the state before them', () => {
  const items = itemsOf([{ parts: [{ phrase: 'text' }] }])
  const before = normalDeckState({ answers: { c1: 'no' }, details: { c1: { words: 'why' } }, picks: { g: 'c1' } })
  // The first card is answered twice and ends without an answer, so the inverse must go back past
  // both to "no" and its words.
  const ops: DeckOp[] = [
    { kind: 'answer', itemId: 'c1', answer: 'yes' },
    { kind: 'pick', group: 'g', itemId: null },
    { kind: 'category', name: 'Food', answer: 'yes' },
    { kind: 'answer', itemId: 'c1', answer: null },
  ]
  const step = stepOfOps(before, ops, (id) => items.find((item) => item.id === id))
  expect(applyDeckOps(applyDeckOps(before, step.ops), step.inverse)).toEqual(before)
  // The card's own part is given as a phrase, but the inverse holds it as a place: "Text" is word
  // 0 of "Text 1".
  const marks = stepOfOps(before, [{ kind: 'parts', itemId: 'c1', parts: [] }], () => items[0])
  expect(marks.inverse).toMatchObject([{ parts: [{ start: 0, end: 0 }] }])
})

// Places count words from 0 and include both ends. Case and brackets do not matter but word order
// does; an end past the text stops at the last word, and a start past it gives no mark.
test.for([
  [{ phrase: 'COLD soup' }, [1, 2]],
  [{ phrase: 'soup cold' }, undefined],
  [{ start: 2, end: 99 }, [2, 3]],
  [{ start: 9 }, undefined],
  [{ start: 1, end: 0 }, [1, 1]],
] as const)('the part %o of "The (cold soup), again!" is %o', ([part, place]) => {
  const [mark] = partsOfItem({ text: 'The (cold soup), again!', parts: [part] })
  expect(mark && [mark.start, mark.end]).toEqual(place)
})

test('a group asks for one pick once all its members are answered, and more than one contends', () => {
  const items = itemsOf([{ group: 'g' }, { group: 'g' }, { group: 'g' }, {}])
  const walk = (answers: Record<string, string>) =>
    deckSteps(items, normalDeckState({ answers }), { ...RULES, pickOne: true }).map(({ id }) => id)
  // The pick follows directly on the group's last member, before the card outside the group.
  expect(walk({ c1: 'yes', c2: 'yes', c3: 'no' })).toEqual([
    'card:c1',
    'card:c2',
    'card:c3',
    'pick:g',
    'card:c4',
    'end',
  ])
  // The third member is still unanswered here; in the next line all are answered, but only one
  // with "yes".
  expect(walk({ c1: 'yes', c2: 'yes' })).not.toContain('pick:g')
  expect(walk({ c1: 'yes', c2: 'no', c3: 'no' })).not.toContain('pick:g')
})

test('the summary grades, and the transcript tells it', () => {
  const items = itemsOf([{ correct: 'yes' }, { correct: 'yes', title: 'Two' }, { showIf: { item: 'c1', is: 'no' } }])
  const state = normalDeckState({ answers: { c1: 'yes', c2: 'no', c3: 'yes' } })
  const summary = deckSummary(items, state, RULES)
  // The third card is hidden because the first was not answered "no", so its stored answer counts
  // neither as answered nor in the total.
  expect(summary).toMatchObject({ answered: 2, total: 2, complete: true, score: { right: 1, graded: 2 } })
  expect(deckTranscript(summary, RULES)).toBe('NO:\n- Text 2\n\nYES:\n- Text 1')
  const [, second] = items
  expect(second && cardTranscript(second, state, RULES, DECK_TEXTS)).toBe('Two: Text 2\nAnswer: NO')
})
