import type { OrvekTransport, TransportRequest } from '@quendal/backend/transport'
import type { PageConnection } from '@quendal/data/page/connect-page'
import { catalogueRunner, type EntityActionHandler } from '../actions/catalogue-runner'
import { createServerActionsClient } from '../actions/server-actions-client'
import { type TaskChangesPort, taskChangesHandler } from '../actions/task-changes'
import { createMandateRunsClient } from '../jobs/mandate-runs-client'
import { runEngineStarter } from '../jobs/run-engine-starter'
import { pageLiveValues } from '../surfaces/live-values'
import type { AppletHostOptions } from './options'
import type { ActionRunner, AgentsClient } from './ports'

/** What applets use of the page's connection. All but the first two may be missing. */
export interface AppletConnection extends Partial<Pick<PageConnection, 'onChangeReceipt'>> {
  readonly backendClient: AppletHostOptions['client']
  readonly transport: OrvekTransport
  /** Where jobs are looked up, when that is another service than where they run. */
  readonly jobLookupTransport?: OrvekTransport
  readonly serverActions?: ActionRunner
  readonly taskChanges?: TaskChangesPort
  readonly recordChanges?: readonly EntityActionHandler[]
  readonly activeOrganizationId?: AppletHostOptions['activeOrganizationId']
  readonly resolveOrganization?: AppletHostOptions['resolveOrganization']
  readonly businessZoneSaves?: AppletHostOptions['businessZoneSaves']
}

/** Passes each request to the transport that the connection has by then. */
function currentTransport(transport: () => OrvekTransport): OrvekTransport {
  return {
    fetch: (path: string, request?: TransportRequest) => transport().fetch(path, request),
    ...(transport().organization && { organization: () => transport().organization?.() ?? null }),
  }
}

/** Whoever tries an applet out while they write it must not send real messages. */
const PREVIEW_ACTIONS: ActionRunner = {
  run: async ({ name }) => ({
    status: 'refused',
    code: 'preview',
    message: `This is a preview, so "${name}" did not run.`,
    receipts: [],
  }),
}

/**
 * The options of an applet's host, from the page's connection. A page whose connection can change passes a function.
 */
export function appletHostOptions(
  connection: AppletConnection | (() => AppletConnection),
  { preview = false }: { readonly preview?: boolean } = {},
): Omit<AppletHostOptions, 'appletId' | 'nav' | 'reportError'> {
  const current = typeof connection === 'function' ? connection : () => connection
  const first = current()
  const transport = currentTransport(() => current().transport)
  const lookups = currentTransport(() => current().jobLookupTransport ?? current().transport)
  const ownActions = createServerActionsClient(transport)
  const serverActions: ActionRunner = { run: (request) => (current().serverActions ?? ownActions).run(request) }

  function handlers(): readonly EntityActionHandler[] {
    const { taskChanges, recordChanges = [] } = current()
    return [...(taskChanges ? [taskChangesHandler(taskChanges)] : []), ...recordChanges]
  }

  const engine = runEngineStarter({
    transport,
    onChangeReceipt: (event, run) => current().onChangeReceipt?.(event, run),
  })
  const lookupAgents = createMandateRunsClient({ transport: lookups })
  const agents: AgentsClient = {
    ...createMandateRunsClient({ transport, engine }),
    describe: (key) => lookupAgents.describe(key),
    listRuns: (key, appletId) => lookupAgents.listRuns(key, appletId),
  }

  return {
    client: first.backendClient,
    agents,
    activeOrganizationId: () => current().activeOrganizationId?.() ?? null,
    ...(first.resolveOrganization && {
      resolveOrganization: async () => (await current().resolveOrganization?.()) ?? null,
    }),
    kindSourceTables: catalogueRunner(handlers, serverActions),
    ...(first.businessZoneSaves && {
      businessZoneSaves: (listener) => current().businessZoneSaves?.(listener) ?? (() => {}),
    }),
    surfaces: { live: pageLiveValues, ...(preview && { serverActions: PREVIEW_ACTIONS }) },
  }
}
