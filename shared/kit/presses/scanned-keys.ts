import { isEditableElement } from '../editable'
import { globalSlot } from '../global-slot'
import { madeAtOf } from './double-press'

/** A barcode scanner types a character every few milliseconds, and then Enter. No hand is as fast. */
const SCANNED_WITHIN_MS = 25

/** By then the page has heard of the next character, too. */
const KNOWN_AFTER_MS = 50

const latest = globalSlot('quendal.kit.scanned-keys', () => {
  const state = {
    madeAt: Number.NEGATIVE_INFINITY,
    charactersInRow: 0,
    endsScan: false,
    /** What the latest character does, if it was typed by hand. */
    meant: [] as (() => void)[],
  }
  if (typeof document === 'undefined') return state
  const note = (event: KeyboardEvent) => {
    const { key, repeat, ctrlKey, metaKey, altKey } = event
    // A component's field is within it.
    const [target] = event.composedPath()
    // Capital letters bring it along.
    if (key === 'Shift') return
    const madeAt = madeAtOf(event)
    const before = !repeat && madeAt - state.madeAt <= SCANNED_WITHIN_MS ? state.charactersInRow : 0
    const isCharacter = key?.length === 1 && !ctrlKey && !metaKey && !altKey
    const endsScan = before > 1 && !isCharacter
    Object.assign(state, { madeAt, charactersInRow: isCharacter ? before + 1 : 0, endsScan })
    if (isKeyScanned()) state.meant = []
    else doMeant()
    if (before < 2 || (key !== 'Enter' && key !== ' ')) return
    // Whoever scans a parcel doesn't mean the button, the answer or the row of a menu that has the keyboard.
    if (!isEditableElement(target)) event.preventDefault()
    // In a search, the next code takes the place of this one.
    else if (key === 'Enter' && target instanceof HTMLInputElement && target.type === 'search') target.select()
  }
  document.addEventListener('keydown', note, true)
  return state
})

/** Whether the latest key is the one with which a scanner ends a code. Some send a Tab. */
export const endsScan = (): boolean => latest.endsScan

const isKeyScanned = (): boolean => latest.charactersInRow > 1

function doMeant(): void {
  for (const does of latest.meant.splice(0)) does()
}

/**
 * Does what the latest key is for, unless a scanner types it. Of a single character, that is known only once no other one has
 * followed at once.
 */
export function unlessScanned(does: () => void): void {
  if (latest.charactersInRow === 0) does()
  else if (!isKeyScanned()) {
    latest.meant.push(does)
    setTimeout(() => latest.meant.includes(does) && doMeant(), KNOWN_AFTER_MS)
  }
}
