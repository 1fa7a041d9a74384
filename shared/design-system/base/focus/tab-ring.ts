// What lies in a layer at the page's end may belong elsewhere for the keyboard. These hooks give it its place there.
import { isImeKey, isTabKey } from '@quendal/kit/keys'
import { type KeyboardEvent as ReactKeyboardEvent, useEffect } from 'react'
import { tabStopsIn } from '../focusable'
import { useLatestRef } from '../layers/latest-ref'
import { layerAround } from '../layers/layer-around'
import { NOTICES } from '../layers/outside-presses'
import { focusedElement, isDrawn, tabbablesIn } from './focus-moves'

/** What Tab reaches before an element's own stops, and after them. */
export interface TabNeighbours {
  readonly before: HTMLElement | undefined
  readonly after: HTMLElement | undefined
}

const isFreeTab = (event: KeyboardEvent | ReactKeyboardEvent) =>
  isTabKey(event) && !event.defaultPrevented && !event.altKey && !event.ctrlKey && !event.metaKey && !isImeKey(event)

const isBefore = (element: Node, other: Node) =>
  (element.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0

/** As Tab does: into view, and with a field's text selected. */
function tabTo(stop: HTMLElement): void {
  stop.focus()
  if (stop instanceof HTMLInputElement) stop.select()
}

/**
 * Joins an element's tab stops to their neighbours, in both directions. Answers the `onKeyDown` of the element; it
 * must run before that of Radix, which would lead the keyboard round inside.
 */
export function useTabRing(element: HTMLElement | null, neighbours: (element: HTMLElement) => TabNeighbours) {
  const latest = useLatestRef(neighbours)

  useEffect(() => {
    if (!element) return
    function enter(event: KeyboardEvent) {
      const focused = focusedElement()
      if (!element || !focused || !isFreeTab(event) || element.contains(focused)) return
      const { before, after } = latest.current(element)
      if (focused !== (event.shiftKey ? after : before) || element.closest('[aria-hidden="true"]')) return
      event.preventDefault()
      tabTo(tabbablesIn(element).at(event.shiftKey ? -1 : 0) ?? element)
    }
    document.addEventListener('keydown', enter)
    return () => document.removeEventListener('keydown', enter)
  }, [element, latest])

  return function leave(event: ReactKeyboardEvent<HTMLElement>): void {
    const { target, currentTarget, shiftKey } = event
    if (!isFreeTab(event) || !(target instanceof Element) || !currentTarget.contains(target)) return
    if (tabbablesIn(currentTarget).some((stop) => (shiftKey ? isBefore(stop, target) : isBefore(target, stop)))) return
    const { before, after } = latest.current(currentTarget)
    const next = shiftKey ? before : after
    if (!next) return
    event.preventDefault()
    tabTo(next)
  }
}

/** The place of a floating window: right after the control that opened it. */
export function besideOpener(opener: HTMLElement | undefined): TabNeighbours {
  const layer = opener ? layerAround(opener) : document.body
  const isHere = (stop: HTMLElement) => layerAround(stop) === layer && isDrawn(stop)
  const stops = tabStopsIn(layer)
  return {
    before: opener ?? stops.findLast(isHere),
    after: stops.find((stop) => opener && isBefore(opener, stop) && isHere(stop)) ?? stops.find(isHere),
  }
}

/** A modal layer keeps the keyboard to itself and the notices, which lie above it. */
export function besideNotices(layer: HTMLElement): TabNeighbours {
  const own = tabbablesIn(layer)
  const notices = [...document.querySelectorAll(NOTICES)].flatMap(tabbablesIn)
  return { before: notices.at(-1) ?? own.at(-1), after: notices[0] ?? own[0] }
}
