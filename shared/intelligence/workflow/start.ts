/*
 * Starts a workflow, directly or through a mandate, or adopts a run that is going on, and gives a
 * handle for following it. A start picks the transport for the organization, posts the request
 * with retries while the servers are being updated, and needs a run id from the answer before it
 * can build the handle. Adopting skips the post but settles the organization first, from the
 * request or the host's context.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { nap } from '@quendal/kit/nap'
import { fieldOf, jsonOf, textFieldOf } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { NO_ORGANIZATION_SENTENCE, ORGANIZATION_CONTEXT_REQUIRED_CODE, RunRefused } from '../refusals'
import type { RunRegistry } from '../registry'
import { transportForOrganization } from '../requests'
import type { RunHandle } from '../run'
import { scopeWireOf } from '../start/provenance'
import type { StartRequest } from '../start/request'
import { encodePathSegment, postAndOpenStream, type RunStream, requestAgentJson } from '../streams'
import type { WorkflowFollowOptions } from './follow'
import { workflowRunHandle } from './handle'

/**
 * Six waits, 44.5 seconds in all, so a request is tried at most seven times.
 */
const SERVER_UPDATING_RETRY_DELAYS_MS: readonly number[] = [1500, 3000, 5000, 8000, 12_000, 15_000]

export interface WorkflowHost {
  readonly transport: OrvekTransport
  /**
   * May return a promise: adopting awaits the result before looking for the organization in it.
   */
  readonly context: () => unknown
  readonly app?: { readonly sourceApp?: string; readonly sourceFeature?: string }
  readonly runs?: RunRegistry
}

/** The servers are being replaced, and this one does not know all steps of the workflow yet. */
export function isServerUpdatingRefusal(error: unknown): boolean {
  if (!(error instanceof OrvekApiError)) return false
  // The telling words may stand in the message or in the detail, so both are searched as one text.
  const said = `${error.message} ${jsonOf(error.serverDetail) ?? ''}`
  if (error.status === 503) return said.includes('node_types_unavailable_here')
  return error.status === 422 && /unknown node type/i.test(said)
}

async function retryWhileServerUpdating<Answer>(attempt: () => Promise<Answer>): Promise<Answer> {
  for (const wait of SERVER_UPDATING_RETRY_DELAYS_MS) {
    try {
      return await attempt()
    } catch (failure) {
      // Any other refusal is passed on at once, since waiting is meant for a server update alone.
      if (!isServerUpdatingRefusal(failure)) throw failure
      await nap(wait)
    }
  }
  // The last try stands outside the loop, so its failure reaches the caller whatever it is.
  return attempt()
}

/**
 * The id of the run, from the stream of the answer. Once the run has an id it goes on, even when the stream breaks off.
 */
async function namedRun({ events }: RunStream): Promise<string | null> {
  let runId: string | null = null
  try {
    // The stream is read to its end. A later id replaces an earlier one, and data without an id
    // leaves it as it was.
    for await (const { data } of events) runId = textFieldOf(data, 'run_id') || runId
  } catch (failure) {
    // A break before any id leaves nothing to follow, so it is thrown; after one, the id is enough
    // to go on with.
    if (runId === null) throw failure
  }
  return runId
}

interface Started {
  readonly runId: string | null
  readonly duplicate: boolean
}

async function startMandateWork(transport: OrvekTransport, request: StartRequest, sourceFeature: string | undefined) {
  const { mandate = '', subject, variables, initiation } = request
  // `inputs` is sent as an empty object when there are no variables, whereas undefined fields are
  // meant to drop out.
  const body = withoutUndefined({ subject, inputs: { ...variables }, initiation, source_feature: sourceFeature })
  const path = `/mandates/${encodePathSegment(mandate)}/runs`
  const answer = await retryWhileServerUpdating(() => requestAgentJson(transport, path, { method: 'POST', body }))
  // An empty `run_id` becomes null, which `startWorkflowRun` refuses.
  return { runId: textFieldOf(answer, 'run_id') || null, duplicate: fieldOf(answer, 'mode') === 'duplicate' }
}

