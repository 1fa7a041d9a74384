/*
 * Draws the panel of a dropdown menu and of its submenus on Radix's bare menu, and does what that
 * leaves open: labelling, room at the window's edges, and where focus goes. The main panel reads
 * its trigger and open state from `useDropdown`, and its props pass through the scroll surface and
 * the overlay layer before they reach Radix. Once its element exists, it joins the menu chain and
 * watches whether the trigger is still in view. An outside press leaves a mark in `wentElsewhere`,
 * which is read when the menu closes.
 */
import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { MAX_HEIGHT_EXTENTS, type MaxHeightExtent } from '@quendal/design-system/extents'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { keepFocusMovedElsewhere } from '@quendal/design-system/focus/focus-return'
import { useLiftAboveTrigger } from '@quendal/design-system/focus/lift-above-trigger'
import { useFrontLayer } from '@quendal/design-system/layers/layer-counts'
import { inOverlayPortal } from '@quendal/design-system/layers/overlay-root'
import { useOverlayLayer } from '@quendal/design-system/layers/use-overlay-layer'
import {
  BOTTOM_CLEARANCE,
  menuCollisionPadding,
  readClearance,
  TOP_CLEARANCE,
} from '@quendal/design-system/menu-parts/clearance'
import { whenOutOfView } from '@quendal/design-system/menu-parts/out-of-view'
import {
  AVAILABLE_HEIGHT_CLASS,
  type MenuPanelLook,
  menuPanelLook,
  type SubmenuPanelProps,
  useSubmenuPanel,
} from '@quendal/design-system/menu-parts/panel'
import { useMenuScrollSurface } from '@quendal/design-system/menu-parts/scroll-surface'
import { keepMenuInViewport } from '@quendal/design-system/menu-parts/submenu'
import { ownValue } from '@quendal/kit/own-value'
import { Menu } from 'radix-ui/internal'
import { type ComponentProps, useEffect, useRef, useState } from 'react'
import { joinMenuChain } from './chain'
import { DropdownRootContext, DropdownSubContext, useDropdown } from './root'

/** The room that even the widest panel leaves free at the window's sides. */
const SIDE_MARGINS = { left: 8, right: 8 }

interface Surface {
  surface?: Word<'default' | 'solid'>
}

export interface DropdownMenuContentProps extends ComponentProps<typeof Menu.Content>, MenuPanelLook, Surface {
  maxHeight?: MaxHeightExtent
  /** Lets the panel grow to all the room there is; it wins over `maxHeight`. */
  fillAvailable?: boolean
  /** The keyboard starts on the first enabled row, also when the mouse opened the menu. */
  focusFirstItem?: boolean
}

/**
 * Read once, when the panel mounts, and kept for as long as it stays mounted.
 */
const useClearance = (expression: string) => useState(() => readClearance(expression, { reuse: true }))[0]

