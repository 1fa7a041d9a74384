/*
 * Wraps the Radix trigger and decides which of its pointer and focus events may open or close the
 * tip. A move records where the pointer is and may start a short timer to open while another tip
 * is showing; a leave clears both timers, then closes at once or after a grace period. Each
 * handler calls the caller's own first. Opening and closing go through the root context, and
 * without one the trigger shows nothing by itself.
 */
import { isKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { offsetFrom } from '@quendal/design-system/tip-placement/boxes'
import { PRESSABLE_TARGETS } from '@quendal/design-system/tip-placement/page-targets'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { Tooltip as Primitive } from 'radix-ui'
import { type ComponentProps, type FocusEvent, type PointerEvent, use, useCallback, useEffect, useRef } from 'react'
import { agentHintAttributes } from './agent-hint'
import { nearestTrigger, TITLE_TOOLTIP_ATTR, TOOLTIP_BUBBLE, TOOLTIP_TRIGGER_ATTR } from './attributes'
import { followPagePointer, TooltipRootContext, tooltips } from './state'

const TOOLTIP_REOPEN_MS = 120
const TOOLTIP_LEAVE_CLOSE_MS = 300
const BUBBLE_SLACK_PX = 2

/**
 * A row that contains the trigger does not count as another target, nor does the tip's own bubble.
 * Leaving the window gives null, which counts as none.
 */
function isOtherTarget(entered: EventTarget | null, trigger: Element): boolean {
  const target = entered instanceof Element && entered.closest(`${PRESSABLE_TARGETS}, [title], [${TITLE_TOOLTIP_ATTR}]`)
  return target ? !target.contains(trigger) && !target.closest(TOOLTIP_BUBBLE) : false
}

function isPointerOnBubble(): boolean {
  const { pagePointer = { x: -1, y: -1 } } = tooltips
  return [...document.querySelectorAll(TOOLTIP_BUBBLE)].some((bubble) => {
    const { x, y } = offsetFrom(pagePointer, bubble.getBoundingClientRect())
    return Math.max(x, y) <= BUBBLE_SLACK_PX
  })
}

export function TooltipTrigger({ ref, ...props }: ComponentProps<typeof Primitive.Trigger>) {
  const root = use(TooltipRootContext)
  const { trigger: triggerRef, show } = root ?? {}
  const reopenTimer = useRef<number>(undefined)
  const leaveTimer = useRef<number>(undefined)

  const register = useCallback(
    (element: HTMLButtonElement | null) => {
      if (triggerRef) triggerRef.current = element
      if (element && show) tooltips.shows.set(element, show)
    },
    [triggerRef, show],
  )
  useEffect(() => {
    followPagePointer()
    // A timer that outlived the trigger would open or close a tip for an element that is gone.
    return () => {
      window.clearTimeout(reopenTimer.current)
      window.clearTimeout(leaveTimer.current)
    }
  }, [])

  // A cancelled event is one that Radix leaves alone.
  function onPointerMove(event: PointerEvent<HTMLButtonElement>) {
    props.onPointerMove?.(event)
    if (event.pointerType === 'touch') return
    const trigger = event.currentTarget
    tooltips.samples.set(trigger, { x: event.clientX, y: event.clientY, t: Date.now() })
    tooltips.replacers.get(trigger)?.()
    // Moves bubble up from a trigger nested in this one; cancelling leaves the tip to the inner
    // one.
    if (nearestTrigger(event.target) !== trigger) return event.preventDefault()

    // A trigger that is also a menu's says "open" here, and then wants no tip.
    const isClosed = () => trigger.getAttribute('data-state') === 'closed'
    const anotherIsOpen = () => tooltips.openCount > 0 || document.querySelector(TOOLTIP_BUBBLE) !== null
    // A running timer is not restarted by further moves, so it fires 120 ms after the first one
    // that qualifies, even if the pointer never rests.
    if (reopenTimer.current !== undefined || root?.open || !isClosed() || !anotherIsOpen()) return
    reopenTimer.current = window.setTimeout(() => {
      reopenTimer.current = undefined
      // Asked again, because a leave deletes the sample and a menu may have opened meanwhile.
      if (tooltips.samples.has(trigger) && isClosed()) show?.()
    }, TOOLTIP_REOPEN_MS)
  }

  function onPointerLeave(event: PointerEvent<HTMLButtonElement>) {
    props.onPointerLeave?.(event)
    const trigger = event.currentTarget
    tooltips.samples.delete(trigger)
    window.clearTimeout(reopenTimer.current)
    window.clearTimeout(leaveTimer.current)
    reopenTimer.current = undefined
    if (isOtherTarget(event.relatedTarget, trigger)) return root?.hide()
    if (!root?.open) return
    leaveTimer.current = window.setTimeout(() => {
      // The pointer may have come back, or moved onto the bubble to read it.
      if (!trigger.matches(':hover') && !isPointerOnBubble()) root.hide()
    }, TOOLTIP_LEAVE_CLOSE_MS)
  }

  function onFocus(event: FocusEvent<HTMLButtonElement>) {
    props.onFocus?.(event)
    if (nearestTrigger(event.target) !== event.currentTarget || !isKeyboardFocus()) event.preventDefault()
  }

  // The handlers stand after the spread props, or a caller's handler would replace them.
  return (
    <Primitive.Trigger
      {...{ [TOOLTIP_TRIGGER_ATTR]: '' }}
      {...agentHintAttributes(root?.hint)}
      {...props}
      ref={useMergedRefs(register, ref)}
      onPointerMove={onPointerMove}
      onPointerLeave={onPointerLeave}
      onFocus={onFocus}
    />
  )
}
