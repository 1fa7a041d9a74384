import { createOrganizationContext } from '@quendal/auth/organization'
import { fakeOrganizationDatabase } from '@quendal/auth/organization/testing/database'
import { tokenClient } from '@quendal/auth/testing/clients'
import { tokenFor } from '@quendal/auth/testing/tokens'
import { expect, test } from 'vitest'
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
  const brings = '?applet=desk&table.orders.any=Brandt'
  for (const markup of [
    `<a href="${brings}">Website</a>`,
    `<svg><a xlink:href="${brings}"><text y="20">Logo</text></a></svg>`,
    `<math href="${brings}"><mtext>Price</mtext></math>`,
    '<a href="?applet=desk&tab=2">Second tab</a>',
  ]) {
    const row = Object.assign(document.createElement('p'), { innerHTML: markup })
    row.addEventListener('click', hear)
    container.firstElementChild?.append(row)
    await page.getByText(row.textContent).click()
    row.remove()
  }
  expect(followed).toEqual(['Second tab'])
})
