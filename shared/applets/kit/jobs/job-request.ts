import { resultWithin } from '@quendal/data/changes/result-within'
import type { AppletRecord, AppletResult, JobRunRequest } from '../../contract'
import { fitJobInputs } from '../../jobs/fit-job-inputs'
import { refusalOfOutdated } from '../../jobs/outdated-press'
import type { FrameCore } from '../frame/context'
import { describeQuery, jobOf, noSuchJob, readRecord } from '../frame/queries'

/** The run does without its job's description then. */
const DESCRIBED_WITHIN_MS = 30_000

/** What starts a run of the job, for this person and this applet. */
export async function jobRequestFor(
  frame: Pick<FrameCore, 'channel' | 'queryClient'>,
  alias: string,
  variables?: Readonly<Record<string, unknown>>,
  userInput?: string,
): Promise<AppletResult<{ readonly record: AppletRecord; readonly request: JobRunRequest }>> {
  const { channel, queryClient } = frame
  const pressedAt = Date.now()
  const record = await readRecord(frame)
  const job = jobOf(record.mandates, alias)
  if (!job) return noSuchJob(alias)
  const described = queryClient.fetchQuery(describeQuery(channel, job.key)).catch(() => null)
  const [viewer, description] = await Promise.all([
    channel.viewer(),
    // The cache tries again only where the page is seen. Whoever looks elsewhere would have the run begin when they come back.
    resultWithin(DESCRIBED_WITHIN_MS, described, null),
  ])
  const outdated = refusalOfOutdated(pressedAt)
  if (outdated) return outdated
  const inputs = fitJobInputs(variables, userInput, description)
  if (!inputs.ok) return inputs
  const request = {
    key: job.key,
    organizationId: viewer.activeOrganizationId,
    appletId: record.id,
    surfaceName: record.surfaceName,
    ...inputs.data,
  }
  return { ok: true, data: { record, request } }
}
