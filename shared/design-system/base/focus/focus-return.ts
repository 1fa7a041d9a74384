import { useCallback, useInsertionEffect, useRef } from 'react'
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

function closingContent(event: Event): Node | null {
  const content = event.currentTarget ?? event.target
  return content instanceof Node ? content : null
}

/** Wraps `onCloseAutoFocus`, so that a focus which the person has already put elsewhere stays there. */
export function keepFocusMovedElsewhere(handler?: CloseAutoFocus): CloseAutoFocus {
  return (event) => {
    handler?.(event)
    const focused = focusedElement()
    if (focused && !closingContent(event)?.contains(focused)) event.preventDefault()
  }
}

/**
 * Answers a function that finds what had the keyboard when the overlay opened, else the control pressed last before.
 * A caller that stays mounted while its overlay is closed says when it is `open`.
 */
export function useOpener(open = true): (content: Node | null) => HTMLElement | undefined {
  const opening = useRef<{ at: number; focused?: HTMLElement }>({ at: Number.POSITIVE_INFINITY })
  // Before the layout effects, in which a field with `autoFocus` takes the keyboard.
  useInsertionEffect(() => {
    if (open) opening.current = { at: performance.now(), focused: focusedElement() }
  }, [open])

  return useCallback((content) => {
    const { at, focused } = opening.current
    const candidates = [focused, ...pressesBefore(at).map(({ element }) => element)]
    return candidates.find((element) => element?.isConnected && !content?.contains(element))
  }, [])
}

/** An `onCloseAutoFocus` that gives the keyboard back to the opener. */
export function returnFocusTo(openerOf: ReturnType<typeof useOpener>, handler?: CloseAutoFocus): CloseAutoFocus {
  return (event) => {
    markFocusReturning()
    keepFocusMovedElsewhere(handler)(event)
    const opener = event.defaultPrevented ? undefined : openerOf(closingContent(event))
    if (!opener) return
    event.preventDefault()
    focusInPlace(opener)
  }
}

export const useFocusReturn = (handler?: CloseAutoFocus, open?: boolean): CloseAutoFocus =>
  returnFocusTo(useOpener(open), handler)
