import { expect, test } from 'vitest'
import { nextStepOf } from './next-step'

const run = { requestId: 'run', conversationId: 'c', mandateKey: 'm' }
const conversation = { ...run, requestId: 'first' }
const FRESH = { arrived: null, isNews: false, isFormAgain: false, conversation: null }

test.for([
  ['the first message', {}, { step: 'begin' }],
  ['a later one', { conversation }, { step: 'continue', conversation }],
  ['one that has failed', { arrived: run, conversation }, { step: 'retry', run }],
  ['one whose answer nobody was told of', { arrived: run, isNews: true, conversation }, { step: 'join', run }],
  ['a form that has failed', { arrived: run, isFormAgain: true, conversation }, { step: 'begin' }],
] as const)('how %s goes on', ([, facts, step]) => {
  expect(nextStepOf({ ...FRESH, ...facts })).toEqual(step)
})
