import { isInSight } from '@quendal/design-system/focus/focus-moves'
import { useLayersOpenedAbove } from '@quendal/design-system/layers'
import { isEditableElement } from '@quendal/kit/editable'
import { isImeKey } from '@quendal/kit/keys'
import { type RefObject, useEffect, useEffectEvent } from 'react'

export interface ListKey {
  /** A letter in its small form. */
  readonly key: string
  /** Together with Ctrl or ⌘. */
  readonly isCommand: boolean
  /** Where it was pressed. */
  readonly element: Element | null
  /** Takes the key. What a held key would do again and again belongs in here. */
  act(does?: () => void): void
}

interface ListKeysOptions {
  readonly root: RefObject<HTMLElement | null>
  /** Whether keys count on the whole window, or only in the list. */
  readonly scope: 'page' | 'focus'
  readonly off?: boolean
  press(key: ListKey): void
}

/**
 * The keys of a list: pressed in it or on nothing, and not while something is typed or lies over it, or while the row that they
 * would answer is out of sight.
 */
export function useListKeys({ root, scope, off = false, press }: ListKeysOptions): void {
  const isCovered = useLayersOpenedAbove(true) > 0
  const take = useEffectEvent((event: KeyboardEvent) => {
    const { target, key, repeat } = event
    const element = target instanceof Element ? target : null
    const isElsewhere = element && element !== document.body && !root.current?.contains(element)
    if (off || isCovered || event.defaultPrevented || event.altKey || isImeKey(event)) return
    if (isElsewhere || isEditableElement(element)) return
    const place = root.current?.querySelector('[data-row][aria-current]') ?? root.current
    if (!place || !isInSight(place)) return
    press({
      key: key.length === 1 ? key.toLowerCase() : key,
      isCommand: event.ctrlKey || event.metaKey,
      element,
      act(does) {
        event.preventDefault()
        if (!repeat) does?.()
      },
    })
  })
  useEffect(() => {
    const target = scope === 'page' ? window : root.current
    const listen = (event: Event) => take(event as KeyboardEvent)
    target?.addEventListener('keydown', listen)
    return () => target?.removeEventListener('keydown', listen)
  }, [root, scope])
}
