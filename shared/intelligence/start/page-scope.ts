import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import type { ScopedRequest } from '../context/page-scope/scope-request'
import type { StartFacts } from '../run'
import type { ServerRecord } from '../turn'
import type { StartHost } from './host'

const load = () => loadWithRecovery(() => import('../context/page-scope'))

export const hasPageScope = ({ applicationScope, readScope }: Pick<ScopedRequest, 'applicationScope' | 'readScope'>) =>
  applicationScope !== undefined || readScope !== undefined

/**
 * A next turn goes to the agent of the last run. So that agent's declarations say which values of the page it takes.
 */
export function withDeclarationsOf<Request extends ScopedRequest>(request: Request, facts: StartFacts = {}): Request {
  const { agentId, agentVersionId } = facts
  if (request.declarationsOf || !agentId) return request
  return { ...request, declarationsOf: { agentId, ...(agentVersionId && { agentVersionId }) } }
}

/** The start with what its page shows, as plain variables and context. */
export async function withPageScope<Request extends ScopedRequest>(
  host: StartHost,
  request: Request,
): Promise<Request> {
  const { withMappedScope } = await load()
  return withMappedScope(host.runTier ? { runTier: host.runTier } : {}, request)
}

/** What the page shows, for a start that has to know it first. The page is read once for both. */
export async function readScopeFirst<Request extends ScopedRequest>(
  request: Request,
): Promise<{ readonly scope: ServerRecord; readonly request: Request }> {
  const { readPageOnce } = await load()
  return readPageOnce(request)
}
