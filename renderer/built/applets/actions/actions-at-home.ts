import type { AppletRecord } from '@quendal/applets/contract'
import type { AppletHostRoot } from '../host/page-hosts'
import type { ActionRunner } from '../host/ports'
import { readViewer } from '../host/viewer'

/**
 * The actions of an applet happen in the organization that it is from, where its jobs run and its records lie. Else it
 * would act in whichever of their organizations its viewer has just worked in, where its author need not belong. Those of
 * a stranger's applet happen where the viewer works. Null for somebody who works in none.
 */
export async function placeOfActions(root: AppletHostRoot, { organizationId }: AppletRecord): Promise<string | null> {
  const { organizationIds, activeOrganizationId } = await readViewer(root)
  return organizationIds.includes(organizationId) ? organizationId : activeOrganizationId
}

export const actionsAtHome = (
  actions: ActionRunner,
  root: AppletHostRoot,
  record: () => Promise<AppletRecord>,
): ActionRunner => ({
  async run(request) {
    const organizationId = await placeOfActions(root, await record())
    return actions.run({ ...request, ...(organizationId && { organizationId }) })
  },
})
