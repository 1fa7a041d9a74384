import { tabbablesIn, triggerOf } from '@quendal/design-system/focus/focus-moves'
import { useBodyLayer } from '@quendal/design-system/layers/body-layer'
import { PortalContainerProvider } from '@quendal/design-system/layers/portal-container'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { ENABLED_MENU_ROW } from '@quendal/design-system/menu-parts/row'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'
import { typeToFirstField } from './type-to-field'

/** One above the menus. */
export const PANEL_LAYER_Z = 10002

function prepareLayer(layer: HTMLElement): void {
  layer.dataset.itemMenuPanelLayer = ''
  Object.assign(layer.style, { position: 'relative', zIndex: PANEL_LAYER_Z })
}

const isTab = (event: KeyboardEvent) => event.key === 'Tab' && !isImeKey(event)

/** For the keys of a submenu's row and panel: Tab, which a menu drops, leads into what the submenu draws. */
export function tabIntoDrawnContent(event: KeyboardEvent, submenu: Element | null): void {
  const content = isTab(event) && submenu?.querySelector('[data-item-menu-panel]')
  const control = content && tabbablesIn(content).at(event.shiftKey ? -1 : 0)
  if (!control) return
  event.preventDefault()
  event.stopPropagation()
  control.focus()
}

/** Past its last control come the submenu's rows, before its first the row that opened it. */
function tabOutOfDrawnContent(event: KeyboardEvent<HTMLElement>): void {
  const controls = isTab(event) ? tabbablesIn(event.currentTarget) : []
  const submenu = event.currentTarget.closest(MENU_PANEL)
  if (!submenu || event.target !== controls.at(event.shiftKey ? 0 : -1)) return
  const rows = [...submenu.querySelectorAll<HTMLElement>(`.cm-search input, ${ENABLED_MENU_ROW}`)]
  const next = event.shiftKey ? triggerOf(submenu) : rows.find((row) => !event.currentTarget.contains(row))
  event.preventDefault()
  ;(next ?? controls[0])?.focus()
}

/** Around what a submenu draws itself: its keys stay its own, and its overlays open above the menus. */
export function ItemMenuPanelLayer({ children }: { children?: ReactNode }) {
  const layer = useBodyLayer(prepareLayer)
  const box = useRef<HTMLDivElement>(null)
  useEffect(() => typeToFirstField(box.current), [])
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps its controls' keys from the menu.
    <div
      ref={box}
      data-item-menu-panel=""
      className="contents"
      onKeyDownCapture={tabOutOfDrawnContent}
      onKeyDown={(event) => event.key === 'Escape' || event.stopPropagation()}
    >
      <PortalContainerProvider container={layer}>{children}</PortalContainerProvider>
    </div>
  )
}
