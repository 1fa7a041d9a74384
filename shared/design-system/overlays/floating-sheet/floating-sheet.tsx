/*
 * Draws a panel fixed to an edge or the middle of the window, with an optional backdrop, a head, a
 * scrolling body and an optional footer. The caller owns the open state: `isOpen` drives the hooks
 * that hold the page, keep the scroll offset and move the focus, while Escape, the backdrop and
 * the close button just call back and wait for new props. `sheetBox` works out place and size as
 * inline styles, and the classes chosen here add the corners and the way the panel leaves. Since
 * the panel stays mounted when closed, its children keep their state between openings.
 */
import { knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { isGiven, isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { besideNotices, type TabNeighbours, useTabRing } from '@quendal/design-system/focus/tab-ring'
import { useEscapeLayer } from '@quendal/design-system/layers/escape-stack'
import { useModalLayer } from '@quendal/design-system/layers/layer-counts'
import { MOTION_OVERLAY, PANEL_MOTION_CLASS } from '@quendal/design-system/layers/motion'
import { TEXTURED_CLASS, WINDOW_SURFACE_CLASS } from '@quendal/design-system/layers/surfaces'
import { XGlyph } from '@quendal/icons/glyphs'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import { type AriaRole, type HTMLAttributes, type ReactNode, useRef, useState } from 'react'
import { hasSpacing, type SheetPlace, sheetBox } from './sheet-box'
import { useKeptScroll, usePageHold, useSheetFocus, useTitleId } from './use-open-sheet'

/** How each closed sheet is out of the way, and its corners when it touches the window's edge. */
const POSITIONS = {
  right: { away: 'translate-x-full', corners: 'rounded-l-2xl' },
  left: { away: '-translate-x-full', corners: 'rounded-r-2xl' },
  top: { away: '-translate-y-full', corners: 'rounded-b-2xl' },
  bottom: { away: 'translate-y-full', corners: 'rounded-t-2xl' },
  center: { away: 'scale-95 opacity-0', corners: 'rounded-2xl' },
}

const ROUNDINGS = {
  none: 'rounded-none',
  sm: 'rounded-sm',
  md: 'rounded-md',
  lg: 'rounded-lg',
  xl: 'rounded-xl',
  '2xl': 'rounded-2xl',
  '3xl': 'rounded-3xl',
  full: 'rounded-[2rem]',
}

/**
 * `position` is taken out of `SheetPlace` and declared again in a wider form, because the
 * component resolves it to one of the five known places before `sheetBox` sees it.
 */
export interface FloatingSheetProps extends Omit<SheetPlace, 'position'> {
  isOpen: boolean
  onClose: () => void
  children?: ReactNode
  /**
   * Left undefined, the head shows "Sheet Title" in its place.
   */
  title?: ReactNode
  description?: ReactNode
  /** Stands beside the title. */
  headerContent?: ReactNode
  /**
   * Wins over `footerContent`, which is used when this is null or undefined.
   */
  footer?: ReactNode
  footerContent?: ReactNode
  position?: Word<keyof typeof POSITIONS>
  showCloseButton?: boolean
  /** The close button's icon. */
  closeButton?: ReactNode
  /**
   * Has no say once `onBackdropClick` is given or `holdsUnsentWork` is set.
   */
  closeOnBackdropClick?: boolean
  closeOnEsc?: boolean
  /** Only the close button closes it then. */
  holdsUnsentWork?: boolean
  /**
   * Takes effect off the phone form and with a spacing above 0; otherwise the position decides the
   * corners.
   */
  rounded?: WordOf<typeof ROUNDINGS>
  hasBackdrop?: boolean
  /** Replaces closing by a press on the backdrop. */
  onBackdropClick?: () => void
  initialFocus?: boolean
  lockScroll?: boolean
  preserveScrollPosition?: boolean
  role?: AriaRole
  className?: string
  contentClassName?: string
  headerClassName?: string
  footerClassName?: string
  backdropClassName?: string
  /**
   * A `className` in here is overwritten by the head's own; use `headerClassName` to add classes.
   */
  headerAttributes?: HTMLAttributes<HTMLElement>
}

/** Without a control inside, the sheet itself keeps the keyboard. */
function keptInside(sheet: HTMLElement): TabNeighbours {
  // The fallback to the sheet works because it carries `tabIndex={-1}`: it can take the focus from
  // code without being a tab stop itself.
  const { before, after } = besideNotices(sheet)
  return { before: before ?? sheet, after: after ?? sheet }
}

/** A panel that slides in over the page. Closed it stays mounted, out of sight and out of reach. */
export function FloatingSheet(props: FloatingSheetProps) {
  const { isOpen, onClose, closeOnEsc = true, closeOnBackdropClick = true, holdsUnsentWork = false } = props
  // `respectHeader` is on here unless switched off, whereas `sheetBox` treats undefined as off.
  // That is why the resolved values are passed to it after the spread props and must stay behind
  // them.
  const { hasBackdrop = true, respectHeader = true, isMobile = false, spacing, onBackdropClick } = props
  const position = knownWord(POSITIONS, props.position) ?? 'right'
  // An open sheet without a backdrop is not modal: it gets no tab ring and `aria-modal` is false.
  // It still holds the page, because that hangs on `isOpen` and `lockScroll` alone.
  const isModal = isOpen && hasBackdrop
  // The element is held twice. The state makes the component render again once the element exists,
  // so that `useTabRing` receives it; the ref below lets the layout effects read it during the
  // very commit that mounts it.
  const [sheet, setSheet] = useState<HTMLElement | null>(null)
  const sheetRef = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLDivElement>(null)
  const titleId = useTitleId(isOpen)

  // On closing, React runs the layout cleanups of these hooks before their new effects. So the
  // body's scroll offset is read and the page's hold released before `useSheetFocus` hands the
  // focus back.
  useModalLayer(isModal)
  usePageHold(isOpen, props.lockScroll ?? true)
  useKeptScroll(body, isOpen, props.preserveScrollPosition ?? true)
  useSheetFocus(sheetRef, isOpen, props.initialFocus ?? true)
  const keepTabInside = useTabRing(isModal ? sheet : null, keptInside)
  useEscapeLayer(isOpen, (event) => {
    // With `closeOnEsc` off, the key is passed on with its default action intact. With unsent work
    // it is still taken here, so the press is used up although nothing closes.
    if (!closeOnEsc) return 'pass'
    event.preventDefault()
    if (!holdsUnsentWork) onClose()
    return undefined
  })

  // The order is the rule: unsent work blocks the press altogether, then a handler of the caller's
  // replaces closing, even where `closeOnBackdropClick` is false, and the plain close comes last.
  function pressBackdrop(): void {
    if (holdsUnsentWork) return
    if (onBackdropClick) onBackdropClick()
    else if (closeOnBackdropClick) onClose()
  }

  const attributes = {
    role: props.role ?? 'dialog',
    'aria-modal': isModal,
    'aria-hidden': !isOpen,
    'aria-labelledby': isGiven(props.title ?? 'Sheet Title') ? titleId : undefined,
    onKeyDown: isModal ? keepTabInside : undefined,
  }
  // On the phone form every position but the bottom fills the window down from the header's room,
  // so it fades instead of sliding. A closed "right" sheet gets `opacity-0` there, a closed
  // "bottom" one still gets `translate-y-full`.
  const fades = isMobile && position !== 'bottom'
  // With spacing "4" and rounded "lg" this gives `rounded-lg`, and without `rounded` it gives
  // `rounded-2xl`. Spacing "0" counts as none, so a "right" sheet then gets `rounded-l-2xl`
  // whatever `rounded` says. On the phone form only the bottom sheet has round corners.
  const corners = isMobile
    ? position === 'bottom' && 'rounded-t-2xl'
    : hasSpacing(spacing)
      ? (ownValue(ROUNDINGS, props.rounded) ?? ROUNDINGS['2xl'])
      : POSITIONS[position].corners
  return (
    <>
      {isModal && (
        <div
          aria-hidden
          data-testid="floating-sheet-backdrop"
          className={cn(
            'fixed inset-0 z-40 bg-(--orvek-overlay-scrim-soft)',
            respectHeader && 'top-10',
            isMobile && 'backdrop-blur-[2px]',
            MOTION_OVERLAY,
            props.backdropClassName,
          )}
          onClick={pressBackdrop}
        />
      )}
      <div
        ref={useMergedRefs<HTMLDivElement>(sheetRef, setSheet)}
        {...attributes}
        tabIndex={-1}
        inert={!isOpen}
        data-testid="floating-sheet"
        className={cn(
          'fixed z-50 flex flex-col overflow-hidden shadow-(--orvek-shadow-window)',
          WINDOW_SURFACE_CLASS,
          TEXTURED_CLASS,
          PANEL_MOTION_CLASS,
          // Its shadow would be seen over the window's edge. Opening, it has to be visible at once to take the keyboard.
          isOpen
            ? 'transition-[translate,scale,opacity]'
            : 'pointer-events-none invisible transition-[translate,scale,opacity,visibility]',
          !isOpen && (fades ? 'opacity-0' : POSITIONS[position].away),
          corners,
          props.className,
        )}
        style={sheetBox({ ...props, position, isMobile, respectHeader })}
      >
        <SheetHead {...props} isMobile={isMobile} titleId={titleId} />
        <div
          ref={body}
          data-testid="floating-sheet-content"
          className={cn(
            'min-h-0 flex-auto overflow-y-auto overscroll-contain',
            isMobile && 'p-4',
            !isGiven(props.footer ?? props.footerContent) && 'pb-[env(safe-area-inset-bottom)]',
            props.contentClassName,
          )}
        >
          {props.children}
        </div>
        {isGiven(props.footer ?? props.footerContent) && (
          <div
            data-testid="floating-sheet-footer"
            className={cn(
              'shrink-0 border-t pb-[env(safe-area-inset-bottom)]',
              isMobile && 'sticky bottom-0 bg-muted',
              props.footerClassName,
            )}
          >
            {props.footer ?? props.footerContent}
          </div>
        )}
      </div>
    </>
  )
}

/**
 * A text title becomes a heading and other content a plain block, both under the same `titleId`,
 * so the sheet's label finds either. The close button calls `onClose` directly and so works with
 * unsent work too.
 */
function SheetHead(props: FloatingSheetProps & { titleId: string | undefined }) {
  const { title = 'Sheet Title', description, headerContent, showCloseButton = true, isMobile, titleId } = props
  // An undefined title has already become "Sheet Title" here, so leaving it out keeps the head. A
  // description alone does not.
  if (!isGiven(title) && !showCloseButton && !isGiven(headerContent)) return null
  return (
    <header
      {...props.headerAttributes}
      className={cn(
        'flex shrink-0 items-start gap-2 border-b p-4',
        isMobile && 'sticky top-0 bg-muted',
        props.headerClassName,
      )}
    >
      <div className="min-w-0 flex-1">
        {isText(title) && title !== '' ? (
          <h2 id={titleId} className={cn('wrap-anywhere', isMobile ? 'text-title-2' : 'text-title-3')}>
            {title}
          </h2>
        ) : (
          isGiven(title) && <div id={titleId}>{title}</div>
        )}
        {isText(description) && description !== '' ? (
          <p className="wrap-anywhere text-callout text-muted-foreground">{description}</p>
        ) : (
          description
        )}
      </div>
      {headerContent}
      {showCloseButton && (
        <Button
          variant="quiet"
          placement="sheet-close"
          aria-label="Close"
          data-testid="floating-sheet-close"
          icon={props.closeButton ?? <XGlyph />}
          onClick={() => props.onClose()}
        />
      )}
    </header>
  )
}
