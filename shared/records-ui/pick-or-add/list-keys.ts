import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useState } from 'react'

export interface ListKeysOptions {
  /** How many rows there are. */
  readonly count: number
  /** The highlight goes back to the first row whenever this changes. */
  readonly resetOn: unknown
  onPick(index: number): void
  /** Called by Enter when there is no row. */
  onNothing?(): void
  onClose(): void
  /** Called by Enter before anything was typed or highlighted: the choice of several is complete. */
  onFinish?: () => void
  onBackspaceEmpty?: () => void
  readonly searchEmpty: boolean
}

/**
 * Only the first press of a held key counts. Otherwise Enter would pick and unpick in turn, and Backspace would go on
 * from the search text to what is chosen.
 */
const ONCE_A_PRESS = ['Enter', 'Backspace']

const NO_ROW = -1
const START = { index: 0, movedByKeys: false }

/** The keyboard of a list whose search field keeps the focus. */
export function useListKeys(options: ListKeysOptions) {
  const { count, resetOn, onPick, onNothing, onClose, onFinish, onBackspaceEmpty, searchEmpty } = options
  const [kept, setKept] = useState({ ...START, resetOn })
  // Compared while drawing: by an effect, the old row would be picked by an Enter that follows a letter at once.
  const { index, movedByKeys } = Object.is(kept.resetOn, resetOn) ? kept : START
  const highlight = count === 0 ? NO_ROW : Math.min(index, count - 1)

  function move(step: 1 | -1): void {
    if (count > 0) setKept({ index: (highlight + step + count) % count, movedByKeys: true, resetOn })
  }

  function enter(): void {
    if (onFinish && searchEmpty && !movedByKeys) onFinish()
    else if (highlight === NO_ROW) onNothing?.()
    else onPick(highlight)
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (event.key === 'Tab') return
    event.stopPropagation()
    if (isImeKey(event)) return
    const work = {
      ArrowDown: () => move(1),
      ArrowUp: () => move(-1),
      Enter: enter,
      Escape: onClose,
      Backspace: searchEmpty ? onBackspaceEmpty : undefined,
    }[event.key]
    if (!work) return
    event.preventDefault()
    if (!event.repeat || !ONCE_A_PRESS.includes(event.key)) work()
  }

  return {
    /** -1 without any row. */
    highlight,
    setHighlight: (next: number) => setKept({ index: next, movedByKeys, resetOn }),
    onKeyDown,
  }
}
