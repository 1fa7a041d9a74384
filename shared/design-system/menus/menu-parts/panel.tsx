/*
 * Puts together the look and behaviour of menu panels. `menuPanelLook` gives the attributes and
 * classes, and `useSubmenuPanel` adds what a submenu needs: placement, focus rules, scroll edges
 * and an overlay layer. The hooks form a chain in which each takes the ref of the one before, so
 * only the layer's props go on the element. The caller spreads the returned `props` on the panel
 * and puts `wrap` around it.
 */
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { focusedElement, focusInPlace, triggerOf } from '@quendal/design-system/focus/focus-moves'
import { MOTION_POPPER } from '@quendal/design-system/layers/motion'
import type { OverlayRootContext } from '@quendal/design-system/layers/overlay-root'
import type { PortalContainer } from '@quendal/design-system/layers/portal-container'
import { FLOATING_PANEL_CLASS } from '@quendal/design-system/layers/surfaces'
import { useOverlayLayer } from '@quendal/design-system/layers/use-overlay-layer'
import {
  MENU_PANEL_SHAPE_CLASS,
  MENU_PANEL_WIDTH_CLASS,
  PICKER_PANEL_WIDTH_CLASS,
  SOLID_POPOVER_SURFACE_CLASS,
} from '@quendal/design-system/menu-geometry'
import { ownValue } from '@quendal/kit/own-value'
import type { Menu } from 'radix-ui/internal'
import { type ComponentProps, use, useEffect } from 'react'
import { MENU_PANEL } from './menu-panel'
import { whenOutOfView } from './out-of-view'
import { useMenuScrollSurface } from './scroll-surface'
import { useSubmenuFocusOutside, useSubmenuPlacement } from './submenu'

const WIDTHS = { ...MENU_PANEL_WIDTH_CLASS, picker: PICKER_PANEL_WIDTH_CLASS.dropdown }

export const AVAILABLE_HEIGHT_CLASS = 'max-h-(--radix-popper-available-height)'

export interface MenuPanelLook {
  container?: PortalContainer
  width?: WordOf<typeof WIDTHS>
}

/** The marks and classes of every menu panel. The width comes last: a caller's class does not change it. */
export function menuPanelLook({ width, surface }: { width?: string; surface?: string }, className: string) {
  // A width that is missing or not in `WIDTHS` falls back to `standard`, so the lookup below finds
  // a class.
  const knownWidth = knownWord(WIDTHS, width) ?? 'standard'
  const solid = surface === 'solid'
  return {
    'data-menu-width': knownWidth,
    'data-surface': solid ? 'solid' : undefined,
    className: cn(
      'z-[10001] max-w-[calc(100vw-1rem)] overflow-y-auto overflow-x-hidden overscroll-contain',
      AVAILABLE_HEIGHT_CLASS,
      FLOATING_PANEL_CLASS,
      MENU_PANEL_SHAPE_CLASS,
      solid && SOLID_POPOVER_SURFACE_CLASS,
      MOTION_POPPER,
      className,
      ownValue(WIDTHS, knownWidth),
    ),
  }
}

export type SubmenuPanelProps = ComponentProps<typeof Menu.SubContent> & Omit<MenuPanelLook, 'container'>

/** What a submenu's panel is in either family. */
export function useSubmenuPanel(
  SubContext: OverlayRootContext,
  { width, surface, className, children, ...props }: SubmenuPanelProps & { surface?: string },
) {
  const sub = use(SubContext)
  // The caller's ref enters the chain here. Leaving a hook out, or passing `props.ref` to a later
  // one, would cut off the refs merged before it.
  const placement = useSubmenuPlacement(props.ref, props.collisionPadding)
  const focusOutside = useSubmenuFocusOutside(placement.ref, props.onFocusOutside)
  const scroll = useMenuScrollSurface(focusOutside.ref)
  const layer = useOverlayLayer(
    sub,
    {
      ...props,
      ref: scroll.ref,
      // Escape closes this level alone, and the keyboard goes back to its row.
      onEscapeKeyDown(event) {
        props.onEscapeKeyDown?.(event)
        const row = layer.element && triggerOf(layer.element)
        // If the focus is already in the panel that holds the row, for example in a field there,
        // it stays put; otherwise Escape would pull it out of that field and onto the row.
        const isOnParentField = row?.closest(MENU_PANEL)?.contains(focusedElement() ?? null)
        if (!event.defaultPrevented && !isOnParentField) focusInPlace(row)
      },
    },
    { anchored: true },
  )
  const { element } = layer
  // Runs again when the panel's element appears or changes, and the returned function stops the
  // watch on the old row.
  useEffect(() => {
    if (!element) return
    const row = triggerOf(element)
    return whenOutOfView(row, () => {
      // The focus moves before the close, while the panel still holds it, and only if it was
      // inside; focus elsewhere is left alone.
      if (element.contains(document.activeElement)) focusInPlace(row)
      sub?.setOpen(false)
    })
  }, [element, sub])
  // Taken out so that the layer's handler for focus on close is not spread onto the submenu's
  // panel.
  const { onCloseAutoFocus: _notOfSubmenus, ...layerProps } = layer.props
  // Later spreads win. `onFocusOutside` has to follow the layer's props, as it is the wrapped
  // handler that keeps the submenu open over its parent; it calls the caller's handler itself.
  // `className` was taken out of `props` above, so the caller's class is merged rather than
  // replacing the look.
  return {
    wrap: layer.wrap,
    props: {
      ...menuPanelLook({ width, surface }, cn(scroll.surfaceClassName, className)),
      ...props,
      ...layerProps,
      collisionPadding: placement.padding,
      onFocusOutside: focusOutside.onFocusOutside,
      children: placement.wrap(scroll.wrap(children)),
    },
  }
}
