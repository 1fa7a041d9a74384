// A dropdown may be opened from a row of another. A choice in the innermost closes them all.
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { globalSlot } from '@quendal/kit/global-slot'

/** Radix sends it from the chosen row; a row that keeps the menu open cancels it. */
const ITEM_SELECT_EVENT = 'menu.itemSelect'

interface Dropdown {
  close(): void
  /** A panel with a name of its own does not name its trigger in `aria-labelledby`. */
  trigger(): Element | null
}

const dropdowns = globalSlot('quendal.design-system.menu-chain', () => new WeakMap<Element, Dropdown>())

function parentMenuOf(panel: Element): Element | null | undefined {
  const trigger =
    dropdowns.get(panel)?.trigger() ?? document.getElementById(panel.getAttribute('aria-labelledby') ?? '')
  return trigger?.closest(MENU_PANEL)
}

function closeParentMenus(panel: Element): void {
  const visited = new Set([panel])
  for (let parent = parentMenuOf(panel); parent && !visited.has(parent); parent = parentMenuOf(parent)) {
    visited.add(parent)
    dropdowns.get(parent)?.close()
  }
}

/** Makes the panel a link of the chain, until the answered function is called. */
export function joinMenuChain(panel: Element, dropdown: Dropdown): () => void {
  const chosen = (event: Event) => event.defaultPrevented || closeParentMenus(panel)
  dropdowns.set(panel, dropdown)
  panel.addEventListener(ITEM_SELECT_EVENT, chosen)
  return () => {
    dropdowns.delete(panel)
    panel.removeEventListener(ITEM_SELECT_EVENT, chosen)
  }
}
