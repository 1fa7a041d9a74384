import { member } from '@quendal/auth/organization/testing/database'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test } from 'vitest'
import { hostOnPlatform, savedApplet } from '../applets/host/testing/on-platform'
import { tellingOfFormerTables } from './former-tables'

const platform = await sharedPlatform()
const { ben } = DEMO_PEOPLE
const { northwind, harbor } = DEMO_ORGANIZATIONS

test("whoever joins the organization of a stranger's app hears once where their own rows are", async () => {
  const toasts = recordToasts()
  const stored = new Map<string, string>()
  const storage = {
    getItem: (name: string) => stored.get(name) ?? null,
    setItem: (name: string, text: string) => void stored.set(name, text),
    removeItem: (name: string) => void stored.delete(name),
  }
  const organization = { snapshot: () => ({ memberships: [member(northwind.id, northwind.name)] }) }
  const sources = [
    { alias: 'notes', new_table: { name: 'Hours', fields: [{ key: 'name', label: 'Name', type: 'text' }] } },
  ]
  const applet = await savedApplet(platform, { organization_id: harbor.id, published_to_web: true, sources })
  const open = async () => {
    const { host } = await hostOnPlatform(platform, ben, applet, {
      resolveOrganization: async () => northwind.id,
      onVisitorTables: tellingOfFormerTables(ben.id, organization as never, storage as never),
    })
    return host.data
  }
  const data = await open()
  await data.create('notes', { name: 'Friday' })
  await data.list('notes')
  expect(toasts).toEqual([])

  await platform.control.sql(
    'insert into iam.memberships (organization_id, container_id, user_id) values ($1, $1, $2)',
    [harbor.id, ben.id],
  )
  for (const _time of ['first', 'second']) await (await open()).list('notes')
  expect(toasts).toMatchObject([
    ['info', expect.anything(), { description: `It is still there, in “Hours” of ${northwind.name}.` }],
  ])
})
