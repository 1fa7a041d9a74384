import { DEMO_ORGANIZATIONS } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { copiesOnPlatform } from '../testing/start-copy'

const { withAda, platform } = copiesOnPlatform()

test("a stranger's app of the same name and organization is called otherwise wherever a name stands alone", async () => {
  const { name } = DEMO_ORGANIZATIONS.northwind
  await platform().control.sql(
    `with stranger as (insert into iam.organizations (name, slug) values ($1, 'north-wind') returning id)
     insert into web.apps (id, name, kind, organization_id) select 'a-desk', 'Order Desk', 'portal', id from stranger`,
    [name],
  )
  const copy = await withAda(['order-desk', 'a-desk'])
  const own = `#order-desk · Order Desk (${name})`
  const strangers = `#a-desk · Order Desk (${name})`
  await copy.focus('order-desk')
  await copy.advance(60_000)
  const inBars = await Promise.all(['order-desk', 'a-desk'].map(async (id) => (await copy.strip(id)).title))
  expect({ titles: copy.titles(), inMenu: copy.menuApps(), inBars }).toEqual({
    titles: ['My Orvek', own, strangers],
    inMenu: [own, strangers],
    inBars: [own, strangers],
  })
  expect(copy.filesNaming(`Name=${own}`)).toHaveLength(1)
  expect(copy.filesNaming(`Name=${strangers}`)).toHaveLength(1)

  await copy.page('order-desk').press('a')
  await copy.focus('a-desk')
  copy.fake.onDialog = () => undefined
  await copy.open('order-desk', 'built')
  await copy.pressMenu('remove-app', 'Cancel')
  const asked = copy.fake.dialogs.map(({ message }) => message)
  expect(asked).toEqual([`Replace the window of ${own}?`, `Remove ${strangers}?`])
})
