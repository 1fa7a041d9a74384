import type { PageConnection } from '@quendal/data/page/connect-page'
import { installPageMarkdown } from '../applets/pages/calls/markdown'
import { createPageBus } from '../applets/values/page-bus'
import { pageValuesOf, tabValuesOf } from '../applets/values/page-values'
import { organizationNameIn } from '../organization-name'
import { createBuiltAppletHost } from './applet-host'
import type { AppletChannels } from './channels'
import { organizationOfPage } from './find-applet'
import { FRAME_OPTIONS, renderHtmlEntry } from './frame-options'
import { keepersOf } from './keepers'
import { webAddress } from './navigation'
import { openAppFor } from './open-app'
import { loadRuns, ProposingRun } from './parts'
import { provideAppletModules } from './scope/modules'

installPageMarkdown(async (text) => (await import('./page-markdown')).pageMarkdown(text))

/** What draws applets on this page, for its person in the organization that they work in now. */
export function createBuiltRenderers(connection: PageConnection, applet: string): AppletChannels {
  const { backendClient: client, transport, organization, userId, onChangeReceipt } = connection
  return createBuiltAppletHost({
    client,
    transport,
    organization,
    mountOptions: {
      frame: {
        ...FRAME_OPTIONS,
        ...keepersOf(userId),
        hrefFor: (path) => webAddress(applet, path),
        loadRuns,
      },
      renderHtmlEntry,
      renderProposingRun: (view) => <ProposingRun connection={connection} view={view} />,
      organizationName: (organizationId) => organizationNameIn(organization.snapshot(), organizationId),
      openApp: openAppFor(organization),
    },
    visitAddress: () => webAddress(applet),
    provideScope: () => provideAppletModules({ dataSource: client, userId }),
    connection: { onChangeReceipt },
    host: {
      pageValues: pageValuesOf(createPageBus(tabValuesOf(userId)), organizationOfPage),
    },
  })
}
