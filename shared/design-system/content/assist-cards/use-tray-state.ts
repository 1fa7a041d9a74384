import { useEscapeLayer } from '@quendal/design-system/layers/escape-stack'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { isInsideNotices } from '@quendal/design-system/layers/outside-presses'
import { type OpenStateProps, useOpenState } from '@quendal/design-system/layers/use-open-state'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { type PointerEvent, useCallback, useEffect, useRef, useState } from 'react'

/** How long the pointer rests on the tray before its cards show. */
const TRAY_SHOW_DELAY_MS = 500
const TRAY_HIDE_DELAY_MS = 300

const isMenuOpen = () => document.querySelector(`${MENU_PANEL}[data-state="open"]`) !== null

/** When a tray shows its cards: while it is open, and while the pointer rests on it. */
export function useTrayState(props: Omit<OpenStateProps, 'defaultOpen'>) {
  const [open, changeOpen] = useOpenState(props)
  const [hovered, setHovered] = useState(false)
  const shown = open || hovered
  const timer = useRef<number>(undefined)
  useEffect(() => () => window.clearTimeout(timer.current), [])

  const setOpen = useCallback(
    (next: boolean) => {
      changeOpen(next)
      if (next) return
      window.clearTimeout(timer.current)
      setHovered(false)
    },
    [changeOpen],
  )
  const wait = useCallback((ms: number, then: () => void) => {
    window.clearTimeout(timer.current)
    timer.current = window.setTimeout(then, ms)
  }, [])

  function enter(): void {
    if (shown) window.clearTimeout(timer.current)
    else wait(TRAY_SHOW_DELAY_MS, () => setHovered(true))
  }
  /** A menu lies outside the tray. Once it has closed, the pointer may be anywhere. */
  function leave(): void {
    wait(TRAY_HIDE_DELAY_MS, () => (isMenuOpen() ? leave() : setHovered(false)))
  }

  useEscapeLayer(open, () => setOpen(false))

  // React tells a press in a menu or a popover of the tray's own to the tray; the window hears every press.
  const pressInside = useRef<Event>(undefined)
  const close = useLatestRef(() => setOpen(false))
  useEffect(() => {
    if (!open) return
    function hearPress(press: Event) {
      const { target } = press
      if (isInsideNotices(target) || (target instanceof Element && target.closest(MENU_PANEL))) return
      setTimeout(() => pressInside.current !== press && close.current())
    }
    window.addEventListener('pointerdown', hearPress, true)
    return () => window.removeEventListener('pointerdown', hearPress, true)
  }, [open, close])

  const handlers = {
    onPointerEnter: enter,
    onPointerLeave: leave,
    onPointerDownCapture(event: PointerEvent) {
      pressInside.current = event.nativeEvent
      // Working in a card keeps the tray up.
      if (!open && (event.target as Element).closest('[data-orvek-assist-peek]')) setOpen(true)
    },
  }
  return { open, setOpen, shown, handlers }
}
