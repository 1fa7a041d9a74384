import type { Word } from '@quendal/design-system/attributes'
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext, useId } from 'react'

export interface RovingGroupState {
  /** Only "arrows" roves. */
  readonly mode: Word<'arrows'>
  /** The `data-roving-id` of the item that Tab leads to. */
  readonly active: string | null
}

export const RovingGroupContext = sharedContext<RovingGroupState | null>('@quendal/design-system/roving-group', null)

/** The attributes of an item of a group in which the arrow keys move; nothing outside such a group. */
export function useRovingItem(enabled: boolean) {
  const group = useContext(RovingGroupContext)
  const id = useId()
  if (!enabled || group?.mode !== 'arrows') return undefined
  // Without an active item every one is a tab stop, or Tab could not reach the group.
  return { 'data-roving-item': '', 'data-roving-id': id, tabIndex: (group.active ?? id) === id ? 0 : -1 }
}
