/*
 * Puts a few attributes and handlers on the trigger, and mounts the real tooltip after a mouse or
 * pen has rested on it or the keyboard has focused it. An approach starts the load and a timer
 * together, and the body mounts once both are done, unless the approach was called off meanwhile.
 * From then on TriggerProxy passes the body's handlers back through a ref and its marks through
 * state, so the element in the page stays the same one.
 */
import { AtRestSlot } from '@quendal/design-system/button/at-rest-slot'
import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import type { DeferredTooltipBodyProps } from '@quendal/design-system/deferred-face/tooltip-body'
import { isKeyboardFocus, isTouchHost } from '@quendal/design-system/input-mode'
import { agentHintAttributes, agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import { nearestTrigger, TOOLTIP_TRIGGER_ATTR } from '@quendal/design-system/tooltip/attributes'
import { globalSlot } from '@quendal/kit/global-slot'
import { type DOMAttributes, type ReactElement, useEffect, useRef, useState } from 'react'
import { type TriggerHandlers, type TriggerMarks, TriggerProxy } from './trigger-proxy'

export const TAP_HOVER_DELAY_MS = 150

const body = globalSlot('@quendal/tap-target:tooltip-body', () =>
  createDeferredLoader(
    async () => (await import('@quendal/design-system/deferred-face/tooltip-body')).DeferredTooltipBody,
  ),
)

function ignoreFailedLoad(): void {
  // The trigger works without its tooltip, and the next approach loads again.
}

export interface DeferredTapTooltipProps
  extends Omit<DeferredTooltipBodyProps, 'trigger' | 'openOnMount' | 'focusOnMount'> {
  /** The trigger: one element. */
  children: ReactElement
}

/** A tooltip that is only a few attributes until the pointer has rested on its trigger, or the keyboard reached it. */
export function DeferredTapTooltip({ children, ...props }: DeferredTapTooltipProps) {
  const element = useRef<HTMLElement>(null)
  // Filled by TriggerProxy after each of its renders and read when an event arrives, so new
  // handlers need no render here.
  const lent = useRef<TriggerHandlers>(undefined)
  const [mounted, setMounted] = useState(false)
  const [marks, setMarks] = useState<TriggerMarks>({ 'data-state': 'closed' })
  // The opening that waits for its time or for the code; a new record for each, so that a late one knows it is stale.
  const opening = useRef<{ timer?: number }>(undefined)

  function callOff() {
    window.clearTimeout(opening.current?.timer)
    opening.current = undefined
  }

  function openAfter(delayMs: number) {
    if (mounted || isTouchHost()) return
    callOff()
    const loading = body.load()
    // If the timer is cleared, or the load fails before it fires, nothing else has handled the
    // rejection yet.
    loading.catch(ignoreFailedLoad)
    // Leaving at 100 ms clears the timer. Leaving at 200 ms, with the code still loading, finds
    // the timer spent, and then the comparison with this record keeps the tooltip shut.
    const mine = {
      timer: window.setTimeout(
        () => loading.then(() => opening.current === mine && setMounted(true), ignoreFailedLoad),
        delayMs,
      ),
    }
    opening.current = mine
  }

  useEffect(() => () => window.clearTimeout(opening.current?.timer), [])

  const atRest: DOMAttributes<HTMLElement> = {
    onPointerEnter: (event) => event.pointerType !== 'touch' && openAfter(TAP_HOVER_DELAY_MS),
    // Focus bubbles in React, so a trigger nested inside this one would otherwise open both
    // tooltips.
    onFocus: (event) => isKeyboardFocus() && nearestTrigger(event.target) === event.currentTarget && openAfter(0),
    onPointerLeave: callOff,
    onPointerDown: callOff,
    onBlur: callOff,
    onClick: callOff,
  }
  const whenMounted: TriggerHandlers = {
    onPointerMove: (event) => lent.current?.onPointerMove?.(event),
    onPointerLeave: (event) => lent.current?.onPointerLeave?.(event),
    onPointerDown: (event) => lent.current?.onPointerDown?.(event),
    onFocus: (event) => lent.current?.onFocus?.(event),
    onBlur: (event) => lent.current?.onBlur?.(event),
    onClick: (event) => lent.current?.onClick?.(event),
  }

  // Nothing sets mounted back to false, so after the first opening the body handles every later
  // one itself.
  const Body = mounted && body.current()
  return (
    <>
      <AtRestSlot
        ref={element}
        {...{ [TOOLTIP_TRIGGER_ATTR]: '' }}
        {...agentHintAttributes(agentHintText(props.content, props.agentHint))}
        {...marks}
        {...(mounted ? whenMounted : atRest)}
      >
        {children}
      </AtRestSlot>
      {Body && (
        <Body {...props} openOnMount trigger={<TriggerProxy element={element} handlers={lent} onMarks={setMarks} />} />
      )}
    </>
  )
}
