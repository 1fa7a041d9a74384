/*
 * Maps keys to actions on the selected tiles: asking for a side's answer, selecting, and undo. The
 * sides are tried before the fixed letters, so an answer that uses A or Z takes that key, except
 * in a command press.
 */
import { isKeyOf } from '../item-facts'
import { type ListKey, useListKeys } from '../use-list-keys'
import type { ProposalDeckProps, SideName } from './props'
import type { Tiles } from './use-tiles'

export function useTileKeys({ controller, view, sides, keyScope }: ProposalDeckProps, tiles: Tiles): void {
  const { root, asked, selected, ask, selectAll, selectNone } = tiles

  function press({ key, isCommand, act }: ListKey): void {
    const gives = (name: SideName) => isKeyOf(sides[name]?.answer ?? {}, key)
    if (isCommand) {
      if (key === 'a') act(selectAll)
      else if (key === 'z' && view.canUndo) act(controller.undo)
    } else if (key === 'ArrowRight' || gives('right')) act(() => ask('right'))
    else if (key === 'ArrowLeft' || gives('left')) act(() => ask('left'))
    else if (key === 'a') act(selectAll)
    else if (key === 'Escape' && selected.length > 0) act(selectNone)
    else if ((key === 'z' || key === 'Backspace') && view.canUndo) act(controller.undo)
  }
  // Keys are off while a question is open, because the sheet then handles its own.
  useListKeys({ root, scope: keyScope, off: asked !== null, press })
}
