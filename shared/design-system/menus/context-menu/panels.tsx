/*
 * Draws the panels of a context menu and its submenus, each put into a portal that is tied to its
 * own context. The main panel sends its props through the scroll surface and then the overlay
 * layer, whose props are spread later and so win. Until the press that opened the menu is over,
 * the panel also holds back touch moves and stray releases.
 */
import { cn } from '@quendal/design-system/cn'
import { keepFocusMovedElsewhere } from '@quendal/design-system/focus/focus-return'
import { inOverlayPortal } from '@quendal/design-system/layers/overlay-root'
import { useOverlayLayer } from '@quendal/design-system/layers/use-overlay-layer'
import {
  type MenuPanelLook,
  menuPanelLook,
  type SubmenuPanelProps,
  useSubmenuPanel,
} from '@quendal/design-system/menu-parts/panel'
import { useMenuScrollSurface } from '@quendal/design-system/menu-parts/scroll-surface'
import { keepMenuInViewport } from '@quendal/design-system/menu-parts/submenu'
import { swallowEvent } from '@quendal/kit/swallow-event'
import { ContextMenu as Primitive } from 'radix-ui'
import { type ComponentProps, type PointerEvent, use, useEffect, useRef, useState } from 'react'
import { ContextMenuRootContext, ContextMenuSubContext } from './parts'

/** The menu opens under the pointer: so soon after, a release is that of the press which opened it. */
const CONTEXT_RELEASE_GUARD_MS = 350

export type ContextMenuContentProps = ComponentProps<typeof Primitive.Content> & MenuPanelLook

/** What lies beneath no longer follows the finger that has opened the menu by staying down. */
function useRestedFinger(): void {
  // One controller removes all four listeners together, at the next touch start, end or cancel, or
  // when the panel unmounts. `passive: false` is stated because browsers may treat touch listeners
  // on the window as passive, and then a move cannot be cancelled.
  useEffect(() => {
    const listening = new AbortController()
    const options = { capture: true, passive: false, signal: listening.signal }
    window.addEventListener('touchmove', swallowEvent, options)
    for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
      window.addEventListener(type, () => listening.abort(), options)
    }
    return () => listening.abort()
  }, [])
}

function Panel({ width, className, children, ...props }: Omit<ContextMenuContentProps, 'container'>) {
  // The initialiser runs on the first render only, so later renders do not push the opening time
  // forward.
  const [openedAt] = useState(() => performance.now())
  const pressedInside = useRef(false)
  useRestedFinger()
  const scroll = useMenuScrollSurface(keepMenuInViewport, props.ref)
  const layer = useOverlayLayer(
    use(ContextMenuRootContext),
    {
      ...props,
      ref: scroll.ref,
      onCloseAutoFocus: keepFocusMovedElsewhere(props.onCloseAutoFocus),
      // The capture phase marks the press before any row handles it, even if the row stops the
      // event.
      onPointerDownCapture(event) {
        props.onPointerDownCapture?.(event)
        pressedInside.current = true
      },
    },
    { anchored: true },
  )

  // Replaces the caller's `onPointerUpCapture` in the markup, so it has to call that handler
  // itself. A Radix row chooses on a release that had no press on it, unless the event was
  // cancelled. A mouse released 120 ms after opening is therefore cancelled, while one released
  // after 400 ms can choose a row.
  function guardRelease(event: PointerEvent<HTMLDivElement>) {
    props.onPointerUpCapture?.(event)
    // A finger opens the menu by staying down, for as long as it likes.
    const isOpeningPress = event.pointerType === 'touch' || performance.now() - openedAt < CONTEXT_RELEASE_GUARD_MS
    if (!pressedInside.current && isOpeningPress) event.preventDefault()
    // Each release uses up its press; the next one needs a press of its own.
    pressedInside.current = false
  }

  return layer.wrap(
    <Primitive.Content
      data-slot="context-menu-content"
      {...menuPanelLook({ width }, cn(scroll.surfaceClassName, className))}
      {...props}
      {...layer.props}
      onPointerUpCapture={guardRelease}
    >
      {scroll.wrap(children)}
    </Primitive.Content>,
  )
}

function SubPanel(props: SubmenuPanelProps) {
  const panel = useSubmenuPanel(ContextMenuSubContext, props)
  return panel.wrap(<Primitive.SubContent data-slot="context-menu-sub-content" {...panel.props} />)
}

export const ContextMenuContent = inOverlayPortal(ContextMenuRootContext, Primitive.Portal, Panel)
export const ContextMenuSubContent = inOverlayPortal(ContextMenuSubContext, Primitive.Portal, SubPanel)
