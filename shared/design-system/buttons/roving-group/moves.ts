const ITEM = '[data-roving-item]'

/** The items that can take the keyboard: neither disabled nor hidden. */
export const rovingItemsOf = (group: Element): HTMLElement[] =>
  [...group.querySelectorAll<HTMLElement>(`${ITEM}:not(:disabled)`)].filter((item) =>
    item.checkVisibility({ visibilityProperty: true }),
  )

export const rovingItemAround = (element: Element, group: Element): HTMLElement | null => {
  const item = element.closest<HTMLElement>(ITEM)
  return item && group.contains(item) ? item : null
}

/** The arrow key that leads onwards, and at the end out of the element: the one that points where the text runs. */
export const leavingArrow = (element: Element): 'ArrowLeft' | 'ArrowRight' =>
  getComputedStyle(element).direction === 'rtl' ? 'ArrowLeft' : 'ArrowRight'

export function focusRovingEdge(group: Element, edge: 'start' | 'end'): void {
  rovingItemsOf(group)
    .at(edge === 'start' ? 0 : -1)
    ?.focus()
}

/** Gives the keyboard to the group's active item, else to its first. */
export function enterRovingGroup(group: Element): void {
  const items = rovingItemsOf(group)
  // Without an active item every one is a tab stop; while the active one is hidden, none is.
  const item = items.find(({ tabIndex }) => tabIndex === 0) ?? items[0]
  item?.focus()
}

/**
 * The item that the key leads to: the last item keeps the keyboard, and ahead of the first one stands "before". Nothing
 * for a key that doesn't move.
 */
export function itemByKey(group: Element, from: EventTarget, key: string): HTMLElement | 'before' | undefined {
  const items = rovingItemsOf(group)
  const place = items.indexOf(from as HTMLElement)
  if (place < 0) return undefined
  if (key === 'Home') return items[0]
  if (key === 'End') return items.at(-1)
  if (key !== 'ArrowLeft' && key !== 'ArrowRight') return undefined
  if (key === leavingArrow(group)) return items[place + 1] ?? items[place]
  return items[place - 1] ?? 'before'
}
