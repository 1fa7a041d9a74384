import type { AppletReport } from '@quendal/applets/contract'
import { tokenFor } from '@quendal/auth/testing/tokens'
import { type Script, scriptedDb } from '@quendal/data/testing/scripted-db'
import { createMandateRunsClient } from '../../jobs/mandate-runs-client'
import type { AppletHostOptions } from '../options'
import { createAppletHostRoot } from '../root'

const ORGANIZATION = 'northwind'

/** A row of `app.definition` that runs. */
export const storedApplet = (id = 'desk', more: object = {}) => ({
  id,
  organization_id: ORGANIZATION,
  files: { 'app.tsx': '' },
  entry: 'app.tsx',
  ...more,
})

/** A host whose server is the script. Without one there is an applet for every id, and Ada is a member. */
export function scriptedHost(
  options: Partial<AppletHostOptions> = {},
  script: Script = () => undefined,
  auth: { getSession(): Promise<unknown> } = sessionOf('ada'),
) {
  const { client, sent } = scriptedDb((request, index) => {
    const answer = script(request, index)
    if (answer !== undefined) return answer
    if (request.path.endsWith('/memberships')) return [{ organization_id: ORGANIZATION }]
    const [, id] = /\bid=eq\.([^&]+)/.exec(request.query) ?? []
    return request.path.endsWith('/definition') ? storedApplet(id) : []
  })
  const reports: AppletReport[] = []
  const signedIn = { schema: client.schema, auth }
  const host = createAppletHostRoot({
    appletId: 'desk',
    client: signedIn,
    agents: createMandateRunsClient({ transport: { fetch: async () => Response.json({}) } }),
    activeOrganizationId: () => ORGANIZATION,
    nav: { go() {}, current: () => ({ path: ['orders'], params: {} }) },
    reportError: (report) => void reports.push(report),
    ...options,
  })
  return { host, sent, reports, client: signedIn }
}

/** The session of a client that keeps its own. */
export function sessionOf(userId: string | null, isAnonymous = false) {
  const session = userId && { access_token: tokenFor(userId), user: { id: userId, is_anonymous: isAnonymous } }
  return { getSession: async () => ({ data: { session }, error: null }) }
}
