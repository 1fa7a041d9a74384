/*
 * Checks how asks, payments and stored values turn into a state, a payable amount and a list of
 * owed items. The first tests feed tables of cases to the pure functions, and the later ones run
 * readOwed against a scripted database that gives a prepared answer. That answer holds the values
 * which set the amounts, while the table reads supply ids, names and field formats. Both must
 * therefore hold a row before it can become an item.
 */
import { scriptedDb } from '@quendal/data/testing/scripted-db'
import { expect, test } from 'vitest'
import { parsePortalMe } from '../reads/membership'
import type { PortalTableRead } from '../reads/portal-table'
import type { ShownField } from '../record-words/shown-field'
import { amountToPay, paymentState, readAsks, readPayments } from './payment-asks'
import { dueLine, owedBlockState, PAYMENT_REFUSAL, readOwed } from './read-owed'

/**
 * An ask without a table id is dropped by readAsks, so a default id is filled in here to let each
 * case name just the settings it is about.
 */
const askOf = (given: object) => {
  const [ask] = readAsks([{ table_id: 't', ...given }])
  if (!ask) throw new Error('This is no ask.')
  return ask
}

// Each case gives an ask, the value of the row's total field and the expected amount in the
// smallest unit. 19.99 dollars become 1999, 1200 yen stay 1200, and 0.49 dollars become 49, which
// is below the least amount of 50. Fractions of a cent and numbers beyond the safe integers give
// null, and the name "constructor" must not reach an inherited property.
test.for<[object, unknown, number | null]>([
  [{ amount_mode: 'fixed', amount_cents: 50 }, null, 50],
  [{ amount_mode: 'fixed', amount_cents: 49 }, null, null],
  [{ amount_mode: 'fixed', amount_cents: 99.5 }, null, null],
  [{ amount_mode: 'fixed' }, 12, null],
  [{ amount_mode: 'service', amount_cents: 500, amount_field: 'total' }, 12, null],
  [{ amount_field: 'total' }, 19.99, 1999],
  [{ amount_field: 'total' }, '1,280.10', 128010],
  [{ amount_field: 'total' }, '1280,10', 128010],
  [{ amount_field: 'total' }, '¥1280', null],
  [{ amount_field: 'total', currency: ' jpy ' }, 1200, 1200],
  [{ amount_field: 'total' }, 0.49, null],
  [{ amount_field: 'total' }, 'soon', null],
  [{ amount_field: 'total' }, 1e300, null],
  [{ amount_field: 'constructor' }, 12, null],
  [{}, 12, null],
])('the ask %j of %j comes to %j', ([given, total, amount]) => {
  expect(amountToPay(askOf(given), { total })).toBe(amount)
})

// Order matters for "pending", which counts just from the first payment, while "paid" counts
// anywhere in the list. The word of the row is compared without case or outer spaces, and a free
// word beats a pending payment. A missing amount does too.
test.for<[object, string[], string]>([
  [{ total: 5 }, [], 'owed'],
  [{ total: 5 }, ['pending', 'failed'], 'pending'],
  [{ total: 5 }, ['failed', 'pending'], 'owed'],
  [{ total: 5 }, ['failed', 'pending', 'paid'], 'paid'],
  [{ total: 5, status: ' SETTLED' }, [], 'paid'],
  [{ total: 5, status: 'free' }, ['pending'], 'none'],
  [{ status: 'open' }, ['pending'], 'unpriced'],
])('the row %j with the payments %j is %s', ([values, statuses, state]) => {
  const ask = askOf({ amount_field: 'total', word_field: 'status', settled_words: ['Settled'], free_words: ['Free'] })
  expect(paymentState(ask, { ...values }, readPayments(statuses.map((status) => ({ status }))))).toBe(state)
})

