/*
 * Shows on the page that a record was created or changed. Staging looks for the record before the
 * re-read and returns a handle. Landing waits for the redraw, then tints cells or whole elements;
 * if the record is not found, changed parts of its own page or a notice can stand in. Two further
 * entry points tint named cells after a redraw and point at a record that was not read again.
 */
import { toast } from '@quendal/kit/notify'
import { isPage } from '../page'
import { type ChangeReceipt, receiptFields } from '../receipts/receipt'
import type { ChangeEffectHandle } from '../registrations'
import { isAnnouncedElsewhere } from './announcements'
import { addressNames, cellsOf, findRecordElements } from './elements'
import { noteMiss, sayEffectFailed } from './failures'
import { setState } from './look'
import { afterRedraw, nextChangesOfMainArea, nextFrame, whenShown } from './waits'

const ADDED_NOTICE_MS = 4000
const CELLS_WAIT_MS = 400

function tintRecord(receipt: ChangeReceipt, found: readonly Element[], wasShown: boolean): void {
  // The frame waited for before this call may have replaced the elements, so they are looked up
  // anew; the earlier ones serve when that finds none.
  const again = findRecordElements(receipt.record_id)
  const elements = again.length > 0 ? again : found
  // Field keys count for an update of a record that was already on the page. Otherwise the list
  // stays empty.
  const keys = wasShown && receipt.operation === 'updated' ? receiptFields(receipt).map(({ key }) => key) : []
  const cells = cellsOf(elements, keys)
  if (cells.length > 0) setState(cells, 'cell')
  else setState(elements, wasShown ? 'tint' : 'new')
}

const announceAddition = ({ detail, label, record_id }: ChangeReceipt) =>
  toast.info(detail?.change === 'restored' ? 'Restored' : 'Added', {
    id: `orvek-added-${record_id}`,
    description: label,
    duration: ADDED_NOTICE_MS,
  })

/** A created or changed record is tinted once the page has drawn it. */
export function stageTint(receipt: ChangeReceipt): ChangeEffectHandle {
  const { record_id: id, operation } = receipt
  // This has to be read while staging: after the re-read, a new row could not be told from one
  // that was there before.
  const wasShown = findRecordElements(id).length > 0
  const isItsOwnPage = !wasShown && operation === 'updated' && addressNames(id)
  let isCancelled = false

  async function show() {
    const found = isItsOwnPage ? findRecordElements(id) : await (wasShown ? afterRedraw(id) : whenShown(id))
    if (isCancelled) return
    if (found.length > 0) {
      await nextFrame()
      return tintRecord(receipt, found, wasShown)
    }
    const changed = isItsOwnPage ? await nextChangesOfMainArea() : []
    if (changed.length > 0) return setState(changed, 'tint')

    noteMiss(receipt)
    const isNews = operation === 'created' && !wasShown && receipt.label
    // A cancel can arrive while the announcement check is pending, so the flag is read again after
    // it.
    if (isNews && !(await isAnnouncedElsewhere(receipt)) && !isCancelled) announceAddition(receipt)
  }
  return {
    landed: () => void show().catch(sayEffectFailed),
    cancel() {
      isCancelled = true
    },
  }
}

/** Tints the cells of these fields once the record's rows have been drawn again. */
export function tintChangedCells(recordId: string, fieldKeys: readonly string[]): void {
  if (!recordId || fieldKeys.length === 0 || !isPage()) return
  afterRedraw(recordId, CELLS_WAIT_MS)
    .then(nextFrame)
    .then(() => setState(cellsOf(findRecordElements(recordId), fieldKeys), 'cell'))
    .catch((failure) =>
      console.error('change-listener: could not tint the changed cells; the page still updates', failure),
    )
}

/** Points at a change that the page did not read again. */
export function pointAtStaleRecord({ record_id }: ChangeReceipt): void {
  try {
    if (isPage()) setState(findRecordElements(record_id), 'tint')
  } catch (failure) {
    console.error('change-listener: could not point at the changed record', failure)
  }
}
