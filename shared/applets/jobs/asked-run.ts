// The page may be left between a run's request and the first answer to it. The run goes on all the same, and is paid for.
// So it is kept from before it is asked for, under the id that its conversation will have.
import { nap } from '@quendal/kit/nap'
import { stableJson } from '@quendal/kit/stable-json'
import {
  type AppletResult,
  appletRefusal,
  type IntoTarget,
  type JobRunRef,
  type JobRunRequest,
  type JobsChannel,
  type KeptJobRun,
} from '../contract'
import { thrownAsRefusal } from './run-follower'

interface KeepPlace {
  read(): Promise<KeptJobRun | null | undefined>
  /** Never rejects: a run that can't be kept is run all the same. */
  write(run: KeptJobRun): Promise<void>
}

/** A request that was sent just before the page was left may reach the service after the next page has begun. */
const LOOK_DELAYS_MS = [0, 1000, 2000]

const UNCONFIRMED = appletRefusal(
  'send_unconfirmed',
  "We couldn't reach the service. If this has begun, trying again won't run it twice.",
  { retryable: true },
)

interface StartedRun {
  readonly ref: JobRunRef
  /** It had begun before, so its events don't come by themselves. */
  readonly mayRejoin: boolean
}

/** Whether nobody knows yet under which id the service has the run, or that it has it. */
export const isOnlyAsked = ({ requestId }: KeptJobRun): boolean => requestId === ''

/** Whoever asks for the same again, since nobody knew whether the service has it, gets the run that they have paid for. */
export async function startKeptRun(
  intelligence: JobsChannel,
  request: JobRunRequest,
  into: IntoTarget | undefined,
  place: KeepPlace,
): Promise<AppletResult<StartedRun>> {
  const conversationId = crypto.randomUUID()
  const asked: KeptJobRun = { requestId: '', conversationId, mandateKey: request.key, ...(into && { into }) }
  const unconfirmed = stableJson([request, into && [into.source, into.id, into.field]])
  const before = await place.read().catch(() => undefined)
  if (before && isOnlyAsked(before) && !before.done && before.unconfirmed === unconfirmed) {
    const run = await lookForAskedRun(intelligence, before, request.appletId)
    const { requestId, mandateKey } = run
    const ref = { requestId, conversationId: run.conversationId, mandateKey }
    if (!run.done) return isOnlyAsked(run) ? UNCONFIRMED : { ok: true, data: { ref, mayRejoin: true } }
  }
  await place.write(asked)
  const started = await intelligence.run({ ...request, conversationId }).catch(thrownAsRefusal)
  if (started.ok) return { ok: true, data: { ref: started.data, mayRejoin: false } }
  if (started.error.code === UNCONFIRMED.error.code) {
    await place.write({ ...asked, unconfirmed })
    return UNCONFIRMED
  }
  // After a lost connection the service may have the run, which the next page then finds.
  if (!started.error.retryable) await place.write(before ?? { ...asked, done: true })
  return started
}

/**
 * The run that was asked for before the page was left, as far as it is known by now: under its id, or done when the service
 * does not have it. Without a network it stays as it is.
 */
export async function lookForAskedRun(
  intelligence: JobsChannel,
  asked: KeptJobRun,
  appletId: string | undefined,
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
