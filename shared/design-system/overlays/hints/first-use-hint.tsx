/*
 * Shows a tip about a control until it is learned, either in a popover that points at the control
 * or as a line in the flow of the page. `useFirstUseHint` decides by id whether a tip is still
 * due, and its `learn` ends it, so both forms share one record. The popover form adds a delay and
 * a beacon on the control, and it counts a click on the control, the dismiss button and a close
 * asked for by the popover alike as learning.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { IconButton } from '@quendal/design-system/icon-button'
import { isKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { MOTION_HINT_BEACON } from '@quendal/design-system/layers/motion'
import { FLOATING_PANEL_CLASS } from '@quendal/design-system/layers/surfaces'
import {
  Popover,
  PopoverAnchor,
  PopoverArrow,
  PopoverContent,
  type PopoverContentProps,
} from '@quendal/design-system/popover'
import { XGlyph } from '@quendal/icons/glyphs'
import { Slot } from 'radix-ui'
import { type ReactElement, type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import { useFirstUseHint } from './learned-hints'

/** The lengths that titles and details are written to. Nothing is cut to them. */
export const FIRST_USE_HINT_TITLE_MAX = 32
export const FIRST_USE_HINT_DETAIL_MAX = 60

const BEACON_ATTR = 'data-orvek-hint-beacon'
/**
 * Both forms are polite live regions, so a screen reader can announce the tip without the focus
 * moving to it.
 */
const STATUS = { role: 'status', 'aria-live': 'polite', 'data-testid': 'first-use-hint' } as const
const CAPSULE_CLASS = 'items-center gap-1 rounded-full py-1 ps-3.5 pe-1 text-callout'

/**
 * Cancelling these popover events keeps the focus where it is on opening, and keeps the tip open
 * when the person presses elsewhere.
 */
const refuse = (event: Event) => event.preventDefault()

interface HintProps {
  id: string
  title: ReactNode
  when?: boolean
}

interface FirstUseHintProps extends HintProps, Pick<PopoverContentProps, 'side' | 'align'> {
  detail?: ReactNode
  delayMs?: number
  /** "none" for no beacon. */
  beacon?: string
  /** A selector: the element inside the control that carries the beacon, and at which the tip points. */
  pulse?: string
  /** The control that the tip is about. */
  children: ReactElement
}

/**
 * Answers true once `wanted` has held for `delayMs` without a break. If it falls after 400 of 600
 * ms, the timer is cleared and the next wait counts the full 600 again.
 */
function useOpenAfter(wanted: boolean, delayMs: number): boolean {
  const [waited, setWaited] = useState(false)
  useEffect(() => {
    if (!wanted) return setWaited(false)
    const timer = setTimeout(() => setWaited(true), delayMs)
    return () => clearTimeout(timer)
  }, [wanted, delayMs])
  // `wanted` is checked here as well, so the answer turns false in the same render and not one
  // effect later.
  return wanted && waited
}

function TipBody({ title, detail, onDismiss }: { title: ReactNode; detail?: ReactNode; onDismiss(): void }) {
  return (
    <>
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">{title}</span>
        {isGiven(detail) && <span className="line-clamp-2 text-footnote text-muted-foreground">{detail}</span>}
      </span>
      <IconButton icon={XGlyph} aria-label="Dismiss tip" className="shrink-0 rounded-full" onClick={onDismiss} />
    </>
  )
}

