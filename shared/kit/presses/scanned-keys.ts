import { isEditableElement } from '../editable'
import { globalSlot } from '../global-slot'
import { madeAtOf } from './double-press'

/** A barcode scanner types a character every few milliseconds, and then Enter. No hand is as fast. */
const SCANNED_WITHIN_MS = 25

const latest = globalSlot('quendal.kit.scanned-keys', () => {
  const state = { madeAt: Number.NEGATIVE_INFINITY, charactersInRow: 0, codes: 0 }
  if (typeof document === 'undefined') return state
  const note = (event: KeyboardEvent) => {
    const { key, target, repeat } = event
    // Capital letters bring it along.
    if (key === 'Shift') return
    const madeAt = madeAtOf(event)
    const before = !repeat && madeAt - state.madeAt <= SCANNED_WITHIN_MS ? state.charactersInRow : 0
    Object.assign(state, { madeAt, charactersInRow: key?.length === 1 ? before + 1 : 0 })
    if (state.charactersInRow === 2) state.codes++
    if (key !== 'Enter' || before < 2) return
    // Whoever scans a parcel doesn't mean the button, the answer or the row of a menu that has the keyboard.
    if (!isEditableElement(target)) event.preventDefault()
    // In a search, the next code takes the place of this one.
    else if (target instanceof HTMLInputElement && target.type === 'search') target.select()
  }
  document.addEventListener('keydown', note, true)
  return state
})

/** Whether the latest key belongs to a code that a scanner types. Ask it where a single character does something. */
export const isKeyScanned = (): boolean => latest.charactersInRow > 1

/**
 * Does what the key stands for. A single character may be the first of a code, so it waits until the second would have come. That
 * is too short to be felt.
 */
export function unlessScanned(key: string, does: () => void): void {
  const { codes } = latest
  if (key.length > 1) does()
  else setTimeout(() => codes === latest.codes && does(), SCANNED_WITHIN_MS)
}
