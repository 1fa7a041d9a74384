import { createOrganizationContext } from '@quendal/auth/organization'
import { fakeOrganizationDatabase } from '@quendal/auth/organization/testing/database'
import { tokenClient } from '@quendal/auth/testing/clients'
import { tokenFor } from '@quendal/auth/testing/tokens'
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { pretendPage } from '../content-host/testing/pretend-page'
import AppletView from '.'

test("a row's link in an app hides no rows of its tables, also where the app keeps presses to itself", async () => {
  const { client } = tokenClient(tokenFor('ada'))
  const organization = createOrganizationContext({ client, database: fakeOrganizationDatabase().database })
  const { client: backendClient, transport } = pretendPage(() => [])
  const connection = { userId: 'ada', backendClient, transport, organization, onChangeReceipt() {} }
  const { container } = await render(<AppletView connection={connection as never} applet="desk" />)

  const followed: (string | null)[] = []
  // The engine would load the test's own page anew.
  const hear = (event: Event) => {
    if (!event.defaultPrevented) followed.push((event.target as Element).textContent)
    event.preventDefault()
    event.stopPropagation()
  }
  for (const [name, query] of [
    ['Website', '?applet=desk&table.orders.any=Brandt'],
    ['Second tab', '?applet=desk&tab=2'],
  ] as const) {
    const link = Object.assign(document.createElement('a'), { href: query, textContent: name })
    link.addEventListener('click', hear)
    container.firstElementChild?.append(link)
    onTestFinished(() => link.remove())
    await page.getByRole('link', { name }).click()
  }
  expect(followed).toEqual(['Second tab'])
})