/** A tip that points at a control until the person uses the control or dismisses the tip. */
export function FirstUseHint(props: FirstUseHintProps) {
  const {
    id,
    title,
    detail,
    when = true,
    side = 'top',
    align = 'end',
    delayMs = 600,
    beacon = 'capsule',
    pulse,
  } = props
  const { visible, learn } = useFirstUseHint(id)
  // A false `when` hides the tip without learning it. Once it is true again, the delay starts
  // over.
  const open = useOpenAfter(visible && when, delayMs)
  const showsBeacon = open && beacon !== 'none'
  const control = useRef<HTMLElement>(null)

  // Stands in for an element as the popover's anchor. The target is looked up at each measurement,
  // so it may be replaced meanwhile; a `pulse` that matches nothing falls back to the control, and
  // a missing control to an empty box. The memo keeps the anchor's identity until `pulse` changes.
  const anchor = useMemo(() => {
    const pointedAt = () => (pulse && control.current?.querySelector(pulse)) || control.current
    const box = {
      getBoundingClientRect: () => pointedAt()?.getBoundingClientRect() ?? new DOMRect(),
      // Through this the positioning follows the control when its list scrolls.
      get contextElement() {
        return control.current ?? undefined
      },
    }
    return { current: box }
  }, [pulse])

  // An element inside the control belongs to the caller's own markup, so the beacon is put on it
  // through the DOM and has to be taken off again in the cleanup. Without `pulse`, the slot below
  // carries the beacon as props.
  useEffect(() => {
    const pulsing = showsBeacon && pulse ? control.current?.querySelector(pulse) : undefined
    if (!pulsing) return
    pulsing.classList.add(MOTION_HINT_BEACON)
    pulsing.setAttribute(BEACON_ATTR, beacon)
    return () => {
      pulsing.classList.remove(MOTION_HINT_BEACON)
      pulsing.removeAttribute(BEACON_ATTR)
    }
  }, [showsBeacon, pulse, beacon])

  // The slot puts these props on the caller's element itself, with no wrapper. Capturing the click
  // counts the use even if something inside stops the event, and a click before the tip is open
  // teaches nothing.
  const marked = (
    <Slot.Root
      ref={control}
      {...(open && { 'data-orvek-first-use-hint': id, onClickCapture: learn })}
      {...(showsBeacon && !pulse && { className: MOTION_HINT_BEACON, [BEACON_ATTR]: beacon })}
    >
      {props.children}
    </Slot.Root>
  )
  // The control stands outside the popover's root: it may be the trigger of a popover of the caller's.
  return (
    <>
      {marked}
      <Popover open={open} onOpenChange={learn}>
        <PopoverAnchor virtualRef={anchor} />
        <PopoverContent
          {...STATUS}
          {...{ side, align }}
          data-detail={flag(isGiven(detail))}
          sideOffset={8}
          arrowPadding={16}
          sizing="content"
          padding="none"
          surface="solid"
          className={cn('flex min-w-0 overflow-visible', CAPSULE_CLASS, isGiven(detail) && 'rounded-2xl py-2')}
          onOpenAutoFocus={refuse}
          onInteractOutside={refuse}
          onCloseAutoFocus={(event) => {
            // The popover's own return of focus is refused. The control gets the focus just when
            // it has dropped to the body and the person is using the keyboard, so focus already
            // placed elsewhere stays there.
            refuse(event)
            if (document.activeElement === document.body && isKeyboardFocus()) focusInPlace(control.current)
          }}
        >
          <TipBody title={title} detail={detail} onDismiss={learn} />
          <PopoverArrow
            width={10}
            height={5}
            className="fill-popover drop-shadow-[0_1px_0_hsl(var(--foreground)/0.15)]"
          />
        </PopoverContent>
      </Popover>
    </>
  )
}

/** The same tip in the flow of the page. */
export function FirstUseHintLine({ id, title, when = true, className }: HintProps & { className?: string }) {
  // Without delay or beacon: it shows as soon as the hint is due and `when` allows it.
  const { visible, learn } = useFirstUseHint(id)
  if (!visible || !when) return null
  return (
    <span
      {...STATUS}
      data-orvek-first-use-hint={id}
      className={cn('inline-flex max-w-full', FLOATING_PANEL_CLASS, 'shadow-none', CAPSULE_CLASS, className)}
    >
      <TipBody title={title} onDismiss={learn} />
    </span>
  )
}
