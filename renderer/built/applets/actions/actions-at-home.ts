import { type AppletRecord, workplaceOf } from '@quendal/applets/contract'
import { isTaskAction } from '@quendal/data/tasks'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { AppletHostRoot } from '../host/page-hosts'
import type { ActionRunner } from '../host/ports'
import { plainId } from '../host/record/sources'
import { readViewer } from '../host/viewer'

/**
 * An action on a task or project says whose it is. One that names no organization is taken for one of the applet's own before
 * the person is asked about it, so it has to be one for the server too, which would else look for it wherever they belong.
 */
function inputOf(name: string, input: unknown, { organizationId }: AppletRecord): unknown {
  if (!isTaskAction(name) || !isRecord(input)) return input
  return { ...input, organization_id: plainId(fieldOf(input, 'organization_id')) ?? organizationId }
}

export const actionsAtHome = (
  actions: ActionRunner,
  root: AppletHostRoot,
  record: () => Promise<AppletRecord>,
): ActionRunner => ({
  async run(request) {
    const applet = await record()
    const organizationId = workplaceOf(await readViewer(root), applet)
    const input = inputOf(request.name, request.input, applet)
    return actions.run({ ...request, input, ...(organizationId && { organizationId }) })
  },
})
