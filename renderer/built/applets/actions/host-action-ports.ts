import { type AppletRecord, toAppletError, workplaceOf } from '@quendal/applets/contract'
import { startKeptRun } from '@quendal/applets/jobs/asked-run'
import { stableJson } from '@quendal/kit/stable-json'
import type { ActingHost, AppletHostRoot } from '../host/page-hosts'
import type { JobOfAction, SurfaceActionPorts } from '../host/ports'
import { readViewer } from '../host/viewer'
import { actionsAtHome } from './actions-at-home'
import { askedJobs } from './asked-jobs'
import { pageActionDispatcher } from './page-actions'

interface ActionsHost {
  readonly root: AppletHostRoot
  readonly host: ActingHost
  record(): Promise<AppletRecord>
}

export function hostActionPorts({ root, host, record }: ActionsHost): SurfaceActionPorts {
  const { surfaces, kindSourceTables } = root.options
  const serverActions = surfaces?.serverActions ?? kindSourceTables

  async function runJob({ alias, variables, userInput }: JobOfAction) {
    const applet = await record()
    const request = { key: alias, variables, appletId: applet.id, ...(userInput && { userInput }) }
    const asked = askedJobs(root.options.client)
    // The same job of another organization would answer with what only that one knows.
    const name = stableJson([workplaceOf(await readViewer(root), applet), request])
    const answer = await startKeptRun(host.intelligence, request, undefined, {
      read: async () => asked.read(name),
      write: async (run) => asked.write(name, run),
    })
    if (answer.ok) {
      asked.forget(name)
      return answer.data.ref
    }
    // The refusal may also say which inputs are missing.
    throw Object.assign(new Error(answer.error.message), answer.error)
  }

  async function navigate(address: string) {
    try {
      await host.nav.go(address)
    } catch (failure) {
      root.report({ ...toAppletError(failure), where: 'nav.go' })
      throw failure
    }
  }

  return {
    diagnostics: {
      capture: (failure, { area, detail }) =>
        root.report({
          ...toAppletError(failure, 'action_failed'),
          diagnostic: JSON.stringify(detail),
          where: `surface.${area}`,
        }),
    },
    ...(serverActions && { serverActions: actionsAtHome(serverActions, root, record) }),
    ...(surfaces?.approvals && { approvals: surfaces.approvals }),
    ...(surfaces?.door && { door: surfaces.door }),
    mandates: { run: runJob },
    overlay: {
      navigate,
      open(name) {
        const message = `Overlays cannot be opened from an Applet yet ("${name}").`
        root.report({ code: 'not_supported', message, retryable: false, where: 'surface.overlay' })
        return false
      },
      close() {},
    },
    pageActions: { dispatch: pageActionDispatcher(root, host) },
  }
}
