// The page may be left between a run's request and the first answer to it. The run goes on all the same, and is paid for.
// So it is kept from before it is asked for, under the id that its conversation will have.
import { lockedWindows } from '@quendal/agents-ui/kept-words/open-windows'
import { nap } from '@quendal/kit/nap'
import { stableJson } from '@quendal/kit/stable-json'
import { ageOf } from '@quendal/kit/time-since'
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
import { thisWindow } from './this-window'

interface KeepPlace {
  read(): Promise<KeptJobRun | null | undefined>
  /** Never rejects: a run that can't be kept is run all the same. */
  write(run: KeptJobRun): Promise<void>
}

/** A request that was sent just before the page was left may reach the service after the next page has begun. */
const LOOK_DELAYS_MS = [0, 1000, 2000]

/** On the next day the same press is meant anew: the answer of the day before would pass for today's. */
const SAME_PRESS_MS = 12 * 60 * 60 * 1000

const UNCONFIRMED = appletRefusal(
  'send_unconfirmed',
  "We couldn't reach the service. If this has begun, trying again won't run it twice.",
  { retryable: true },
)

const unconfirmedRuns = new WeakMap<JobsChannel, Map<string, KeptJobRun>>()

/** The runs of this page that nobody knows the service to have, by what was asked for. A place keeps only its latest run. */
function unconfirmedIn(intelligence: JobsChannel): Map<string, KeptJobRun> {
  const runs = unconfirmedRuns.get(intelligence) ?? new Map<string, KeptJobRun>()
  unconfirmedRuns.set(intelligence, runs)
  return runs
}

export interface StartedRun {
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
  const { key: mandateKey, variables, userInput } = request
  const given = { variables, userInput }
  const run: KeptJobRun = { requestId: '', conversationId, mandateKey, given, ...(into && { into }) }
  const unconfirmed = stableJson([request, into && [into.source, into.id, into.field]])
  const before = await place.read().catch(() => undefined)
  const same = before?.unconfirmed === unconfirmed ? before : unconfirmedIn(intelligence).get(unconfirmed)
  if (same && isOnlyAsked(same) && !same.done && ageOf(same.at ?? Date.now()) < SAME_PRESS_MS) {
    const found = await lookForAskedRun(intelligence, same, request.appletId)
    const ref = { requestId: found.requestId, conversationId: found.conversationId, mandateKey }
    if (!found.done) return isOnlyAsked(found) ? UNCONFIRMED : { ok: true, data: { ref, mayRejoin: true } }
  }
  let asked: KeptJobRun = { ...run, unconfirmed, at: Date.now() }
  await place.write(asked)
  const onSent = (requestId: string) => {
    asked = { ...asked, asked: requestId }
    void place.write({ ...asked, window: thisWindow() })
  }
  const started = await intelligence.run({ ...request, conversationId }, { onSent }).catch(thrownAsRefusal)
  if (started.ok) return { ok: true, data: { ref: started.data, mayRejoin: false } }
  if (started.error.code === UNCONFIRMED.error.code) {
    unconfirmedIn(intelligence).set(unconfirmed, asked)
    await place.write(asked)
    return UNCONFIRMED
  }
  // After a lost connection the service may have the run, which the next page then finds.
  await place.write(started.error.retryable ? run : (before ?? { ...run, done: true }))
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
  const settled = (outcome: Partial<KeptJobRun>) => {
    unconfirmedIn(intelligence).delete(asked.unconfirmed ?? '')
    return { ...asked, ...outcome }
  }
  const { asked: requestId, window } = asked
  /** Where the service doesn't have the request, this also calls it off: the network may still bring it. */
  async function lookForRequest(id: string): Promise<KeptJobRun> {
    const has = await intelligence.hasRequest(id).catch(thrownAsRefusal)
    return has.ok ? settled(has.data ? { requestId: id } : { done: true }) : asked
  }
  if (requestId && !window) return lookForRequest(requestId)
  let isKnown = false
  for (const delay of LOOK_DELAYS_MS) {
    await nap(delay)
    const listed = await intelligence.listRuns(asked.mandateKey, appletId).catch(thrownAsRefusal)
    const found = listed.ok && listed.data.find(({ ref }) => ref.conversationId === asked.conversationId)
    if (found) return settled({ requestId: found.ref.requestId })
    isKnown = listed.ok
  }
  // Where somebody still waits for the service to take it, here or in another window, nobody else may call it off.
  if (requestId && window) return (await lockedWindows.isOpen(window)) ? asked : lookForRequest(requestId)
  return isKnown ? settled({ done: true }) : asked
}
