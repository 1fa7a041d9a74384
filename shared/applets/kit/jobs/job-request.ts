import type { AppletRecord, AppletResult, JobRunRequest } from '../../contract'
import { fitJobInputs } from '../../jobs/fit-job-inputs'
import type { FrameCore } from '../frame/context'
import { describeQuery, jobOf, noSuchJob, readRecord } from '../frame/queries'

/** What starts a run of the job, for this person and this applet. */
export async function jobRequestFor(
  frame: Pick<FrameCore, 'channel' | 'queryClient'>,
  alias: string,
  variables?: Readonly<Record<string, unknown>>,
  userInput?: string,
): Promise<AppletResult<{ readonly record: AppletRecord; readonly request: JobRunRequest }>> {
  const { channel, queryClient } = frame
  const record = await readRecord(frame)
  const job = jobOf(record.mandates, alias)
  if (!job) return noSuchJob(alias)
  const [viewer, description] = await Promise.all([
    channel.viewer(),
    queryClient.fetchQuery(describeQuery(channel, job.key)).catch(() => null),
  ])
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
