import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import type { RenderBlockHole, RenderBlockHoles } from './holes'

// Tab moves through the framed page, which says when it reaches a hole. Until then the hole's content, which stands behind
// the frame in the page's own order, is kept out of that order.

/** Holds the tab index that an element had before. */
const PARKED = 'data-render-block-tabindex'
const CANDIDATES =
  'a[href], button, input, select, textarea, iframe, summary, audio[controls], video[controls], [tabindex], [contenteditable="true"]'

const candidatesIn = (hole: HTMLElement) => [...hole.querySelectorAll<HTMLElement>(CANDIDATES)]

/** What Tab would stop at. */
const focusablesIn = (hole: HTMLElement) =>
  candidatesIn(hole).filter(
    (element) => element.tabIndex >= 0 && !element.matches(':disabled') && element.checkVisibility(),
  )

function park(hole: HTMLElement): void {
  for (const element of candidatesIn(hole)) {
    if (element.tabIndex < 0) continue
    element.setAttribute(PARKED, element.getAttribute('tabindex') ?? '')
    element.tabIndex = -1
  }
}

function unpark(hole: HTMLElement): void {
  for (const element of hole.querySelectorAll(`[${PARKED}]`)) {
    const own = element.getAttribute(PARKED)
    element.removeAttribute(PARKED)
    if (own) element.setAttribute('tabindex', own)
    else element.removeAttribute('tabindex')
  }
}

/** Carries the keyboard between the framed page and the content of one of its holes. */
export function useHoleFocus(
  ref: RefObject<HTMLElement | null>,
  { holeId, focus }: RenderBlockHole,
  holes: RenderBlockHoles,
  frameRef: RefObject<HTMLElement | null>,
): void {
  const isInside = useRef(false)

  const leave = useEffectEvent((element: HTMLElement, edge: 'before' | 'after') => {
    isInside.current = false
    park(element)
    frameRef.current?.focus()
    holes.focusOut(holeId, edge)
  })

  useEffect(() => {
    const element = ref.current
    if (!element) return
    const parkOutside = () => {
      if (!isInside.current) park(element)
    }
    const onFocusIn = () => {
      if (isInside.current) return
      isInside.current = true
      unpark(element)
    }
    const onFocusOut = ({ relatedTarget }: FocusEvent) => {
      if (!isInside.current || (relatedTarget instanceof Node && element.contains(relatedTarget))) return
      isInside.current = false
      park(element)
    }
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' || event.defaultPrevented || !isInside.current) return
      const stops = focusablesIn(element)
      if (event.target !== stops.at(event.shiftKey ? 0 : -1)) return
      event.preventDefault()
      leave(element, event.shiftKey ? 'before' : 'after')
    }
    parkOutside()
    const changes = new MutationObserver(parkOutside)
    const attributeFilter = ['tabindex', 'disabled', 'href', 'contenteditable']
    changes.observe(element, { childList: true, subtree: true, attributeFilter })
    element.addEventListener('focusin', onFocusIn)
    element.addEventListener('focusout', onFocusOut)
    element.addEventListener('keydown', onKeyDown)
    return () => {
      changes.disconnect()
      element.removeEventListener('focusin', onFocusIn)
      element.removeEventListener('focusout', onFocusOut)
      element.removeEventListener('keydown', onKeyDown)
    }
  }, [ref])

  const seq = focus?.seq
  const enter = useEffectEvent((element: HTMLElement) => {
    // Only a keyboard that is in the framed page can go on into its hole. Else the page would take it from who types.
    const { activeElement } = document
    if (activeElement !== frameRef.current && !element.contains(activeElement)) return
    unpark(element)
    const stops = focusablesIn(element)
    const stop = stops.at(focus?.edge === 'end' ? -1 : 0)
    isInside.current = stop !== undefined
    if (stop) {
      stop.focus()
      return
    }
    park(element)
    holes.focusOut(holeId, focus?.edge === 'end' ? 'before' : 'after')
  })
  useEffect(() => {
    if (seq !== undefined && ref.current) enter(ref.current)
  }, [ref, seq])
}
