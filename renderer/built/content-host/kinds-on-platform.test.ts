import { getKindSchemasAndMetaBySlugsFromTables } from '@quendal/content-ir/tables'
import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { expect, test } from 'vitest'
import { kindsOf } from './kinds'
import { tableKindSource } from './table-kinds'

const platform = await sharedPlatform()
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS

test.for([
  ['ada', [harbor.id, oldMill.id]],
  ['ben', []],
] as const)(
  'a page of one organization draws nothing by which it could tell where else %s works',
  async ([name, elsewhere]) => {
    freshHost()
    const person = DEMO_PEOPLE[name]
    const { client } = await personDb(platform, person)
    const page = { client, userId: person.id, home: async () => ({ organizationId: northwind.id, elsewhere }) }
    registerKindHost(kindsOf(page))
    const kinds = await getKindSchemasAndMetaBySlugsFromTables(['northwind_crate', 'harbor_berth'])
    expect([...kinds.keys()]).toEqual(['northwind_crate'])
    const source = tableKindSource(page)
    const reads = [DEMO_TABLES.orders, DEMO_TABLES.boats].map(({ id }) => source.readTableKind(`table:${id}`, id))
    expect(await Promise.all(reads)).toMatchObject([{ ok: true }, { ok: false, facet: { name: null } }])
  },
)
