import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test } from 'vitest'
import { holeRenderers } from './hole-renderers'

const platform = await sharedPlatform()

test('records are read where the page’s app is from, wherever the person works', async () => {
  const { client } = await personDb(platform, DEMO_PEOPLE.ada)
  const [boat] = await platform.control.sql<{ id: string }>(
    'select id from store.records where table_id = $1 limit 1',
    [DEMO_TABLES.boats.id],
  )
  const { harbor, northwind } = DEMO_ORGANIZATIONS
  const isReadIn = async (home: string, works: string) => {
    const place = { organizationId: () => works, home: async () => ({ organizationId: home, elsewhere: [] }) }
    const { readRecordAsKind } = holeRenderers({ client, userId: DEMO_PEOPLE.ada.id, ...place } as never)
    return (await readRecordAsKind?.(boat?.id ?? ''))?.ok
  }
  expect([await isReadIn(harbor.id, northwind.id), await isReadIn(northwind.id, harbor.id)]).toEqual([true, false])
})
