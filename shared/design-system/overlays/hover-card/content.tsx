/*
 * Draws the panel of a hover card, bare or with the usual look. The open state comes from
 * `useHoverCard`, and so does `intent`, which the panel tells about its element and about the
 * pointer, focus and keys over it. The panel itself decides just two things: when Tab leaves the
 * card, and which outside events may not close it.
 */
import { cn } from '@quendal/design-system/cn'
import { tabbablesIn } from '@quendal/design-system/focus/focus-moves'
import { MOTION_POPPER } from '@quendal/design-system/layers/motion'
import { FLOATING_PANEL_CLASS } from '@quendal/design-system/layers/surfaces'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { composeEventHandlers } from 'radix-ui/internal'
import { type KeyboardEvent, useCallback, useRef } from 'react'
import { AnchoredPanel, type AnchoredPanelProps } from './anchored-panel'
import { useHoverCard } from './root'

type HoverPanelProps = Omit<AnchoredPanelProps, 'root'>

/** Radix calls a popover's content a dialog, which a plain hover card is not. */
const NO_DIALOG = { role: undefined }

/** A hover card's panel without a look. */
export function HoverPanel(props: HoverPanelProps) {
  // The inner panel is mounted per opening, so its refs start afresh and its document listener
  // exists only while the card is open.
  return useHoverCard().root.open ? <OpenHoverPanel {...props} /> : null
}

function OpenHoverPanel({ ref, className, ...props }: HoverPanelProps) {
  const { root, intent, contentId } = useHoverCard()
  // On the same clock as an event's `timeStamp`. Before any field is left, the value lies below
  // every time stamp and holds nothing back.
  const fieldLeftAt = useRef(Number.NEGATIVE_INFINITY)
  // Kept stable, because a new ref function on each render could make React detach and attach
  // again, clearing `intent.card` in between.
  const register = useCallback(
    (card: HTMLDivElement) => {
      intent.card = card
      document.addEventListener('pointerover', intent.overPage)
      return () => {
        intent.card = null
        document.removeEventListener('pointerover', intent.overPage)
      }
    },
    [intent],
  )

  function tabOutOfCard(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'Tab' || isImeKey(event)) return
    // Between the card's controls Tab is left to the browser. Only the last one, or the first with
    // Shift, leads out.
    if (event.target !== tabbablesIn(event.currentTarget).at(event.shiftKey ? 0 : -1)) return
    // Forwards, the key then does its own work, and leads from the trigger to what follows it.
    if (event.shiftKey) event.preventDefault()
    // Backwards, the default is prevented first, or the browser would move on from where the focus
    // has just been put.
    intent.handBack()
  }

  // Focus moving elsewhere and presses on the trigger do not close the card. With a field left at
  // 5003 ms, a press stamped 5000 is held back too, while one stamped 6000 goes through.
  const onInteractOutside: HoverPanelProps['onInteractOutside'] = (event) => {
    const { originalEvent: cause } = event.detail
    const onTrigger = event.target instanceof Node && intent.trigger?.contains(event.target)
    // The press that leaves a field commits it, and the answer must have somewhere to be seen.
    if (cause.type === 'focusin' || onTrigger || cause.timeStamp <= fieldLeftAt.current) event.preventDefault()
  }

  // The composed handlers run the caller's first, and ours is skipped if that one prevents the
  // default. `id` and `role` stand before the spread, so a caller can replace them.
  return (
    <AnchoredPanel
      id={contentId}
      {...NO_DIALOG}
      className={cn('z-[10001] select-text outline-none', className)}
      {...props}
      root={root}
      ref={useMergedRefs(register, ref)}
      onOpenAutoFocus={(event) => event.preventDefault()}
      onCloseAutoFocus={() => intent.cardClosed()}
      onEscapeKeyDown={composeEventHandlers(props.onEscapeKeyDown, () => {
        // Focus is handed back only if it was in the card; Escape pressed while it is elsewhere
        // leaves it there.
        if (intent.card?.contains(document.activeElement)) intent.handBack()
      })}
      onInteractOutside={composeEventHandlers(props.onInteractOutside, onInteractOutside)}
      onPointerOver={composeEventHandlers(props.onPointerOver, (event) => intent.overCard(event))}
      onPointerLeave={composeEventHandlers(props.onPointerLeave, (event) => intent.leave(event))}
      onFocus={composeEventHandlers(props.onFocus, () => intent.focusCard())}
      onBlur={composeEventHandlers(props.onBlur, (event) => {
        if (event.target instanceof HTMLInputElement) fieldLeftAt.current = performance.now()
        intent.blur()
      })}
      onKeyDown={composeEventHandlers(props.onKeyDown, tabOutOfCard)}
    />
  )
}

export interface HoverCardContentProps extends HoverPanelProps {
  animated?: boolean
}

/**
 * The remaining props are spread last, so `align` and `sideOffset` are defaults that a caller can
 * change.
 */
export function HoverCardContent({ animated = true, className, ...props }: HoverCardContentProps) {
  return (
    <HoverPanel
      data-slot="hover-card-content"
      align="center"
      sideOffset={4}
      className={cn(
        'wrap-anywhere w-64 max-w-[calc(100vw-16px)] rounded-xl p-4',
        FLOATING_PANEL_CLASS,
        animated && MOTION_POPPER,
        className,
      )}
      {...props}
    />
  )
}
