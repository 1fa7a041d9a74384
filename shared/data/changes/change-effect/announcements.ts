// A change is announced once. A view that announces a change itself notes it here, and the effect shows no notice.
import { globalSlot } from '@quendal/kit/global-slot'
import type { ChangeReceipt } from '../receipts/receipt'
import { resultWithin } from '../result-within'

const SAID_MS = 60_000
const ANY_PRESS_MS = 1000
const OWN_PRESS_MS = 5000
const SHOWN_BY_RUN_MS = 30_000

type Press = Promise<unknown>

/** By record id: the removals that a view has announced itself. `shown` tells whether its notice could be shown. */
export const removalsSaid = () =>
  globalSlot(
    'quendal.kit.change-effect-removal-said',
    () => new Map<string, { readonly at: number; readonly shown?: Promise<boolean> }>(),
  )

/** By run id: when a view has announced the run's result itself. */
export const runsSaid = () => globalSlot('quendal.kit.change-effect-runs-said', () => new Map<string, number>())

/** The person's presses whose work is under way, with the records that each touches. */
export const presses = () =>
  globalSlot('quendal.kit.change-effect-presses', () => new Map<Press, { readonly ids?: readonly string[] }>())

/** By run id: the notices that the effect has shown. A view that announces the run later takes them back. */
export const shownByRun = () =>
  globalSlot(
    'quendal.kit.change-effect-shown-by-run',
    () => new Map<string, { readonly at: number; retract(): void }[]>(),
  )

const runClaims = () => globalSlot('quendal.kit.change-effect-run-claims', () => new Map<string, Press[]>())

const isRecent = (at: number | undefined) => at !== undefined && Date.now() - at < SAID_MS

export function noteShownForRun(runId: string, retract: () => void): void {
  const now = Date.now()
  const byRun = shownByRun()
  for (const [id, notices] of byRun) {
    const young = notices.filter(({ at }) => now - at <= SHOWN_BY_RUN_MS)
    if (young.length > 0) byRun.set(id, young)
    else byRun.delete(id)
  }
  byRun.set(runId, [...(byRun.get(runId) ?? []), { at: now, retract }])
}

async function removalWasSaid(recordId: string): Promise<boolean> {
  const said = removalsSaid().get(recordId)
  if (!said || !isRecent(said.at)) return false
  // A notice that failed to show has told nobody.
  return (
    !said.shown ||
    resultWithin(
      OWN_PRESS_MS,
      said.shown.catch(() => false),
      false,
    )
  )
}

/** A press that changes one record of a run may announce the run's other records too, so these wait for it. */
function claim(runId: string, claimers: Press[]): void {
  runClaims().set(runId, claimers)
  void Promise.allSettled(claimers).then(() => runClaims().get(runId) === claimers && runClaims().delete(runId))
}

async function runWasSaid({ run_id: runId, record_id }: ChangeReceipt): Promise<boolean> {
  if (!runId) return false
  const wasSaid = () => isRecent(runsSaid().get(runId))
  const settled = (waitedFor: Press[], ms: number) => resultWithin(ms, Promise.allSettled(waitedFor), null)
  if (wasSaid()) return true

  const touching = [...presses()].filter(([, { ids }]) => ids?.includes(record_id)).map(([press]) => press)
  if (touching.length > 0) claim(runId, touching)
  const started = Date.now()
  if (!runClaims().has(runId)) await settled([...presses().keys()], ANY_PRESS_MS)
  const claims = runClaims().get(runId)
  if (claims && !wasSaid()) await settled(claims, OWN_PRESS_MS - (Date.now() - started))
  return wasSaid()
}

export async function isAnnouncedElsewhere(receipt: ChangeReceipt): Promise<boolean> {
  return (await Promise.all([removalWasSaid(receipt.record_id), runWasSaid(receipt)])).includes(true)
}
