/*
 * Counts the calls that a records client makes against a demo platform started for the run, and
 * weighs the code that a page loads when it imports that client. The platform part first resolves
 * the relation field and the rows, outside the measurement, so that only the calls inside
 * `doorsCalledBy` are counted. The bundle part needs no platform.
 */
import { DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { startPlatform } from '@quendal/local-platform/start'
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { doorsCalledBy, firstReadsOf, recordsOnPlatform } from './testing/on-platform'
import { dataOf } from './testing/results'
import { relationIdsOf } from './values'

benchmark('Records: requests', async (row) => {
  const platform = await startPlatform()
  try {
    const records = await recordsOnPlatform(platform, DEMO_PEOPLE.ada)
    const table_id = DEMO_TABLES.orders.id
    const firstReads = await doorsCalledBy(platform, () => firstReadsOf(records, table_id))
    row('calls for the first nine reads of a table page', firstReads.length, 1)

    const field_id = (await dataOf(records.fields({ table_id }))).find(({ key }) => key === 'customer')?.id ?? ''
    const { rows } = await dataOf(records.list({ table_id, limit: 200 }))
    // One request for each row, all started together by `Promise.all`, as when the cells of a
    // column ask for their words separately.
    const cells = () =>
      Promise.all(
        rows.map(({ document }) =>
          dataOf(records.relationWordsMany({ field_id, record_ids: relationIdsOf(document.customer) })),
        ),
      )
    row(`calls for ${rows.length} cells of one relation field`, (await doorsCalledBy(platform, cells)).length, 1)
  } finally {
    // Stands in `finally` so that the platform is stopped even when a read fails.
    await platform.stop()
  }
})

benchmark('Records: what is loaded', async (row) => {
  const page = await bundleOf("export { createRecordsClient, recordsDataSourceFor } from '@quendal/records'")
  const heavy = page.modules.filter((path) => /doors\/(table|rules)\/|embed-maps|workbook/.test(path))
  row('modules of table doors or workbooks in a page with a records client', heavy.length, 0)
  row('kB that such a page loads at once', Math.round(page.bytes / 1000))
})
