import { useInsertionEffect, useRef } from 'react'
import { focusedElement, focusInPlace } from './focus-moves'
import { pressesBefore } from './press-record'

type CloseAutoFocus = (event: Event) => void

// A bare number on the global object: `globalSlot` could not replace its value.
const FOCUS_RETURNING = Symbol.for('quendal.design-system.focus-returning')
const returningCount = (): number => Reflect.get(globalThis, FOCUS_RETURNING) ?? 0

/** Says, until the running task's microtasks, that the focus moves because an overlay closes. */
export function markFocusReturning(): void {
  Reflect.set(globalThis, FOCUS_RETURNING, returningCount() + 1)
  queueMicrotask(() => Reflect.set(globalThis, FOCUS_RETURNING, Math.max(0, returningCount() - 1)))
}

export const isFocusReturning = (): boolean => returningCount() > 0

function isInClosingContent(event: Event, element: Element): boolean {
  const content = event.currentTarget ?? event.target
  return content instanceof Node && content.contains(element)
}

/** Wraps `onCloseAutoFocus`, so that a focus which the person has already put elsewhere stays there. */
export function keepFocusMovedElsewhere(handler?: CloseAutoFocus): CloseAutoFocus {
  return (event) => {
    handler?.(event)
    const focused = focusedElement()
    if (focused && !isInClosingContent(event, focused)) event.preventDefault()
  }
}

/**
 * An `onCloseAutoFocus` that gives the keyboard back to what had it at the opening, else to the control pressed last
 * before it. A caller that stays mounted while its overlay is closed says when it is `open`.
 */
export function useFocusReturn(handler?: CloseAutoFocus, open = true): CloseAutoFocus {
  const opening = useRef<{ at: number; focused?: HTMLElement }>({ at: Number.POSITIVE_INFINITY })
  // Before the layout effects, in which a field with `autoFocus` takes the keyboard.
  useInsertionEffect(() => {
    if (open) opening.current = { at: performance.now(), focused: focusedElement() }
  }, [open])

  return (event) => {
    markFocusReturning()
    keepFocusMovedElsewhere(handler)(event)
    if (event.defaultPrevented) return
    const { at, focused } = opening.current
    const heir = [focused, ...pressesBefore(at).map(({ element }) => element)].find(
      (element) => element?.isConnected && !isInClosingContent(event, element),
    )
    if (!heir) return
    event.preventDefault()
    focusInPlace(heir)
  }
}
