import { appletRefusal, toAppletError } from '@quendal/applets/contract'
import type { AppletHost } from '../host/host'
import type { PageActionDispatcher, RecordSaver, SurfaceActionPorts } from '../host/ports'
import type { AppletHostRoot } from '../host/root'

/** What of a host its actions are carried out with. */
export type ActingHost = Pick<AppletHost, 'appletId' | 'hostId' | 'emit' | 'nav' | 'data' | 'intelligence'>

export function hostActionPorts(root: AppletHostRoot, _host: ActingHost): SurfaceActionPorts {
  return {
    diagnostics: {
      capture: (failure, { area, detail }) =>
        root.report({
          ...toAppletError(failure, 'action_failed'),
          diagnostic: JSON.stringify(detail),
          where: `surface.${area}`,
        }),
    },
  }
}

export const pageActionDispatcher =
  (_root: AppletHostRoot, _host: ActingHost): PageActionDispatcher =>
  async (name) =>
    appletRefusal('action_unhandled', `No page is open to run "${name}".`)

export function recordSaverFor(_root: AppletHostRoot): RecordSaver {
  const refuse = async () => ({ message: 'Results cannot be saved as records yet.' })
  return { create: refuse, update: refuse }
}
