/*
 * Checks the receipt functions on plain data: which fault of a malformed receipt is named first,
 * which changed fields survive, how a receipt is read from event data and keyed, and how it is
 * placed on a turn. The expected turns are built with the same step builder that the placing code
 * uses, so these tests settle where a step lands and not what it contains.
 */
import { expect, test } from 'vitest'
import { receiptWith } from '../testing/news'
import { changeReceiptKey, changeReceiptStep, placeChangeReceipt, placeHeldChangeReceipts, receiptOfStep } from '.'
import { receiptFields, receiptProblem } from './receipt'

const valid = receiptWith()

// Rows with two faults pin the order of the checks: a numeric `record_id` is named before the
// empty `write_id`, and the operation before the scope. An id of one space passes, since ids are
// not trimmed here.
test.each([
  [valid, null],
  [{ ...valid, record_id: ' ' }, null],
  [[valid], 'it is not an object'],
  [{ record_id: 'a' }, 'record_type is missing'],
  [{ ...valid, record_id: 7, write_id: '' }, 'record_id is missing'],
  [{ ...valid, write_id: '' }, 'write_id is missing'],
  [{ ...valid, operation: 'moved', scope: null }, 'operation "moved" is not one of created, updated, deleted'],
  [{ ...valid, scope: 'mine' }, 'scope is missing'],
  [{ ...valid, scope: { kind: 3 } }, 'scope.kind 3 is not one of person, organization, scope, scope_type'],
  [{ ...valid, scope: { kind: 'person' } }, 'scope.id is missing'],
])('the first problem of receipt %#', (value, problem) => expect(receiptProblem(value)).toBe(problem))

test('fields are texts or records with a key', () => {
  const fields = ['due', '', { key: 'name', label: 'Name' }, { key: 'size', label: '' }, { label: 'Lost' }]
  expect(receiptFields({ detail: { fields } })).toEqual([
    { key: 'due', label: 'due' },
    { key: 'name', label: 'Name' },
    { key: 'size', label: 'size' },
  ])
})

const named = { write_id: 'w', actor: { call_id: 'c' } }
/**
 * A single space is text but not a filled field, so both ids are read as null.
 */
const blank = { write_id: ' ', actor: { call_id: ' ' } }

// The direct place wins over `metadata`, but only when it holds a record: the text 'text' is
// passed over.
test.each([
  [
    { receipt: named, metadata: { receipt: blank } },
    { callId: 'c', writeId: 'w', receipt: named },
  ],
  [
    { receipt: 'text', metadata: { receipt: blank } },
    { callId: null, writeId: null, receipt: blank },
  ],
  [{ metadata: {} }, null],
  [null, null],
])('the receipt in event %#', (data, carried) => expect(receiptOfStep(data)).toEqual(carried))

// A filled write id is kept with its spaces. Without one, the facts make the key: for `{}` three
// empty facts and a null `after` give `s:|||null`.
test.each([
  [{ write_id: ' w ', record_id: 'a' }, 'w: w '],
  [
    { write_id: ' ', record_type: 'task', record_id: 7, operation: 'created', after: { n: 1 } },
    's:task|7|created|{"n":1}',
  ],
  [{}, 's:|||null'],
])('the key of %j', (receipt, key) => expect(changeReceiptKey(receipt)).toBe(key))

const tool = (callId: string, ...receipts: object[]) => ({
  callId,
  name: 'save',
  ...(receipts.length > 0 && { events: receipts.map((receipt) => changeReceiptStep(callId, 'save', receipt)) }),
})
/**
 * The repeated call ids matter: `a` is both an own and a child call, and `c` occurs twice in one
 * run and once in the next.
 */
const turn = {
  text: 'Done',
  tools: [tool('a'), tool('b')],
  childRuns: [{ tools: [tool('a'), tool('c'), tool('c')] }, { tools: [tool('c')] }],
}

test("a receipt is put once on the turn's own tool, and the rest of the turn keeps its identity", () => {
  const placed = placeChangeReceipt(turn, { callId: 'a', receipt: valid })
  expect(placed).toEqual({ ...turn, tools: [tool('a', valid), tool('b')] })
  expect(placed?.childRuns).toBe(turn.childRuns)
  expect(placed?.tools[1]).toBe(turn.tools[1])
  // This receipt shares only the write id, which is enough for an equal key, so the tool comes
  // back as the same object.
  const again = placed && placeChangeReceipt(placed, { callId: 'a', receipt: { write_id: valid.write_id } })
  expect(again?.tools[0]).toBe(placed?.tools[0])
})

test('held receipts are put into the first child run that has their call, or stay held in order', () => {
  const held = ['later', 'c', null].map((callId) => ({ callId, receipt: valid }))
  expect(placeHeldChangeReceipts(turn, held).childRuns).toEqual([
    { tools: [tool('a'), tool('c', valid), tool('c', valid)] },
    { tools: [tool('c')] },
  ])
  // The array is emptied and refilled in place. A null call id matches no tool, so that placement
  // stays held.
  expect(held.map(({ callId }) => callId)).toEqual(['later', null])
})
