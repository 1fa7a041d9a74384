/*
 * Supplies the Undo of a removal and carries it out through a function registered on the global
 * object. When the run has been taken back, its id joins a capped list kept in a global slot and
 * in localStorage, and the removal goes back through the change listener as a creation, so that
 * views read the record again. If taking back fails, neither step runs and an error notice names
 * the record.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { toast } from '@quendal/kit/notify'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { ChangeReceipt } from '../receipts/receipt'
import { listenerState } from '../registrations'
import { findRecordElements } from './elements'
import { clearState, thoseIn } from './look'

/** Takes back what an agent's run has written. It has failed when it throws or returns `{ ok: false }`. */
export type RunUndo = (runId: string) => Promise<unknown>

const RUN_UNDO = Symbol.for('quendal.kit.change-effect-run-undo')
const UNDONE_KEY = 'quendal.change-effect.undone-runs'
const UNDONE_MAX = 300

/** Notices offer Undo only after this was called. */
export const registerRunUndo = (undo: RunUndo | undefined) => void Reflect.set(globalThis, RUN_UNDO, undo)

function registeredUndo(): RunUndo | undefined {
  const undo: unknown = Reflect.get(globalThis, RUN_UNDO)
  return typeof undo === 'function' ? (undo as RunUndo) : undefined
}

function noteUndone(runId: string): void {
  const undone = globalSlot<string[]>('quendal.kit.change-effect-undone-runs', () => [])
  const storage = pageStorage('localStorage')
  // Other pages of the profile write the same list.
  const stored = storedJson(storage, UNDONE_KEY)
  // Filtering the id out here and appending it below moves a run that is already listed to the
  // newest end.
  const known = [...(Array.isArray(stored) ? stored : []), ...undone].filter(
    (id) => typeof id === 'string' && id !== runId,
  )
  // The slot's own array is changed in place. With 300 other ids known, adding one makes 301 and
  // the oldest leaves.
  undone.splice(0, undone.length, ...[...new Set(known), runId].slice(-UNDONE_MAX))
  try {
    storage?.setItem(UNDONE_KEY, JSON.stringify(undone))
  } catch (failure) {
    console.warn('change-effect: an undone run could not be kept past this page', failure)
  }
}

async function showAgain(removal: ChangeReceipt, runId: string): Promise<void> {
  const { record_id } = removal
  clearState(thoseIn('removed', findRecordElements(record_id)))
  const { receive } = listenerState()
  try {
    if (!receive) throw new Error('The change listener has not loaded.')
    // Run `r7` and record `a` give the write id `undo:r7:a`, which sets this receipt apart from
    // the removal it is copied from.
    await receive({ ...removal, operation: 'created', gone: false, write_id: `undo:${runId}:${record_id}` })
  } catch (failure) {
    console.error('change-effect: the page could not be read again after an Undo', failure)
  }
}

/** The Undo of a removal; nothing where none can be offered. `name` is the record's. */
export function undoOf(removal: ChangeReceipt, name: string): (() => Promise<void>) | undefined {
  const { run_id: runId, gone } = removal
  const undo = registeredUndo()
  if (gone || !runId || !undo) return undefined
  return async () => {
    try {
      const answer = await undo(runId)
      if (fieldOf(answer, 'ok') === false) throw new Error('The Undo was refused.', { cause: answer })
    } catch (failure) {
      console.error("change-effect: the Undo of an agent's change failed", failure)
      toast.error('Undo failed', { description: name })
      return
    }
    noteUndone(runId)
    // By now the run is taken back. An error from `receive` is logged inside this call and does
    // not bring up the failure notice.
    await showAgain(removal, runId)
  }
}
