import { useComposedRefs } from 'radix-ui/internal'
import { createContext, type ReactNode, type Ref, type RefObject, useRef } from 'react'
import { MENU_PANEL } from './menu-panel'

const VIEWPORT_MARGIN_PX = 8

/** How far a panel must move sideways to lie inside the viewport. One that is too wide starts at the left. */
export function viewportShift(left: number, right: number, viewportWidth: number, margin: number): number {
  if (viewportWidth === 0) return 0
  if (right - left + 2 * margin >= viewportWidth || left < margin) return margin - left
  return Math.min(0, viewportWidth - margin - right)
}

/** A ref for a panel that opens sideways, which Radix only flips. In a narrow window neither side has room. */
export function keepMenuInViewport(panel: HTMLElement | null) {
  const wrapper = panel?.parentElement
  if (!panel || !wrapper) return
  const shiftPanel = () => {
    panel.style.left = ''
    if (panel.offsetWidth === 0) return
    const left = wrapper.getBoundingClientRect().left + (panel.offsetParent === wrapper ? panel.offsetLeft : 0)
    const viewportWidth = document.documentElement.clientWidth || window.innerWidth
    const shift = Math.round(viewportShift(left, left + panel.offsetWidth, viewportWidth, VIEWPORT_MARGIN_PX))
    if (shift !== 0) Object.assign(panel.style, { position: 'relative', left: `${shift}px` })
  }
  shiftPanel()
  const moves = new MutationObserver(shiftPanel)
  moves.observe(wrapper, { attributeFilter: ['style'] })
  return () => moves.disconnect()
}

/** The submenu panel around a nested one. */
const SubmenuParentContext = createContext<RefObject<HTMLElement | null> | null>(null)

export function useSubmenuPlacement<Padding>(ref: Ref<HTMLDivElement> | undefined, padding: Padding) {
  const panel = useRef<HTMLDivElement>(null)
  return {
    ref: useComposedRefs<HTMLDivElement>(panel, keepMenuInViewport, ref),
    padding,
    wrap: (children: ReactNode) => <SubmenuParentContext value={panel}>{children}</SubmenuParentContext>,
  }
}

/** Keeps a submenu open while the pointer travels back over the parent panel, which then takes the focus. */
export function useSubmenuFocusOutside<Outside extends Event>(
  ref: Ref<HTMLDivElement> | undefined,
  handler: ((event: Outside) => void) | undefined,
) {
  const panel = useRef<HTMLDivElement>(null)
  return {
    ref: useComposedRefs(panel, ref),
    onFocusOutside(event: Outside): void {
      handler?.(event)
      const { target } = event
      const id = panel.current?.id
      if (!id || !(target instanceof Element) || !target.matches(MENU_PANEL)) return
      if (target.querySelector(`[aria-controls="${CSS.escape(id)}"]`)) event.preventDefault()
    },
  }
}