function Panel(own: Omit<DropdownMenuContentProps, 'container'>) {
  const { width, surface, maxHeight, fillAvailable, focusFirstItem, className, children, ...props } = own
  const { root, trigger, triggerId, contentId, modal } = useDropdown()
  const padding = menuCollisionPadding(
    props.collisionPadding ?? SIDE_MARGINS,
    useClearance(TOP_CLEARANCE),
    useClearance(BOTTOM_CLEARANCE),
  )
  const opensSideways = props.side === 'left' || props.side === 'right'
  const scroll = useMenuScrollSurface(opensSideways ? keepMenuInViewport : undefined, useLiftAboveTrigger(props.ref))
  const wentElsewhere = useRef(false)

  // Focus goes to the trigger unless the caller's handler cancelled the event or the user went
  // elsewhere. The event is cancelled at the end in every case, so that Radix does not move focus
  // a second time; cancelled any earlier, it would look like the caller's refusal.
  function returnFocus(event: Event) {
    keepFocusMovedElsewhere(props.onCloseAutoFocus)(event)
    if (!event.defaultPrevented && !wentElsewhere.current) focusInPlace(trigger.current)
    event.preventDefault()
  }
  const layer = useOverlayLayer(root, { ...props, ref: scroll.ref, onCloseAutoFocus: returnFocus }, { anchored: true })
  const { element } = layer
  const { setOpen } = root

  useFrontLayer(true)
  // Both effects wait for the element, and depend on `setOpen` instead of `root`, so that a new
  // `root` object alone does not undo and redo them.
  useEffect(
    () =>
      element ? joinMenuChain(element, { close: () => setOpen(false), trigger: () => trigger.current }) : undefined,
    [element, setOpen, trigger],
  )
  useEffect(
    () => (element ? whenOutOfView(trigger.current, () => setOpen(false)) : undefined),
    [element, setOpen, trigger],
  )

  const onInteractOutside: typeof props.onInteractOutside = (event) => {
    // The caller comes first, since its cancelling keeps the menu open and must keep
    // `wentElsewhere` unset too.
    props.onInteractOutside?.(event)
    // The trigger closes the menu itself. Closed here as well, a finger's click would open it again.
    if (event.target instanceof Node && trigger.current?.contains(event.target)) event.preventDefault()
    const { originalEvent: cause } = event.detail
    const isSecondaryPress = cause instanceof PointerEvent && (cause.button === 2 || cause.ctrlKey)
    // After a plain click beside a modal menu, focus returns to the trigger. With `modal` false,
    // or with a right click or Ctrl-click, the user has turned to something else, and focus is not
    // pulled back.
    if (!event.defaultPrevented && (!modal || isSecondaryPress)) wentElsewhere.current = true
  }

  // The bare menu takes this handler, though its types keep it to themselves.
  const openAutoFocus = {
    onOpenAutoFocus(event: Event) {
      // Without the flag, the element or an enabled row, the event goes on and Radix places the
      // focus as usual.
      const first = focusFirstItem && element?.querySelector<HTMLElement>('[role="menuitem"]:not([data-disabled])')
      if (!first) return
      event.preventDefault()
      focusInPlace(first)
    },
  }

  const heightClass = fillAvailable ? AVAILABLE_HEIGHT_CLASS : ownValue(MAX_HEIGHT_EXTENTS, maxHeight)
  // The order of the spreads matters. `collisionPadding` follows `props` because it already
  // contains the caller's value with the clearances worked in. A panel with an `aria-label` gets
  // no `aria-labelledby`, which would override that label. The trigger's real id is preferred, as
  // a caller may have given it one in place of `triggerId`.
  return layer.wrap(
    <Menu.Content
      id={contentId}
      aria-labelledby={props['aria-label'] ? undefined : trigger.current?.id || triggerId}
      data-slot="dropdown-menu-content"
      sideOffset={4}
      {...menuPanelLook({ width, surface }, cn(scroll.surfaceClassName, heightClass, className))}
      {...props}
      {...layer.props}
      {...openAutoFocus}
      collisionPadding={padding}
      onInteractOutside={onInteractOutside}
    >
      {scroll.wrap(children)}
    </Menu.Content>,
  )
}

/**
 * The top clearance is passed as 0, so only the one at the bottom is worked into the submenu's
 * padding of 8.
 */
function SubPanel({ collisionPadding = 8, ...props }: SubmenuPanelProps & Surface) {
  const panel = useSubmenuPanel(DropdownSubContext, {
    ...props,
    ref: useLiftAboveTrigger(props.ref),
    collisionPadding: menuCollisionPadding(collisionPadding, 0, useClearance(BOTTOM_CLEARANCE)),
  })
  return panel.wrap(
    <Menu.SubContent data-slot="dropdown-menu-sub-content" sideOffset={2} alignOffset={-4} {...panel.props} />,
  )
}

export const DropdownMenuContent = inOverlayPortal(DropdownRootContext, Menu.Portal, Panel)
export const DropdownMenuSubContent = inOverlayPortal(DropdownSubContext, Menu.Portal, SubPanel)
