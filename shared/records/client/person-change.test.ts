/*
 * Checks that what one person of a page has read is not served to the next one. The scripted store
 * answers with the `sub` of the token that a request carried, so an expected value such as 'ben'
 * tells whose token fetched it. Both tests read as 'ada', switch with `become`, and read again
 * through the same client or caller.
 */
import { tokenFor } from '@quendal/auth/testing/tokens'
import { tokenClaims } from '@quendal/data/page/token-claims'
import { scriptedDb } from '@quendal/data/testing/scripted-db'
import { expect, test } from 'vitest'
import { recordsDoorCaller } from '../doors'
import { recordsDataSourceFor } from '../page-source'
import { dataOf } from '../testing/results'
import { createRecordsClient } from '.'
import { primeRecordsRead } from './prefetched-bundles'

const bundleOf = (table: string, data: string) => ({
  parts: ['views', 'row_actions'].map((door) => ({
    door,
    args: { p_organization_id: 'org', p_table_id: table },
    data,
  })),
})

/** A page whose person can change without a word, and whose store returns to each read who has asked. */
function pageOf(first: string) {
  let person = first
  // Holds each `record_history` read open until `release`, so ada's is still in flight when ben
  // asks for the same.
  const slow = Promise.withResolvers<void>()
  const { client } = scriptedDb(
    async ({ path, headers, body }) => {
      const reader = String(tokenClaims(headers.authorization)?.sub)
      if (path.endsWith('/table_page_bundle')) return bundleOf((body as { p_table_id: string }).p_table_id, reader)
      if (path.endsWith('/record_history')) await slow.promise
      return reader
    },
    { accessToken: () => tokenFor(person) },
  )
  const become = (next: string) => {
    person = next
  }
  return { dataSource: recordsDataSourceFor(client), become, release: slow.resolve }
}

test('the next person of a page is served no bundle of the former one', async () => {
  const { dataSource, become } = pageOf('ada')
  const records = createRecordsClient({ dataSource, organizationId: 'org' })
  primeRecordsRead({
    organizationId: 'org',
    tableId: 'primed',
    answer: Promise.resolve({ data: bundleOf('primed', 'ada') }),
  })
  // A bundle for 't' also has a `row_actions` part, so ben's `rowActions` read would yield 'ada'
  // if that bundle were kept.
  expect(await dataOf(records.views({ table_id: 't' }))).toBe('ada')
  become('ben')
  const reads = [records.rowActions({ table_id: 't' }), records.views({ table_id: 'primed' })]
  expect(await Promise.all(reads.map(dataOf<unknown>))).toEqual(['ben', 'ben'])
})

test('the next person of a page gets no cached fact of the former one, and joins none of their reads', async () => {
  const { dataSource, become, release } = pageOf('ada')
  const call = recordsDoorCaller({ dataSource })
  const readBoth = () => [call('table_kind_facts', {}, 'w', { cache: true }), call('record_history', {}, 'w')]
  // Only the facts are awaited here. Ada's history read stays pending and becomes the first of
  // `slowReads`.
  const [facts, ...slowReads] = readBoth()
  expect(facts && (await dataOf(facts))).toBe('ada')
  become('ben')
  slowReads.push(...readBoth())
  release()
  expect(await Promise.all(slowReads.map((read) => dataOf(read)))).toEqual(['ada', 'ben', 'ben'])
})
