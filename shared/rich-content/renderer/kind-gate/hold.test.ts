/*
 * Checks holdStep as a pure function: a state, a new decision and a moment go in, and the next
 * state comes out, with the time given as a plain number. The table takes one step from a held
 * decision, while the last test chains many to reach the limits.
 */
import { expect, test } from 'vitest'
import { type Holdable, type HoldState, holdStep, NOTHING_HELD } from './hold'

const moment = { settled: false, messageEnded: false, now: 0 }
const decision = (stage: Holdable['stage'], content: string, notKind = false): Holdable => ({ stage, content, notKind })
const holding = (held: Holdable): HoldState<Holdable> => holdStep<Holdable>(NOTHING_HELD, held, moment)

const loader = decision(1, '{"__kind"')
const view = decision(2, '{"__kind"')
/**
 * Continues the text of loader and view by one character, so it doesn't count as another text.
 */
const plain = decision(0, '{"__kind":')

test.for([
  ['a loader gives way to a view', loader, decision(2, '{"__kind":'), moment, { isTaken: true, generation: 0 }],
  ['a loader stays when the text looks plain', loader, plain, moment, { isTaken: false, generation: 0 }],
  [
    'a loader goes when it is no kind',
    loader,
    decision(0, '{"__kind":', true),
    moment,
    { isTaken: true, generation: 0 },
  ],
  ['a view stays also then', view, decision(0, '{"__kind":', true), moment, { isTaken: false, generation: 0 }],
  ['another text begins anew', view, decision(0, 'Words'), moment, { isTaken: true, generation: 1 }],
  ['a blank text is waited out', view, decision(0, ' '), moment, { isTaken: false, generation: 0 }],
  ['a settled block is shown as it is', view, plain, { ...moment, settled: true }, { isTaken: true, generation: 0 }],
] as const)('%s', ([, held, next, when, { isTaken, generation }]) => {
  const after = holdStep(holding(held), next, when)
  expect({ held: after.held, generation: after.generation }).toEqual({ held: isTaken ? next : held, generation })
  // React may draw any number of times.
  expect(holdStep(after, next, when)).toBe(after)
})

test('a text that goes on looking plain is shown after 120 changes and 8 seconds', () => {
  let state = holding(view)
  let content = view.content
  const grow = (now: number) => {
    content += ' '
    state = holdStep(state, decision(0, content), { ...moment, now })
    return state.held?.stage
  }
  // The disagreement begins at 0, so these 130 changes pass the limit of 120 but span only 129 ms.
  // The time limit is what holds the view until 8000.
  for (let change = 0; change < 130; change++) expect(grow(change)).toBe(2)
  expect(grow(7999)).toBe(2)
  expect(grow(8000)).toBe(0)
})
