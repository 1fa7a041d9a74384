/*
 * Wraps a popover's content component so that it has the marks, role and arrow keys of a menu-look
 * panel. The roving focus, the hold on phone menus and the caller's ref are merged onto one
 * element, so all three start and end with the drawn panel.
 */
import { holdPhoneMenusFixed } from '@quendal/design-system/layers/phone-menus'
import { PopoverContent, type PopoverContentProps } from '@quendal/design-system/popover'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import type { ComponentType } from 'react'
import { type PanelLook, panelMarks } from './classes'
import { useRovingMenuFocus, withRovingKeys } from './roving'

/** As a ref, so that it lasts while the panel is drawn; the content part itself is there when closed too. */
const holdWhileDrawn = (panel: HTMLElement | null) => (panel ? holdPhoneMenusFixed() : undefined)

/**
 * Call this at module level: each call makes a new component type, and React would remount a panel
 * whose type changed between renders.
 */
export function makeMenuLookPopoverPanel(Content: ComponentType<PopoverContentProps>) {
  return function MenuLookPopoverPanel(own: PopoverContentProps & PanelLook & { roving?: boolean }) {
    // `surface`, `padding` and `animated` can be overridden by the caller, but a `className` is
    // dropped, as the panel's own is set after the spread.
    const { size, density, role = 'menu', roving, ref, ...props } = own
    const marks = panelMarks('panel', { size, density })
    const ownRef = useMergedRefs<HTMLDivElement>(useRovingMenuFocus(roving), holdWhileDrawn)
    return (
      <Content
        surface="solid"
        padding="none"
        animated
        {...props}
        {...marks}
        ref={useMergedRefs(ownRef, ref)}
        role={role}
        data-in-popover=""
        data-surface="floating"
        className={`${marks.className} rounded-[0.625rem] p-1 ${marks['data-size'] === 'large' ? 'w-90' : 'w-70'}`}
        onKeyDown={withRovingKeys(roving, props.onKeyDown)}
      />
    )
  }
}

export const MenuLookPopoverContent = makeMenuLookPopoverPanel(PopoverContent)
