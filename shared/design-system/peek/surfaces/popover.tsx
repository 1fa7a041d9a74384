/*
 * Draws a card in a Radix popover, or hands it to `PeekSheet` when the presentation chosen for
 * this opening is the sheet. Both forms read and write the same open state through `root`, so the
 * trigger, a close from inside the popover and the owner's own value meet in one place. The panel
 * is mounted only while that state is open, and the same state drives the peek hold and the focus
 * return.
 */
import { useFocusReturn } from '@quendal/design-system/focus/focus-return'
import { AnchoredPanel, type AnchoredPanelProps } from '@quendal/design-system/hover-card/anchored-panel'
import { FrontLayerMark } from '@quendal/design-system/layers/layer-counts'
import { MOTION_POPPER_AT_REST } from '@quendal/design-system/layers/motion'
import { useOverlayRoot } from '@quendal/design-system/layers/overlay-root'
import type { OpenStateProps } from '@quendal/design-system/layers/use-open-state'
import { Popover } from 'radix-ui'
import { type ReactElement, useMemo } from 'react'
import { usePeekHold } from '../card/hold'
import { PEEK_PANEL, type PeekPlacement } from './panel-look'
import { PEEK_LABEL, type PeekSurfaceProps, useShowsAsSheet } from './presentation'
import { RememberedAnchor } from './remembered-anchor'
import { PeekSheet } from './sheet'

export interface PeekPopoverProps
  extends PeekSurfaceProps,
    PeekPlacement,
    Omit<OpenStateProps, 'defaultOpen'>,
    Pick<AnchoredPanelProps, 'onOpenAutoFocus' | 'onCloseAutoFocus'> {
  trigger?: ReactElement
  /** What the card is placed against, when that is not the trigger. */
  anchor?: Element | null
}

/** Shows its card from a press on the trigger, or from its owner's word, until it is closed. */
export function PeekPopover(props: PeekPopoverProps) {
  const {
    trigger,
    anchor,
    children,
    side = 'bottom',
    align = 'start',
    container,
    label = PEEK_LABEL,
    sheetFooter,
  } = props
  const root = useOverlayRoot(props)
  // The memo keeps one `RememberedAnchor` for each element: a new one on every render would forget
  // the last rectangle, which is needed once the element has left the page. Without an anchor no
  // `Popover.Anchor` is drawn, and Radix places the panel against the trigger.
  const anchorRef = useMemo(() => anchor && { current: new RememberedAnchor(anchor) }, [anchor])
  const returnFocus = useFocusReturn(props.onCloseAutoFocus, root.open)
  usePeekHold(root.open)

  // The hooks stand above this branch, so their order stays the same whichever form is drawn.
  if (useShowsAsSheet(root.open, props.presentation)) {
    return (
      <PeekSheet {...{ trigger, label, sheetFooter }} open={root.open} onOpenChange={root.setOpen}>
        {children}
      </PeekSheet>
    )
  }
  return (
    <Popover.Root open={root.open} onOpenChange={root.setOpen}>
      {trigger && <Popover.Trigger asChild>{trigger}</Popover.Trigger>}
      {anchorRef && <Popover.Anchor virtualRef={anchorRef} />}
      {root.open && (
        <AnchoredPanel
          {...PEEK_PANEL}
          {...{ root, side, align, container }}
          aria-label={label}
          className={`z-[10000] outline-none ${MOTION_POPPER_AT_REST}`}
          onOpenAutoFocus={(event) => {
            // The owner is asked first, and by preventing the default it keeps the focus where it
            // has put it.
            props.onOpenAutoFocus?.(event)
            if (event.defaultPrevented) return
            // The panel takes the keyboard, not its first control: that may be a field, or a button that deletes.
            event.preventDefault()
            if (event.target instanceof HTMLElement) event.target.focus({ preventScroll: true })
          }}
          onCloseAutoFocus={returnFocus}
        >
          <FrontLayerMark />
          {children}
        </AnchoredPanel>
      )}
    </Popover.Root>
  )
}
