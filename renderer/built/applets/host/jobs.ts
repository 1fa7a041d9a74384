// The AI jobs of one applet, as its host runs them.
import {
  type AppletRecord,
  type AppletResult,
  appletRefusal,
  type JobRunRequest,
  type JobsChannel,
  type MessageSending,
  type PastJobRun,
} from '@quendal/applets/contract'
import { hostErrorOf } from './failures'
import type { AppletHostRoot } from './page-hosts'
import { jobKeyOf } from './record/host-record'
import { readViewer, startGuestSession } from './viewer'

interface JobHost {
  readonly root: AppletHostRoot
  readonly appletId: string
  record(): Promise<AppletRecord>
}

const NO_WORKSPACE = appletRefusal(
  'organization_required',
  'Your guest workspace is not ready yet. Try again in a moment.',
)
const NOT_CHOSEN = appletRefusal('organization_required', 'Choose an organization to run this job in.')

/** The organization that a run belongs to, and that pays for it. Null for a run of somebody who is signed out. */
async function organizationOfRun(root: AppletHostRoot, record: AppletRecord): Promise<AppletResult<string | null>> {
  const { options } = root
  let viewer = await readViewer(root)
  if (viewer.userId === null && options.ensureGuestSession) {
    await startGuestSession(root)
    viewer = await readViewer(root)
  }
  if (viewer.userId === null) return { ok: true, data: null }
  if (viewer.anonymous)
    return viewer.activeOrganizationId ? { ok: true, data: viewer.activeOrganizationId } : NO_WORKSPACE
  if (viewer.organizationIds.includes(record.organizationId)) return { ok: true, data: record.organizationId }
  const chosen = (await options.resolveOrganization?.()) ?? null
  return chosen === null ? NOT_CHOSEN : { ok: true, data: chosen }
}

/** Answers what is thrown as a refusal. */
export const refusing =
  <Given extends readonly unknown[], Data>(work: (...given: Given) => Promise<AppletResult<Data>>) =>
  async (...given: Given): Promise<AppletResult<Data>> => {
    try {
      return await work(...given)
    } catch (failure) {
      return { ok: false, error: hostErrorOf(failure) }
    }
  }

export function hostJobs({ root, appletId, record }: JobHost): JobsChannel {
  const { agents } = root.options
  const keyOf = async (alias: string) => jobKeyOf(root, await record(), alias)

  async function run(request: JobRunRequest, sending?: MessageSending) {
    const applet = await record()
    const organization = await organizationOfRun(root, applet)
    if (!organization.ok) return organization
    const own = {
      ...request,
      key: await jobKeyOf(root, applet, request.key),
      organizationId: organization.data,
      appletId: applet.id,
      surfaceName: request.surfaceName ?? applet.surfaceName,
    }
    return agents.run(own, sending)
  }

  async function listRuns(key: string, ofApplet = appletId): Promise<AppletResult<readonly PastJobRun[]>> {
    const { guest } = await readViewer(root)
    return guest ? { ok: true, data: [] } : agents.listRuns(await keyOf(key), ofApplet)
  }

  return {
    describe: refusing(async (key) => agents.describe(await keyOf(key))),
    run: refusing(run),
    result: refusing((ref) => agents.result(ref)),
    answer: refusing((ref, values) => agents.answer(ref, values)),
    rejoin: refusing((ref) => agents.rejoin(ref)),
    continue: refusing((ref, turn, sending) => agents.continue(ref, turn, sending)),
    hasRequest: refusing((requestId) => agents.hasRequest(requestId)),
    turns: refusing((ref, before) => agents.turns(ref, before)),
    stop: refusing((ref) => agents.stop(ref)),
    createSoft: refusing((job) => agents.createSoft(job)),
    listRuns: refusing(listRuns),
  }
}
