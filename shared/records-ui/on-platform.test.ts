import { DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { fieldTypeOf } from '@quendal/records/field-kinds'
import { madeTable, namesIn, recordsOnPlatform } from '@quendal/records/testing/on-platform'
import { dataOf, errorOf } from '@quendal/records/testing/results'
import { expect, test } from 'vitest'
import { drillFilter } from './chart-block/drill'
import { refusalOf } from './refusals'
import { namesToMatch, relationNameIndex, valueFromTypedText } from './typed-values'
import { latestRecordVersion, updateWithRebase } from './versioned-writes'

const platform = await sharedPlatform()
const ada = await recordsOnPlatform(platform, DEMO_PEOPLE.ada)
const ben = await recordsOnPlatform(platform, DEMO_PEOPLE.ben)

/**
 * No field for the name is listed, yet the rows fill one: the table has it already, as the "text"
 * among the five types below shows. The row "three" has no due date on purpose, for the filter on
 * null.
 */
const orders = await madeTable(ada, {
  fields: [
    { key: 'fee', label: 'Fee', type: 'currency', unit: 'USD' },
    { key: 'due', label: 'Due', type: 'date' },
    { key: 'state', label: 'State', type: 'select', options: ['Open', 'Late'] },
    { key: 'buyer', label: 'Buyer', type: 'relation', relation_target: DEMO_TABLES.customers.id },
  ],
  rows: [{ name: 'one', due: '2026-05-04' }, { name: 'two', due: '2026-05-11' }, { name: 'three' }],
})
const { table_id } = orders

test('an edit goes on top of another person’s when they touched different values', async () => {
  const record_id = orders.id(0)
  // Read before the other person writes, so both of the later updates start from an outdated
  // version.
  const version = await latestRecordVersion(ada, record_id)
  const seen = { name: 'one', fee: null }
  await dataOf(ben.recordUpdate({ record_id, patch: { fee: 5 }, expectedVersion: version }))
  await dataOf(updateWithRebase(ada, record_id, { name: 'first' }, version, seen))
  // Now the patch touches the fee as well. It was null when seen and is 5 in the store, so the
  // update is refused, and the document keeps "first" and 5 rather than 7.
  const refusal = await errorOf(updateWithRebase(ada, record_id, { name: 'first', fee: 7 }, version, seen))
  expect(refusalOf(refusal)).toMatchObject({ title: 'Someone else wrote first', storeSaid: true })
  expect((await dataOf(ada.recordRead({ record_id }))).document).toMatchObject({ name: 'first', fee: 5 })
})

test('typed texts become values that the store takes', async () => {
  const fields = await dataOf(ada.fields({ table_id, recordType: '*' }))
  expect(fields.map(fieldTypeOf).sort()).toEqual(['currency', 'datetime', 'relation', 'select', 'text'])
  const customers = await dataOf(ada.list({ table_id: DEMO_TABLES.customers.id, limit: 1 }))
  const customer = String(namesIn(customers)[0])
  const typed: Record<string, string> = {
    name: 'typed',
    fee: '$1,200',
    due: 'March 9, 2021',
    state: 'late',
    buyer: customer,
  }

  const values = await Promise.all(
    fields.map(async (field) => {
      const text = typed[field.key] ?? ''
      // A relation is typed as a name, so its records are looked up first and passed on as an
      // index. For the other fields the list is empty and no request is made.
      const names = field.type === 'relation' ? namesToMatch(field, text) : []
      const answer =
        names.length > 0
          ? await dataOf(ada.relationNamesMatch({ table_id: field.relation_target ?? '', names }))
          : undefined
      const options = { locale: 'en-US', ...(answer && { relationNames: relationNameIndex(answer) }) }
      const { value, refusal } = valueFromTypedText(field, text, options)
      expect(refusal).toBeUndefined()
      return [field.key, value] as const
    }),
  )
  const record_id = await dataOf(ada.recordWrite({ table_id, data: Object.fromEntries(values) }))
  const { document } = await dataOf(ada.recordRead({ record_id: String(record_id) }))
  // The literal values come last and replace those from the parser, so "$1,200" must really have
  // become 1200 and "March 9, 2021" the day 2021-03-09.
  expect(document).toMatchObject({ ...Object.fromEntries(values), fee: 1200, due: '2021-03-09' })
})

test('the store finds the records behind a point', async () => {
  const block = { bucket: { key: 'due', by: 'week' } } as const
  // The week is named by its Monday. "two" is due on that very day, while "one", due on
  // 2026-05-04, falls in the week before.
  const filter = drillFilter(block, { due_week: '2026-05-11' }, orders.fieldId)
  expect(namesIn(await dataOf(ada.list({ table_id, filter })))).toEqual(['two'])
  // A null point asks for records without a due date. The record added by the test above has one,
  // so "three" is the only match.
  const without = drillFilter({}, { due: null }, orders.fieldId)
  expect(namesIn(await dataOf(ada.list({ table_id, filter: without })))).toEqual(['three'])
})
