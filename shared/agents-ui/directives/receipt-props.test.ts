/*
 * Pins how a raw receipt becomes props and which receipts come with a record card. The first table
 * feeds untyped input to the reader, the second checks what is drawn from a directive's name, and
 * the third changes one field at a time of a receipt that meets every condition for a card.
 */
import { expect, test } from 'vitest'
import { directiveOperation, directiveReceiptPropsOf, isActionDirective, showsRecordCard } from './receipt-props'

const NOTHING = { directive: '', outcome: 'applied', message: '' }

test.for<[unknown, object]>([
  [null, NOTHING],
  ['applied', NOTHING],
  [{ outcome: 7, message: null, resource_kind: 1, resource_ids: 'a', thread: null }, NOTHING],
  [{ outcome: 'failed' }, { ...NOTHING, outcome: 'failed' }],
  [
    { resource_kind: 'task', resource_ids: ['a', 1, null, 'b'], change_receipts: [1], thread: 0, detail: false },
    { ...NOTHING, resourceKind: 'task', resourceIds: ['a', 'b'], changeReceipts: [1], thread: 0, detail: false },
  ],
])('the receipt %j reads as %j', ([receipt, props]) => {
  // Strict equality tells a missing key from one set to undefined, so optional fields must be left
  // out altogether when the input lacks them. A thread of 0 and a detail of false stay, since only
  // null and undefined count as absent.
  expect(directiveReceiptPropsOf(receipt)).toStrictEqual(props)
})

// The whole name has to match: "directive_v1_create_" fails because at least one character must
// follow the operation, and "action_context_groom" isn't an action here because no operation
// follows "action_".
test.for([
  ['directive_v1_create_task', 'create', false],
  ['directive_v2_update_note', 'update', false],
  ['directive_v1_action_create_agent', 'create', true],
  ['directive_v1_reference_task', null, false],
  ['directive_v1_action_context_groom', null, false],
  ['directive_v1_create_', null, false],
  ['directive_vX_create_task', null, false],
  ['directive_v1_delete', null, false],
] as const)('%s: operation %s, action %s', ([directive, operation, isAction]) => {
  expect([directiveOperation(directive), isActionDirective(directive)]).toEqual([operation, isAction])
})

const UPDATED = { directive: 'directive_v1_update_agent', outcome: 'applied', message: '', resourceKind: 'agent' }
test.for([
  [{}, true, true],
  [{ directive: 'directive_v1_action_update_agent' }, true, false],
  [{ directive: 'directive_v1_reference_agent' }, false, false],
  [{ outcome: 'already_applied' }, false, false],
  [{ resourceKind: '' }, false, false],
  [{ resourceIds: [] }, false, false],
] as const)('an applied update with %j shows its records: %s, and without actions: %s', ([change, shown, without]) => {
  // The change is spread last, so it can override the ids as well.
  const receipt = { ...UPDATED, resourceIds: ['1'], ...change }
  expect([showsRecordCard(receipt), showsRecordCard(receipt, false)]).toEqual([shown, without])
})