async function startWorkflow(
  transport: OrvekTransport,
  { workflowId = '', version, variables, input, initiation, ...request }: StartRequest,
  common: Readonly<Record<string, unknown>>,
): Promise<Started> {
  // The text is spread last, so it wins over a variable that is also called `user_input`. An empty
  // text adds nothing.
  const inputs = { ...variables, ...(input?.text && { user_input: input.text }) }
  const scope = scopeWireOf(request)
  const body = withoutUndefined({ inputs, version_number: version, ...common, initiation, ...scope, mode: 'inline' })
  const path = `/workflows/${encodePathSegment(workflowId)}/runs`
  // Only the opening is retried. Once the stream is open a run may exist, and posting again after
  // a break could start a second one.
  const stream = await retryWhileServerUpdating(() => postAndOpenStream(transport, path, { body }))
  return { runId: await namedRun(stream), duplicate: false }
}

export async function startWorkflowRun(
  host: WorkflowHost,
  request: StartRequest,
  organizationId: string | null,
): Promise<RunHandle> {
  // Taken before the post, so the waits for a server update count towards the run's time.
  const startedAt = Date.now()
  const transport = transportForOrganization(host.transport, organizationId)
  const { sourceFeature = host.app?.sourceFeature, client = null, signal, timeoutMs, parentRunId } = request
  // Only a missing `workflowId` makes this a mandate; an empty string still takes the workflow
  // path.
  const isMandate = request.workflowId === undefined
  const common = {
    organization_id: organizationId ?? undefined,
    source_app: host.app?.sourceApp,
    source_feature: sourceFeature,
  }
  const { runId, duplicate } = isMandate
    ? await startMandateWork(transport, request, sourceFeature)
    : await startWorkflow(transport, request, common)
  if (!runId) {
    throw new RunRefused('missing_run_id', 'The server accepted the workflow but named no run to follow.')
  }
  // These go into the handle for a workflow alone; the handle of a mandate's run is built without
  // them.
  const { onEvent, reads, via, onMode, afterSeq } = request
  return workflowRunHandle(host, transport, {
    runId,
    duplicate,
    startedAt,
    mandateKey: isMandate ? (request.mandate ?? null) : null,
    organizationId,
    client,
    signal,
    timeoutMs,
    parentRunId,
    ...(!isMandate && { onEvent, reads, via, onMode, afterSeq }),
  })
}

export interface AdoptWorkflowRequest extends WorkflowFollowOptions {
  readonly runId: string
  readonly organizationId?: string | null
  readonly mandateKey?: string | null
  readonly timeoutMs?: number
  readonly parentRunId?: string
}

/** The organization that a run is started in. Only visitors need none. */
export function organizationOfRun(given: string | null | undefined, context: unknown): string | null {
  // An empty string counts as not given, so the context's organization is used instead.
  const organizationId = given || textFieldOf(context, 'organizationId') || null
  // A visitor without an organization gets null here; anyone else without one is refused.
  if (organizationId || fieldOf(context, 'visitor') === true) return organizationId
  throw new RunRefused(ORGANIZATION_CONTEXT_REQUIRED_CODE, NO_ORGANIZATION_SENTENCE)
}

/** Follows a workflow's run that is going on already. */
export function createAdoptWorkflow(host: WorkflowHost) {
  return async ({ runId, mandateKey = null, ...options }: AdoptWorkflowRequest): Promise<RunHandle> => {
    if (!runId) throw new RunRefused('missing_run_id', 'No workflow run to follow.')
    const organizationId = organizationOfRun(options.organizationId, await host.context())
    const transport = transportForOrganization(host.transport, organizationId)
    const known = { runId, mandateKey, organizationId, client: null, startedAt: Date.now() }
    // `known` comes last, so the organization settled above replaces the one in the options, which
    // may be empty.
    return workflowRunHandle(host, transport, { ...options, ...known })
  }
}
