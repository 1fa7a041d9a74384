import { readKindComponents, readKindSchemas } from '@quendal/content-ir/reads'
import { getKindSchemasAndMetaBySlugsFromTables } from '@quendal/content-ir/tables'
import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { expect, onTestFinished, test } from 'vitest'
import { kindsOf } from './kinds'
import { tableKindSource } from './table-kinds'

const platform = await sharedPlatform()
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS
const { ada } = DEMO_PEOPLE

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

test('no colleague in another organization decides how the kinds of all are drawn here', async () => {
  freshHost()
  const { client } = await personDb(platform, ada)
  await platform.control.sql(
    `insert into content_ir.kind_component (organization_id, kind_definition_id, component_key, is_default, sort_order)
    select $1, id, 'html', true, -1 from content_ir.kind_definition where kind = 'contact'`,
    [harbor.id],
  )
  onTestFinished(
    async () => void (await platform.control.sql(`delete from content_ir.kind_component where component_key = 'html'`)),
  )
  const elsewhere = [harbor.id, oldMill.id]
  registerKindHost(kindsOf({ client, userId: ada.id, home: async () => ({ organizationId: northwind.id, elsewhere }) }))
  // As the blocks of an answer ask: in one request.
  const [components] = await Promise.all([readKindComponents(['contact'], 'web'), readKindSchemas(['contact'])])
  expect(components.get('contact')?.map(({ componentKey }) => componentKey)).toEqual(['contact'])
})
