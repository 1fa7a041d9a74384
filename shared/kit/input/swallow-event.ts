/**
 * Cancels the browser's default action and stops the event from propagating further.
 */
export function swallowEvent(event: Pick<Event, 'preventDefault' | 'stopPropagation'>): void {
  event.preventDefault()
  event.stopPropagation()
}
