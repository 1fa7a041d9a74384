/*
 * Draws a dialog's content into a portal, as a bottom sheet, a floating window or a card over a
 * scrim. The outer component settles where to draw and waits while that is open; the inner one
 * works out from modality, look and page width which form the card takes, how high it lies and
 * what a press outside does. The card's element is kept in state, and contexts hand it to the
 * children along with the close slot, the drag handle and the title count.
 */
import { flag, knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { tabStopsIn } from '@quendal/design-system/focusable'
import { InsidePopoverContext } from '@quendal/design-system/layers/inside-popover'
import { MOTION_BOTTOM_SHEET, MOTION_DIALOG } from '@quendal/design-system/layers/motion'
import { type PortalContainer, PortalContainerProvider } from '@quendal/design-system/layers/portal-container'
import { TEXTURED_CLASS, WINDOW_SURFACE_CLASS } from '@quendal/design-system/layers/surfaces'
import { useIsMobile } from '@quendal/kit/media-query'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { Dialog as Primitive } from 'radix-ui'
import { type ComponentProps, use, useMemo, useState } from 'react'
import { DialogCloseRow, HeaderCloseSlotProvider, useCloseButtonSlot } from './close-slot'
import { DialogContentPrimitive } from './content-primitive'
import {
  DialogContainerContext,
  DialogRootContext,
  ModalityDefaultedContext,
  NestedTargetContext,
  useDialogModal,
} from './contexts'
import { isEscapeOfSomethingElse, useSteppingBack, useWindowDrag, WindowHandleContext } from './floating-window'
import { useLook } from './look'
import { useMountedCount } from './mounted-count'
import { DialogOverlay } from './root'
import { DIALOG_PADDINGS, DIALOG_SIZES, type SCRIMS, SHEET_FORM_PADDINGS } from './sizes'
import { CountTitleContext, DialogTitle } from './texts'
import { treeContainsComponent } from './tree-contains-component'
import { useDialogTarget } from './window-portal'

// Centred by its margins, not by a translate, which would cut off the menus and popovers that open inside it.
const CARD_CLASS = 'inset-0 m-auto h-fit max-h-[85dvh] rounded-2xl border'
// The engine would cut them off at the edge of a card that can scroll. Tips are short, and stop nobody from scrolling.
const STILL_BELOW_MENUS_CLASS =
  'has-[>[data-radix-popper-content-wrapper]>:not([data-slot=tooltip-content])]:overflow-hidden'
/**
 * Comes last in the card's class list, after the caller's own classes, so that a `top-0` meant for
 * the card does not lift the sheet off the bottom edge.
 */
const SHEET_FORM_CLASS =
  'orvek-mobile-sheet inset-x-0 top-auto bottom-0 m-0 max-h-[90dvh] w-full max-w-none translate-none overflow-y-auto rounded-none rounded-t-2xl border-x-0 border-b-0'

export interface DialogContentProps extends ComponentProps<typeof Primitive.Content> {
  /** False keeps the card on phones. */
  mobileSheet?: boolean
  /**
   * Without effect in the desktop look, which gets no motion class in any case.
   */
  animated?: boolean
  showCloseButton?: boolean
  container?: PortalContainer
  /** Lets a press outside close a floating window. */
  dismissOnOutsideClick?: boolean
  /**
   * A word that is not in the table counts as `md`.
   */
  size?: WordOf<typeof DIALOG_SIZES>
  padding?: WordOf<typeof DIALOG_PADDINGS>
  height?: Word<'auto' | 'tall'>
  surface?: Word<'none'>
  textured?: boolean
  scrim?: WordOf<typeof SCRIMS>
}

export function DialogContent({ container, scrim, ...props }: DialogContentProps) {
  const { container: target, waiting } = useDialogTarget(DialogRootContext, container)
  const modal = useDialogModal()
  // While the target is awaited neither scrim nor card mounts, so nothing has to move once it is
  // there.
  if (waiting) return null
  return (
    <Primitive.Portal container={target} forceMount={props.forceMount}>
      {modal && <DialogOverlay scrim={scrim} />}
      <DialogCard {...props} target={target} />
    </Primitive.Portal>
  )
}

/** Mounted for one opening. */
function DialogCard({
  target,
  mobileSheet = true,
  animated = true,
  showCloseButton = true,
  dismissOnOutsideClick = false,
  size: givenSize,
  padding: givenPadding,
  height,
  surface,
  textured,
  className,
  style,
  children,
  ...props
}: Omit<DialogContentProps, 'container' | 'scrim'> & { target: PortalContainer }) {
  const modal = useDialogModal()
  const defaulted = use(ModalityDefaultedContext)
  const isDesktopLook = useLook() === 'desktop'
  // The media query stands first, since a hook must run in every render. The desktop look rules
  // out the sheet even on a phone.
  const isSheet = useIsMobile() && mobileSheet && !isDesktopLook
  // Switches on dragging, and with a defaulted modality stepping back too. A sheet does neither,
  // even when it is not modal.
  const floating = !modal && !isSheet
  // A window that a narrowed viewport has made a sheet has no scrim, and holds what was typed like any window.
  const staysOpen = (floating || (!modal && defaulted)) && !dismissOnOutsideClick
  // The class tables below are indexed with these words, so an unknown one has to fall back first:
  // `size="constructor"` becomes `md`.
  const size = knownWord(DIALOG_SIZES, givenSize) ?? 'md'
  const padding = knownWord(DIALOG_PADDINGS, givenPadding) ?? 'default'
  const isTall = height === 'tall'

  // State and not a plain ref: the hooks and contexts below take the element itself, and need
  // another render once it exists.
  const [card, setCard] = useState<HTMLDivElement | null>(null)
  const drag = useWindowDrag(card, floating)
  // Picks the z-index. A modal or defaulted dialog lies at 10000, and a defaulted window that was
  // sent back at 999; one whose caller chose to have it not modal stays at 900.
  const { sentBack, onPressOrFocus } = useSteppingBack(card, floating && defaulted)
  // The slot is null when the button is turned off or the look is the desktop's; then no header
  // can claim it, and the row of its own is left out as well.
  const close = useCloseButtonSlot(showCloseButton && !isDesktopLook)
  // Titles are looked for in two ways, by this count of mounted ones and by a search through the
  // children. Only when both find none does the card add a hidden title, "Dialog", to have a name.
  const [titles, countTitle] = useMountedCount()
  const nested = useMemo(() => ({ target }), [target])
  // Not before the first layout, in which titles count themselves.
  const needsTitle =
    card && titles === 0 && ![DialogTitle, Primitive.Title].some((title) => treeContainsComponent(children, title))

  // The caller decides first. A sheet whose first tab stop is the close button then refuses
  // Radix's focus move, and the card itself takes the focus, unless something inside already has
  // it. Without that last step a refused move would leave the keyboard outside the dialog.
  function onOpenAutoFocus(event: Event) {
    props.onOpenAutoFocus?.(event)
    if (isSheet && card && tabStopsIn(card)[0]?.dataset.slot === 'dialog-close') event.preventDefault()
    if (event.defaultPrevented && !card?.contains(document.activeElement)) focusInPlace(card)
  }

  // What stands before the spread, such as `data-size`, a caller can replace. The handlers after
  // it would replace the caller's, which is why they call those themselves. The drag's style comes
  // after the caller's, or the window would not follow the pointer.
  return (
    <DialogContentPrimitive
      data-slot="dialog-content"
      data-size={size}
      data-padding={padding === 'default' ? undefined : padding}
      data-height={isTall ? 'tall' : undefined}
      data-desktop-sheet={flag(isDesktopLook)}
      {...props}
      ref={useMergedRefs(setCard, props.ref)}
      className={cn(
        'orvek-dialog-card fixed flex flex-col overflow-y-auto overscroll-contain p-(--dialog-pad)',
        WINDOW_SURFACE_CLASS,
        STILL_BELOW_MENUS_CLASS,
        isSheet ? ['border', SHEET_FORM_PADDINGS[padding]] : [CARD_CLASS, DIALOG_PADDINGS[padding]],
        isTall && (isSheet ? 'h-[90dvh]' : 'h-[85dvh]'),
        !isSheet && DIALOG_SIZES[size],
        animated && !isDesktopLook && (isSheet ? MOTION_BOTTOM_SHEET : MOTION_DIALOG),
        floating ? 'shadow-(--orvek-shadow-window) ring-1 ring-foreground/5' : 'shadow-(--orvek-shadow-panel)',
        surface === 'none' && 'border-0 bg-transparent shadow-none ring-0',
        textured && TEXTURED_CLASS,
        className,
        modal || defaulted ? (sentBack ? 'z-[999]' : 'z-[10000]') : 'z-[900]',
        isSheet && SHEET_FORM_CLASS,
      )}
      style={{ ...style, ...drag.style }}
      leavesEscape={floating ? isEscapeOfSomethingElse : undefined}
      onOpenAutoFocus={onOpenAutoFocus}
      onInteractOutside={(event) => {
        props.onInteractOutside?.(event)
        // Radix closes a dialog on an outside press unless the event is prevented. The caller's
        // handler has run by now, and can prevent it for a modal dialog too.
        if (staysOpen) event.preventDefault()
      }}
      onPointerDownCapture={(event) => {
        // Listens in the capture phase, so that a child that stops the event from bubbling does
        // not keep the window from hearing of the press.
        props.onPointerDownCapture?.(event)
        onPressOrFocus(event)
      }}
      onFocusCapture={(event) => {
        props.onFocusCapture?.(event)
        onPressOrFocus(event)
      }}
    >
      {needsTitle && <Primitive.Title className="sr-only">Dialog</Primitive.Title>}
      {close.slot && !close.claimed && <DialogCloseRow />}
      <HeaderCloseSlotProvider value={close.slot}>
        <DialogContainerContext value={card}>
          <NestedTargetContext value={nested}>
            <WindowHandleContext value={drag.handle}>
              <CountTitleContext value={countTitle}>
                <InsidePopoverContext value={false}>
                  <PortalContainerProvider container={card}>{children}</PortalContainerProvider>
                </InsidePopoverContext>
              </CountTitleContext>
            </WindowHandleContext>
          </NestedTargetContext>
        </DialogContainerContext>
      </HeaderCloseSlotProvider>
    </DialogContentPrimitive>
  )
}
