import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { SharedReads } from '@quendal/rich-content/html/sandbox/render-blocks/shared-reads'
import { expect, test } from 'vitest'
import { holeRenderers } from './hole-renderers'

const platform = await sharedPlatform()

test("what was read where the person worked before says nothing in another organization's page", async () => {
  const { client } = await personDb(platform, DEMO_PEOPLE.ada)
  const [boat] = await platform.control.sql<{ id: string }>(
    'select id from store.records where table_id = $1 limit 1',
    [DEMO_TABLES.boats.id],
  )
  const { harbor, northwind } = DEMO_ORGANIZATIONS
  let works: string = harbor.id
  const renderers = holeRenderers({ client, userId: DEMO_PEOPLE.ada.id, organizationId: () => works } as never)
  const reads = new SharedReads<{ readonly ok: boolean }>(({ ok }) => ok)
  const isRead = async () => {
    const { readRecordAsKind } = renderers
    return readRecordAsKind && (await reads.read(readRecordAsKind, boat?.id ?? '')).ok
  }
  const before = await isRead()
  works = northwind.id
  expect([before, await isRead()]).toEqual([true, false])
})
