import { createOrganizationContext, defaultHeldOrganization } from '@quendal/auth/organization'
import { ACME, BETA, fakeOrganizationDatabase } from '@quendal/auth/organization/testing/database'
import { tokenClient } from '@quendal/auth/testing/clients'
import { tokenFor } from '@quendal/auth/testing/tokens'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { pretendPage } from '../content-host/testing/pretend-page'
import AppletView from '.'

test('an app that a link of another organization has led to works where it is from, and no other page hears of it', async () => {
  const { client, store } = tokenClient(tokenFor('ada'))
  await store.session()
  // The window has shown an app of Beta's until now.
  defaultHeldOrganization().write('ada', BETA)
  const { database } = fakeOrganizationDatabase()
  const organization = createOrganizationContext({ client, database })
  await organization.settled()
  expect(organization.current()).toBe(BETA)

  const applet = { id: 'berths', organization_id: ACME, status: 'published' }
  const { client: backendClient, transport } = pretendPage(({ path }) => (path.endsWith('/definition') ? [applet] : []))
  const connection = { userId: 'ada', backendClient, transport, organization, onChangeReceipt() {} }
  await render(<AppletView connection={connection as never} applet="berths" />)
  await expect.element(page.getByRole('banner')).toHaveTextContent('Acme')
  await expect.poll(organization.current).toBe(ACME)
  expect(database.setLastActiveOrganization).not.toHaveBeenCalled()
})
