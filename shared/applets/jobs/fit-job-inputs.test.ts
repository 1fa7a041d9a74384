/*
 * Checks how filled variables are split between named inputs and the text for the agent. Each row
 * of the table runs `fitJobInputs` once with an agent as holder; an object in the last column is
 * the data sent, a string is the end of the refusal's message.
 */
import { expect, test } from 'vitest'
import type { JobInput } from '../contract'
import { fitJobInputs } from './fit-job-inputs'

type Case = [
  what: string,
  takes: string,
  fills: Record<string, unknown> | undefined,
  typed: string | undefined,
  sent: object | string,
]

/**
 * `''` gives no inputs at all, because the one empty piece that `split` returns is filtered out.
 */
const inputsOf = (names: string): JobInput[] =>
  names
    .split(' ')
    .filter(Boolean)
    .map((name) => ({ name, label: name, kind: 'text', required: false }))

// Where ' Tea! ' was typed, the trimmed text already contains "Tea", so `order` adds no line,
// while `to` is added as JSON.
test.for<Case>([
  ['nothing is filled', 'a', undefined, undefined, {}],
  [
    'all is taken',
    'a',
    { a: 1, b: ' ', c: null, d: [] },
    'Go',
    { variables: { a: 1, b: ' ', c: null, d: [] }, userInput: 'Go' },
  ],
  ['an agent takes the only value as its text', '', { order: ' Tea ', left: '' }, undefined, { userInput: 'Tea' }],
  ['and several as lines', '', { dueDate: 3, items: ['a', 'b'] }, ' ', { userInput: 'Due date: 3\n\nItems: a, b' }],
  ['but none that was typed already', '', { order: 'Tea', to: { x: 1 } }, ' Tea! ', { userInput: 'Tea!\nTo: {"x":1}' }],
  [
    'what has an input keeps it',
    'a',
    { a: 'x', constructor: 'y' },
    'Go',
    { variables: { a: 'x' }, userInput: 'Go\nConstructor: y' },
  ],
  [
    'nothing fits',
    'first_name b',
    { to_whom: 'x', when: 'y' },
    'Go',
    'to whom, when, but its job takes first name, b.',
  ],
])('%s', ([, takes, variables, typed, sent]) => {
  const result = fitJobInputs(variables, typed, { inputs: inputsOf(takes), holder: { type: 'agent' } })
  expect(result).toEqual(
    typeof sent === 'string'
      ? {
          ok: false,
          error: {
            code: 'job_inputs_mismatch',
            message: `Nothing was sent: this Applet fills ${sent}`,
            retryable: false,
          },
        }
      : { ok: true, data: sent },
  )
})

test('a job without inputs that no agent holds takes nothing', () => {
  // Without an agent there is nobody to read words, so the same empty inputs that let an agent
  // take text lead to a refusal here.
  const result = fitJobInputs({ a: 'x' }, undefined, { inputs: [], holder: null })
  expect(result).toMatchObject({
    error: { message: 'Nothing was sent: this Applet fills a, but its job takes no named inputs.' },
  })
})
