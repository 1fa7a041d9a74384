/*
 * Marks an element with a finding and logs it to the console once for each key. `reported` lives
 * in a global slot and outlasts a single call, so a repeated finding only renews the attribute.
 */
import { globalSlot } from '@quendal/kit/global-slot'

export const VIOLATION_MARK = 'data-orvek-tap-violation'
export const WARNING_MARK = 'data-orvek-tap-warning'
export const PILL_MARK = 'data-orvek-pill-inset-warning'

/** The keys of the findings that the console has been told. */
export const reported = globalSlot('@quendal/tap-target:guard-reported', () => new Set<string>())

export function markAndTell(element: Element, mark: string, finding: string, key: string): void {
  element.setAttribute(mark, finding)
  if (reported.has(key)) return
  reported.add(key)
  console.error(`[tap-target] ${finding}`)
  console.debug('[tap-target] element', element)
}

export function report(element: Element, finding: string): void {
  // Two buttons with the same name and finding share one key.
  markAndTell(
    element,
    VIOLATION_MARK,
    finding,
    `${finding}@${element.getAttribute('aria-label') ?? element.textContent}`,
  )
}
