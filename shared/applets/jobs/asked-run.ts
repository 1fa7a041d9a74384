// The page may be left between a run's request and the first answer to it. The run goes on all the same, and is paid for.
// So it is kept from before it is asked for, under the id that its conversation will have.
import { nap } from '@quendal/kit/nap'
import type { AppletResult, IntoTarget, JobRunRef, JobRunRequest, JobsChannel, KeptJobRun } from '../contract'
import { thrownAsRefusal } from './run-follower'

interface KeepPlace {
  read(): Promise<KeptJobRun | null | undefined>
  /** Never rejects: a run that can't be kept is run all the same. */
  write(run: KeptJobRun): Promise<void>
}

/** A request that was sent just before the page was left may reach the service after the next page has begun. */
const LOOK_DELAYS_MS = [0, 1000, 2000]

/** Whether nobody knows yet under which id the service has the run, or that it has it. */
export const isOnlyAsked = ({ requestId }: KeptJobRun): boolean => requestId === ''

export async function startKeptRun(
  intelligence: JobsChannel,
  request: JobRunRequest,
  into: IntoTarget | undefined,
  place: KeepPlace,
): Promise<AppletResult<JobRunRef>> {
  const conversationId = crypto.randomUUID()
  const asked: KeptJobRun = { requestId: '', conversationId, mandateKey: request.key, ...(into && { into }) }
  const before = await place.read().catch(() => undefined)
  await place.write(asked)
  const started = await intelligence.run({ ...request, conversationId }).catch(thrownAsRefusal)
  // After a lost connection the service may have the run, which the next page then finds.
  if (!started.ok && !started.error.retryable) await place.write(before ?? { ...asked, done: true })
  return started
}

/**
 * The run that was asked for before the page was left, as far as it is known by now: under its id, or done when the service
 * does not have it. Without a network it stays as it is.
 */
export async function lookForAskedRun(
  intelligence: JobsChannel,
  asked: KeptJobRun,
  appletId: string,
): Promise<KeptJobRun> {
  let isKnown = false
  for (const delay of LOOK_DELAYS_MS) {
    await nap(delay)
    const listed = await intelligence.listRuns(asked.mandateKey, appletId).catch(thrownAsRefusal)
    const found = listed.ok && listed.data.find(({ ref }) => ref.conversationId === asked.conversationId)
    if (found) return { ...asked, requestId: found.ref.requestId }
    isKnown = listed.ok
  }
  return isKnown ? { ...asked, done: true } : asked
}
