import type { DeckOp, DeckStep } from '@quendal/design-system/deck-rules/records'
import { expect, test } from 'vitest'
import { notGivenReason, Refusals, refusedBy } from './refusals'

const giving = (itemId: string): DeckOp => ({ kind: 'answer', itemId, answer: 'yes' })
const taking = (itemId: string): DeckOp => ({ kind: 'answer', itemId, answer: null })
const STEP: DeckStep = { ops: [giving('a'), giving('b')], inverse: [taking('b'), taking('a')], from: null }
const WHY = notGivenReason('The month is closed.')
const write = (isUndo = false, newer: readonly string[] = []) => ({
  ops: isUndo ? STEP.inverse : STEP.ops,
  step: STEP,
  isUndo,
  newer: new Set(newer),
})

test('what was decided anew since is not offered again, here or in another deck', () => {
  const refusals = new Refusals()
  refusals.overtake(giving('a'))
  expect(refusals.note(write(false, ['answer:b']), refusedBy(undefined), WHY)).toEqual([])
  refusals.decideAnew([giving('a')])
  const noted = refusals.note(write(), refusedBy(['a']), WHY)
  expect(noted.map(({ itemId }) => itemId)).toEqual(['a'])
  expect([refusals.ofCard('a'), refusals.ofCard('b')]).toEqual([noted[0], undefined])
})

test('of an undo that was refused in part, only that part is undone again', () => {
  const refusals = new Refusals()
  refusals.note(write(true), refusedBy(['b']), WHY)
  const left = refusals.undonePart(STEP)
  expect(left).toMatchObject({ ops: [giving('b')], inverse: [taking('b')] })
  refusals.note(write(true), refusedBy(undefined), WHY)
  expect(refusals.undonePart(STEP)).toBe(STEP)
})
