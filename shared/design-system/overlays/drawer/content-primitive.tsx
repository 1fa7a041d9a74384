/*
 * Draws the panel of a drawer on vaul's content and ties it to the design system's window layer.
 * The root's context gives the way to close it, the drawer's context its edge and the phone sheet,
 * if there is one. The press guard is made first, since the layer takes its handlers in; both are
 * spread after the caller's props and so win over them. The effects work on the element that the
 * layer hands back, and wait until there is one.
 */
import { flag } from '@quendal/design-system/attributes'
import { DialogRootContext } from '@quendal/design-system/dialog/contexts'
import { useWindowLayer } from '@quendal/design-system/dialog/window-layer'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { pressKeepsItsTarget } from '@quendal/design-system/focus/press-guard'
import { holdPhoneMenusFixed } from '@quendal/design-system/layers/phone-menus'
import { MENU_CHOICE_EVENT } from '@quendal/design-system/menu-parts/menu-choice'
import { type ComponentProps, type CSSProperties, Suspense, use, useEffect } from 'react'
import { Drawer as Primitive } from 'vaul'
import { readTranslateY, shouldCloseSheet } from './phone-sheet'
import { DrawerContext, type PhoneSheet } from './root'

/** For so long a phone sheet is still sliding in, and a second tap of the finger that opened it means nothing. */
const JUST_OPENED_MS = 450

export interface DrawerContentPrimitiveProps extends ComponentProps<typeof Primitive.Content> {
  /** A choice in a menu inside the drawer closes the drawer too. */
  closeOnMenuChoice?: boolean
}

/**
 * Without a phone sheet this is undefined and the attribute is left out; a sheet that slides in
 * gets an empty mark, which still matches a bare attribute selector.
 */
export const phoneSheetMark = (sheet: PhoneSheet | undefined) => sheet && (sheet.handover ? 'handover' : '')

function phoneSheetStyle({ geometry, atRest }: PhoneSheet) {
  // With a rest of 400 and a full height of 700, the offset is 300: `hidden` is 300px at rest and
  // 0px when pulled up, while `start` stays at 300px.
  return {
    '--phone-sheet-full': `${geometry.full}px`,
    '--phone-sheet-hidden': `${atRest ? geometry.restOffset : 0}px`,
    '--phone-sheet-start': `${geometry.restOffset}px`,
  } as CSSProperties
}

export function DrawerContentPrimitive({ closeOnMenuChoice, style, children, ...props }: DrawerContentPrimitiveProps) {
  const root = use(DialogRootContext)
  const { direction, fit, phoneSheet } = use(DrawerContext)
  // A tap 449 ms after the opening still counts as early, one at 450 ms no longer. Without a phone
  // sheet nothing does.
  const justOpened = () => phoneSheet !== undefined && Date.now() - phoneSheet.openedAt < JUST_OPENED_MS
  // After a handover the sheet stands in place from the start, so a press on it is not taken for
  // one on a moving target.
  const guard = pressKeepsItsTarget(props, { moving: () => justOpened() && !phoneSheet?.handover })
  const layer = useWindowLayer(root, true, { ...props, ...guard })
  const { element } = layer
  const setOpen = root?.setOpen
  const isPhoneSheet = phoneSheet !== undefined

  useEffect(() => (element && direction === 'bottom' ? holdPhoneMenusFixed() : undefined), [element, direction])

  useEffect(() => {
    if (!element || !closeOnMenuChoice) return
    const close = () => setOpen?.(false)
    element.addEventListener(MENU_CHOICE_EVENT, close)
    return () => element.removeEventListener(MENU_CHOICE_EVENT, close)
  }, [element, closeOnMenuChoice, setOpen])

  // The package leaves its last snap position behind.
  useEffect(() => {
    if (element && isPhoneSheet) return () => element.style.setProperty('transform', 'translate3d(0, 0, 0)')
  }, [element, isPhoneSheet])

  return layer.wrap(
    <Primitive.Content
      data-orvek-entrance="none"
      data-direction={direction}
      data-fit={flag(fit)}
      data-phone-sheet={phoneSheetMark(phoneSheet)}
      data-phone-sheet-rest={flag(phoneSheet?.atRest)}
      {...props}
      {...guard}
      {...layer.props}
      style={{ ...(phoneSheet && phoneSheetStyle(phoneSheet)), ...style }}
      onOpenAutoFocus={(event) => {
        // The caller's handler runs first: if it has put the focus inside the drawer, the check
        // below leaves it there.
        props.onOpenAutoFocus?.(event)
        // The package focuses nothing, lest a phone's keyboard come up. The keys must come into the drawer all the same.
        if (!element?.contains(document.activeElement)) focusInPlace(element)
      }}
      onPointerDownOutside={(event) => {
        layer.props.onPointerDownOutside?.(event)
        // Preventing the default keeps the drawer open on this press.
        if (justOpened() || layer.holdsWindow()) event.preventDefault()
      }}
      onPointerUp={(event) => {
        props.onPointerUp?.(event)
        const y = readTranslateY(event.currentTarget)
        // With a rest of 400 and an offset of 300, the sheet closes once y is over 400, a quarter
        // of its rest below the resting place; at exactly 400 it stays. Where `dismissible` is
        // false, the root's `setOpen` drops the false and nothing closes.
        if (phoneSheet && y !== undefined && shouldCloseSheet(phoneSheet.geometry, y)) setOpen?.(false)
      }}
    >
      <Suspense fallback={null}>{children}</Suspense>
    </Primitive.Content>,
  )
}
