import type { Word } from '@quendal/design-system/attributes'
import { RovingGroupContext } from '@quendal/design-system/control-button'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type ComponentProps, type FocusEvent, type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react'
import { itemByKey, rovingItemAround, rovingItemsOf } from './moves'

export interface RovingGroupProps extends ComponentProps<'div'> {
  /** "arrows" makes the group one tab stop, in which the arrow keys move. */
  mode?: Word<'arrows'>
  /** The key that leads backwards was pressed on the first item. */
  onLeaveStart?(): void
}

/** A row of buttons, such as a toolbar. */
export function RovingGroup({
  mode = 'arrows',
  onLeaveStart,
  onKeyDown,
  onFocus,
  onBlur,
  role = 'group',
  ref,
  ...props
}: RovingGroupProps) {
  const group = useRef<HTMLDivElement>(null)
  const [active, setActive] = useState<string | null>(null)
  useItemThatGoes(group, active, setActive)

  function handleFocus(event: FocusEvent<HTMLDivElement>): void {
    onFocus?.(event)
    const { currentTarget, target } = event
    // React's events also rise from menus that are opened here and lie elsewhere in the page.
    if (currentTarget.contains(target)) {
      setActive(rovingItemAround(target, currentTarget)?.dataset.rovingId ?? null)
    }
  }

  function handleBlur(event: FocusEvent<HTMLDivElement>): void {
    onBlur?.(event)
    const { currentTarget, relatedTarget } = event
    // It comes back when only the window has lost the keyboard.
    if (document.hasFocus() && !currentTarget.contains(relatedTarget as Node | null)) setActive(null)
  }

  function handleKey(event: KeyboardEvent<HTMLDivElement>): void {
    onKeyDown?.(event)
    if (mode !== 'arrows' || event.defaultPrevented || isImeKey(event)) return
    if (event.shiftKey || event.altKey || event.ctrlKey || event.metaKey) return
    const next = itemByKey(event.currentTarget, event.target, event.key)
    if (!next || (next === 'before' && !onLeaveStart)) return
    event.preventDefault()
    if (next === 'before') onLeaveStart?.()
    else next.focus()
  }

  return (
    <RovingGroupContext value={useMemo(() => ({ mode, active }), [mode, active])}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: its role may be another, such as a toolbar's. */}
      <div
        ref={useMergedRefs(group, ref)}
        role={role}
        data-roving-group={mode}
        {...props}
        onFocus={handleFocus}
        onBlur={handleBlur}
        onKeyDown={handleKey}
      />
    </RovingGroupContext>
  )
}

/**
 * The engine is silent when the button that has the keyboard goes or is switched off. Its neighbour takes over, or Tab
 * would find no way into the group again.
 */
function useItemThatGoes(
  group: { readonly current: Element | null },
  active: string | null,
  setActive: (active: string | null) => void,
): void {
  useEffect(() => {
    const root = group.current
    if (active === null || !root) return
    const placeOf = (items: readonly HTMLElement[]) => items.findIndex(({ dataset }) => dataset.rovingId === active)
    let place = placeOf(rovingItemsOf(root))
    const changes = new MutationObserver(() => {
      const items = rovingItemsOf(root)
      const now = placeOf(items)
      if (now >= 0) {
        place = now
        return
      }
      setActive(null)
      const { activeElement } = document
      const isLost = activeElement === null || activeElement === document.body || activeElement.matches(':disabled')
      if (isLost) items[Math.min(place, items.length - 1)]?.focus()
    })
    changes.observe(root, { subtree: true, childList: true, attributeFilter: ['disabled'] })
    return () => changes.disconnect()
  }, [group, active, setActive])
}
