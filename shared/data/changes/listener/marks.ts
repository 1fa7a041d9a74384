// Which records somebody else has changed, and which of their fields.

import { onPersonChange } from '@quendal/auth/custody/person-change'
import { listen } from '@quendal/kit/listeners'
import { ageOf } from '@quendal/kit/time-since'
import { remember } from '../../remember'
import { columnTitle } from '../page'
import { type ChangeReceipt, receiptFields } from '../receipts/receipt'
import { type ChangeMark, listenerState, tellChanged } from '../registrations'
import { withGenericEffect } from './generic-effect'

export const OWN_ECHO_MS = 15_000
export const MARKS_MAX = 50

const ownWrites = new Map<string, number>()
const notedFields = new Map<string, { readonly keys: readonly string[]; readonly at: number }>()

const isFresh = (at: number | undefined) => at !== undefined && ageOf(at) < OWN_ECHO_MS
const isOwnEcho = (recordId: string) => isFresh(ownWrites.get(recordId))

export const changeMarks = () => listenerState().marks

export const subscribeChangeMarks = (listener: () => void) => listen(listenerState().markListeners, listener)

function setMarks(marks: readonly ChangeMark[]): void {
  const state = listenerState()
  state.marks = marks.slice(-MARKS_MAX)
  tellChanged(state.markListeners, 'marks', 'the marks are set all the same')
}

onPersonChange(() => {
  ownWrites.clear()
  notedFields.clear()
  setMarks([])
})

/** With a write id, only the mark of that write leaves. */
export function clearChangeMark(recordId: string, writeId?: string): void {
  const isCleared = ({ record_id, write_id }: ChangeReceipt) =>
    record_id === recordId && (writeId === undefined || write_id === writeId)
  const kept = changeMarks().filter(({ receipt }) => !isCleared(receipt))
  if (kept.length < changeMarks().length) setMarks(kept)
}

/** Notes a write of this page. For a while, news of the record is taken for news of that write and makes no mark. */
export function noteOwnWrite(recordId: string): void {
  remember(ownWrites, recordId, Date.now())
  clearChangeMark(recordId)
}

function notedKeysOf(recordId: string): readonly string[] {
  const noted = notedFields.get(recordId)
  return noted && isFresh(noted.at) ? noted.keys : []
}

function withNotedFields(receipt: ChangeReceipt): ChangeReceipt {
  const named = receiptFields(receipt).map(({ key }) => key)
  const added = notedKeysOf(receipt.record_id).filter((key) => !named.includes(key))
  if (added.length === 0) return receipt
  const own = Array.isArray(receipt.detail?.fields) ? receipt.detail.fields.filter(Boolean) : []
  const fields = [...own, ...added.map((key) => ({ key, label: columnTitle(key) }))]
  return { ...receipt, detail: { ...receipt.detail, fields } }
}

function tintCells(recordId: string, keys: readonly string[]): void {
  if (keys.length > 0) withGenericEffect((effect) => effect.tintChangedCells(recordId, keys))
}

/** Each receipt becomes the one mark of its record, unless that was just written here. */
export function markChanges(receipts: readonly ChangeReceipt[]): void {
  const foreign = receipts.filter(({ record_id }) => !isOwnEcho(record_id))
  const byRecord = new Map(foreign.map((receipt) => [receipt.record_id, receipt]))
  if (byRecord.size === 0) return
  const at = Date.now()
  setMarks([
    ...changeMarks().filter(({ receipt }) => !byRecord.has(receipt.record_id)),
    ...[...byRecord.values()].map((receipt) => ({ receipt: withNotedFields(receipt), at })),
  ])
  for (const recordId of byRecord.keys()) tintCells(recordId, notedKeysOf(recordId))
}

/** A view has read a row again and found these fields changed. They join its mark, whichever of the two comes first. */
export function noteChangedFields(recordId: string, fieldKeys: readonly string[]): void {
  if (!recordId || fieldKeys.length === 0 || isOwnEcho(recordId)) return
  remember(notedFields, recordId, { keys: [...new Set([...notedKeysOf(recordId), ...fieldKeys])], at: Date.now() })
  const mark = changeMarks().find(({ receipt, at }) => receipt.record_id === recordId && isFresh(at))
  if (!mark) return
  const receipt = withNotedFields(mark.receipt)
  if (receipt !== mark.receipt) setMarks(changeMarks().map((held) => (held === mark ? { ...mark, receipt } : held)))
  tintCells(recordId, fieldKeys)
}