// The last column is the expected state. Where money is unmarked and nothing is owed, the answer
// depends on whether the block has a page of its own.
test.for<[number, boolean, boolean, string]>([
  [1, true, false, 'list'],
  [0, true, true, 'unlisted'],
  [0, true, false, 'hide'],
  [0, false, true, 'empty'],
])('%s items, unmarked money %s, own page %s: %s', ([count, unmarked, isOwnPage, state]) => {
  expect(owedBlockState(count, unmarked, isOwnPage)).toBe(state)
})

test('a due line needs an amount', () => {
  expect([dueLine('$5.00'), dueLine(''), dueLine(null)]).toEqual(['$5.00 due', null, null])
})

/**
 * The result may be undefined as far as the types know, so owedFrom checks it before use.
 */
const [portal] = parsePortalMe({ portals: [{ organization_id: 'o', portal_id: 'p', slug: 's' }] }).portals
const read = (table_id: string, ids: readonly string[]): PortalTableRead => ({
  table: {
    table_id,
    name: table_id,
    names_via: null,
    visible_fields: [],
    editable_fields: [],
    comments: false,
    stage: null,
  },
  fields: [
    {
      key: 'total',
      label: 'Total',
      type: 'range',
      format: { id: 'currency' },
      editable: false,
      zone: null,
    } satisfies ShownField,
  ],
  records: ids.map((id) => ({ id, document: { total: 7 } })),
  files: [],
})

/**
 * Leaving out isLive passes undefined, which makes readOwed fall back to its default of true.
 */
async function owedFrom(answer: object, reads: readonly PortalTableRead[], isLive?: boolean) {
  const { db, sent } = scriptedDb(() => answer)
  if (!portal) throw new Error('There is no portal.')
  return { owed: await readOwed(db, portal, reads, isLive), sent }
}

// The row "gone" has no values in the answer and so yields no item. Rows 4 and 3 are both owed,
// and 4 comes first because table a is read before table b, although the asks name b first.
test('items stand by their state, then by table and id', async () => {
  const asks = ['b', 'a'].map((table_id) => ({ table_id, amount_field: 'total', enabled: table_id === 'b' }))
  const records = ['1', '2', '3', '4'].map((id) => ({ id, values: { total: id === '2' ? null : 7 } }))
  const payments = [{ record_id: '1', status: 'pending' }]
  const reads = [read('a', ['4', '2', 'gone']), read('b', ['3', '1'])]
  const { owed, sent } = await owedFrom({ asks, records, payments, account: { charges_enabled: true } }, reads)
  expect(owed.items.map(({ recordId, state, payable }) => [recordId, state, payable])).toEqual([
    ['4', 'owed', false],
    ['3', 'owed', true],
    ['1', 'pending', true],
    ['2', 'unpriced', false],
  ])
  // The account takes play money alone.
  expect([owed.payRefusal, owed.unmarkedMoney, owed.business]).toEqual([PAYMENT_REFUSAL, false, null])
  // The ids are sent in the order of the reads, before any sorting, and include the row that the
  // answer will not know.
  expect(sent[0]?.body).toMatchObject({ p_record_ids: ['4', '2', 'gone', '3', '1'] })
  expect(
    (await owedFrom({ asks, records, account: { charges_enabled: true } }, reads, false)).owed.payRefusal,
  ).toBeNull()
})

// Three cases: a money table with a row but no ask, the same table without rows, and an unmarked
// table beside one with a bill. The fixed amount of 500 is owed even though its row holds no
// values.
test('money that nobody asks for is told only where nothing else is owed', async () => {
  const asks = [{ table_id: 'a', amount_mode: 'fixed', amount_cents: 500 }]
  const records = [{ id: '1', values: {} }]
  const unmarked = async (answer: object, ...reads: PortalTableRead[]) =>
    (await owedFrom(answer, reads)).owed.unmarkedMoney
  expect([
    await unmarked({}, read('b', ['1'])),
    await unmarked({}, read('b', [])),
    await unmarked({ asks, records }, read('a', ['1']), read('b', ['2'])),
  ]).toEqual([true, false, false])
})
