import { type DeadClickSlot, deadClickSlot } from '../press/dead-click'
import { runNotingHandOff } from './hand-off'
import { recordPopupTriggers } from './popup-triggers'
import { watch } from './watch'

type Reporter = NonNullable<DeadClickSlot['reporter']>

/** The reporter hears once of each control whose press did nothing that a person could notice. The latest one holds. */
export function registerDeadClickReporter(reporter: Reporter): () => void {
  const slot = deadClickSlot()
  Object.assign(slot, { reporter, watch, runNotingHandOff })
  const stopRecording = recordPopupTriggers()
  return () => {
    stopRecording()
    if (slot.reporter === reporter) slot.reporter = null
  }
}
