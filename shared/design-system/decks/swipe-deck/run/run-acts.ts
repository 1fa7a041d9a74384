// All that a run does, each piece built on those before it.
import { runAnswering } from './answering'
import { runArrivals } from './arrivals'
import { runBoxes } from './boxes'
import { runCompleting } from './completing'
import { runDirecting } from './directing'
import { runDrafts } from './drafts'
import { runMarking } from './marking'
import type { SharedRun } from './shared-run'
import { runSigns } from './signs'
import { runTakingBack } from './taking-back'
import { runTurning } from './turning'
import { runWalking } from './walking'

/**
 * The order of the calls is fixed by what each piece takes: walking needs turning, and answering
 * needs walking. All pieces get the same run, so they see one state and one set of parts.
 */
export function runActs(run: SharedRun) {
  const signs = runSigns(run)
  const drafts = runDrafts(run)
  const boxes = runBoxes(run)
  const arrivals = runArrivals(run)
  const turning = runTurning(run, signs)
  const walking = runWalking(run, signs, turning)
  const answering = runAnswering(run, { signs, drafts, boxes, arrivals, walking })
  // The pieces are spread into one flat object, where a later method would silently replace an
  // earlier one of the same name. Names must therefore differ between pieces.
  return {
    patch: run.patch,
    ...signs,
    ...drafts,
    ...boxes,
    ...arrivals,
    ...turning,
    ...walking,
    ...answering,
    ...runDirecting(run, { signs, drafts, boxes, turning, walking, answering }),
    ...runCompleting(run, { signs, drafts, boxes, answering }),
    ...runTakingBack(run, signs),
    ...runMarking(run, signs),
  }
}
