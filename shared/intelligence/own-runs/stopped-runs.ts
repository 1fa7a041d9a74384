/*
 * Remembers for an hour which runs a person has stopped, both in localStorage and in a map of this
 * page. `stopsAt` merges the two; `markStopped` writes the merged list back, and `wasStopped`
 * looks ids up in it. The map lets a stop count on this page even when storing it throws.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'

const KEY = 'orvek.chat.stopped-runs'
const STOPPED_RUNS_KEPT = 200
const STOPPED_RUN_LIFE_MS = 3_600_000

interface Stop {
  readonly id: string
  readonly at: number
}

/** The page's own stops, which count even when they cannot be stored. */
const ownStops = () => globalSlot<Map<string, number>>('quendal.intelligence.stopped-runs', () => new Map())

/**
 * Stored entries are checked one by one, so a malformed one doesn't cost the others.
 */
const isStop = (entry: unknown): entry is Stop =>
  isRecord(entry) && typeof entry.id === 'string' && isFiniteNumber(entry.at)

/** The stops of the last hour, each run once. */
function stopsAt(now: number): Stop[] {
  const stored = storedJson(pageStorage('localStorage'), KEY)
  const own = Array.from(ownStops(), ([id, at]) => ({ id, at }))
  const latest = new Map<string, number>()
  for (const { id, at } of [...(Array.isArray(stored) ? stored.filter(isStop) : []), ...own]) {
    // The latest time wins, whichever source it is from: 0 from storage and 60000 from the page
    // give 60000.
    latest.set(id, Math.max(at, latest.get(id) ?? at))
  }
  return Array.from(latest, ([id, at]) => ({ id, at })).filter(({ at }) => now - at < STOPPED_RUN_LIFE_MS)
}

/** Remembers for an hour that a person has stopped the run, also over a reload. */
export function markStopped(runId: string, at = Date.now()): void {
  if (runId === '') return
  // The run's earlier stop is taken out and the new one goes last, so that cutting the list to 200
  // drops from the front and can't lose it.
  const others = stopsAt(at).filter(({ id }) => id !== runId)
  const own = ownStops()
  for (const [id, stoppedAt] of own) if (at - stoppedAt >= STOPPED_RUN_LIFE_MS) own.delete(id)
  // Set before the storage is tried, since that may throw.
  own.set(runId, at)
  try {
    const stops = [...others, { id: runId, at }].slice(-STOPPED_RUNS_KEPT)
    pageStorage('localStorage')?.setItem(KEY, JSON.stringify(stops))
  } catch (failure) {
    console.error('[stopped-runs] could not keep this Stop past a reload; this page still remembers it.', failure)
  }
}

export function wasStopped(runIds: string | readonly string[], now = Date.now()): boolean {
  const asked = [runIds].flat().filter((id) => id !== '')
  return asked.length > 0 && stopsAt(now).some(({ id }) => asked.includes(id))
}
