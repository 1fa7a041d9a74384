import { sessionCredentials } from '@quendal/auth/custody/credentials'
import { onPersonChange } from '@quendal/auth/custody/person-change'
import { bindCustodyClient } from '@quendal/auth/custody/registry'
import {
  forgetCachedOrganizations,
  type OrganizationContext,
  pageOrganizationContext,
} from '@quendal/auth/organization'
import { bindOrganizationGate, bindPageViewer } from '@quendal/backend/page-bindings'
import { createOrvekTransport, type OrvekTransport } from '@quendal/backend/transport'
import { pageWindow } from '@quendal/kit/page-window'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { settings } from '@quendal/settings'
import { bindHostDb } from '../connection/host-binding'
import { dbOverHost } from '../connection/host-clients'
import { lazyModule } from '../lazy'
import { createOrganizationDatabase } from '../organizations/organization-database'
import type { TokenClient } from '../rest/rest-client'
import type { PagePlatform } from './addresses'
import { bridgeCustodyStore, type PageBridge } from './bridge'
import { createPageTokenClient } from './page-client'
import { ensureTabId } from './tab-id'
import { tokenClaims } from './token-claims'

/** The one object through which a built page talks to the platform. It lives as long as the page. */
export interface PageConnection {
  readonly userId: string
  readonly backendClient: TokenClient
  readonly transport: Required<OrvekTransport>
  /** It has loaded once when the connection is returned. */
  readonly organization: OrganizationContext
  /** For the run engine: brings what an agent has written to the views that show it. */
  onChangeReceipt(event: unknown, run?: { readonly startedHere?: boolean }): void
}

const changeListener = lazyModule(() => import('../changes/listener'))

const onChangeReceipt: PageConnection['onChangeReceipt'] = (event, run) => {
  changeListener.load().then(
    ({ handResourceChange }) => handResourceChange(event, run),
    (failure) =>
      console.error("data: the page's change listener did not load, so an agent's change is not shown", failure),
  )
}

/** Null when nobody is signed in. Tests and tools name the `platform` that they started. */
export async function connectPage(
  bridge: PageBridge,
  platform: PagePlatform = settings,
): Promise<PageConnection | null> {
  const session = await bridge.session()
  if (!session) {
    forgetCachedOrganizations()
    return null
  }
  const userId = textFieldOf(tokenClaims(session.accessToken), 'sub')
  if (!userId) throw new Error('The app handed this page a sign-in it cannot read.')

  ensureTabId()
  const store = bridgeCustodyStore(bridge, userId)
  const backendClient = createPageTokenClient({
    url: platform.database,
    publishableKey: platform.publishableKey,
    session: async () => (await store.accessToken()) ?? '',
    fetch: platform.fetch,
  })
  bindCustodyClient(backendClient, store)

  const organization = await pageOrganizationContext({
    bridge,
    client: backendClient,
    database: createOrganizationDatabase(dbOverHost(backendClient)),
    org: new URLSearchParams(pageWindow()?.location.search).get('org'),
  })
  bindHostDb({
    db: () => backendClient,
    organization: organization.current,
    awaitOrganization: () => organization.ensureOrgId(),
  })
  await organization.load()
  let viewer: string | null = userId
  onPersonChange((now) => {
    viewer = now
  })
  bindPageViewer({ userId: () => viewer, hasSession: () => viewer !== null })
  bindOrganizationGate({ activeId: organization.current })

  const transport = createOrvekTransport({
    baseUrl: platform.chat,
    credentials: sessionCredentials(backendClient),
    organizationId: organization.current,
    awaitOrganization: organization.settled,
    fetchImpl: platform.fetch,
  })
  return { userId, backendClient, transport, organization, onChangeReceipt }
}
