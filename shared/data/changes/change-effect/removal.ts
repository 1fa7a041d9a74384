/*
 * Shows a removal in two steps. `stageRemoval` dims the record's elements at once and returns a
 * handle: `cancel` takes the dim off, and `landed` starts the wait after which the rest is hidden
 * and a notice may follow. That notice is skipped when a view or a press has already told of the
 * removal.
 */
import { nap } from '@quendal/kit/nap'
import { toast } from '@quendal/kit/notify'
import { openOutbound } from '@quendal/kit/outbound'
import { settings } from '@quendal/settings'
import type { ChangeReceipt } from '../receipts/receipt'
import { archivedKindOf } from '../record-types'
import type { ChangeEffectHandle } from '../registrations'
import { isAnnouncedElsewhere, noteShownForRun } from './announcements'
import { findRecordElements } from './elements'
import { noteMiss, sayEffectFailed } from './failures'
import { clearState, setState, thoseIn } from './look'
import { notePageRecords, removalSubject } from './snapshot'
import { undoOf } from './undo'

const HIDE_AFTER_MS = 2500
const NOTICE_MS = 10_000

/** On the web site: a page of ours has no archive. */
export function archivedPathOf(recordType: string): string {
  const kind = archivedKindOf(recordType)
  return kind ? `/archive?kind=${encodeURIComponent(kind)}` : '/archive'
}

function announceRemoval(receipt: ChangeReceipt, name: string): void {
  const { gone, record_id, record_type, run_id } = receipt
  // One id for each record lets the notice be dismissed later, when a view announces the whole
  // run.
  const id = `orvek-removed-${record_id}`
  const undo = undoOf(receipt, name)
  toast.info(gone ? 'Deleted' : 'Archived', {
    id,
    description: name,
    duration: NOTICE_MS,
    ...(!gone && {
      cancel: { label: 'Open Archived', onClick: () => openOutbound(settings.web + archivedPathOf(record_type)) },
    }),
    ...(undo && { action: { label: 'Undo', onClick: undo } }),
  })
  if (run_id) noteShownForRun(run_id, () => toast.dismiss(id))
}

/** The record dims at once. Once the page has read again, what is left of it is hidden. */
export function stageRemoval(receipt: ChangeReceipt, announce: boolean): ChangeEffectHandle {
  const elements = findRecordElements(receipt.record_id)
  notePageRecords()
  // The name is read before the page reads again, since the row may be gone by the time of the
  // notice.
  const name = removalSubject(receipt, elements[0])
  setState(elements, 'gone')
  if (elements.length === 0) noteMiss(receipt)

  async function finish() {
    await nap(HIDE_AFTER_MS)
    // The page may have replaced its elements, so they are looked up afresh. Only those still
    // dimmed are hidden; a row drawn anew without the state stays visible.
    setState(thoseIn('gone', findRecordElements(receipt.record_id)), 'removed')
    if (announce && !(await isAnnouncedElsewhere(receipt))) announceRemoval(receipt, name)
  }
  return { landed: () => void finish().catch(sayEffectFailed), cancel: () => clearState(elements) }
}
