import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useState } from 'react'

export interface ListKeysOptions {
  /** Their ids, which stay the same when others come. That of a row that adds is the empty text. */
  readonly rows: readonly string[]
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
const START: { readonly row?: string; readonly movedByKeys: boolean } = { movedByKeys: false }

/** The keyboard of a list whose search field keeps the focus. */
export function useListKeys(options: ListKeysOptions) {
  const { rows, resetOn, onPick, onNothing, onClose, onFinish, onBackspaceEmpty, searchEmpty } = options
  const [kept, setKept] = useState({ ...START, resetOn })
  // Compared while drawing: by an effect, the old row would be picked by an Enter that follows a letter at once.
  const { row, movedByKeys } = Object.is(kept.resetOn, resetOn) ? kept : START
  const highlight = rows.length === 0 ? NO_ROW : Math.max(row === undefined ? 0 : rows.indexOf(row), 0)
  const lit = rows[highlight]
  // Rows that come later must not slip under an Enter that was meant for this one.
  if (lit && lit !== row) setKept({ row: lit, movedByKeys, resetOn })

  function move(step: 1 | -1): void {
    const next = rows.at((highlight + step) % rows.length)
    if (next !== undefined) setKept({ row: next, movedByKeys: true, resetOn })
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
    setHighlight: (next: number) => setKept({ row: rows[next], movedByKeys, resetOn }),
    onKeyDown,
  }
}
