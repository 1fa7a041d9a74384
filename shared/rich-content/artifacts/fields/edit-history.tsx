import { isTextField } from '@quendal/kit/editable'
import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

/** Given by an embedding that remembers the changes of its text. */
export interface BlockEditHistory {
  undo(): void
  redo(): void
}

const HistoryContext = sharedContext<BlockEditHistory | undefined>(
  '@quendal/rich-content/block-edit-history',
  undefined,
)

/** Around blocks whose changes can be taken back by keys. */
export const BlockEditHistoryProvider = HistoryContext.Provider

export const useBlockEditHistory = (): BlockEditHistory | undefined => use(HistoryContext)

interface UndoKeyEvent extends Pick<KeyboardEvent, 'key' | 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey' | 'target'> {}

/** Takes a change back, or makes it again. Answers whether the key asked for that; the event then ends with the caller. */
export function handleUndoRedoKey(event: UndoKeyEvent, history: BlockEditHistory | null | undefined): boolean {
  const { altKey, ctrlKey, metaKey, shiftKey, target } = event
  // Fields that take text undo their own typing.
  if (!history || altKey || !(ctrlKey || metaKey) || isTextField(target)) return false
  const key = event.key.toLowerCase()
  if (key === 'z' && !shiftKey) history.undo()
  else if (key === 'z' || (key === 'y' && ctrlKey && !shiftKey)) history.redo()
  else return false
  return true
}
