/**
 * Calls back when the element that an open menu hangs on scrolls out of view, until the answered function is called.
 * The menu goes with it, and nobody may press "d" for a "Delete" that they cannot see.
 */
export function whenOutOfView(trigger: Element | null, leave: () => void): () => void {
  if (!trigger) return () => {}
  let wasInView = false
  const watch = new IntersectionObserver((views) => {
    const isInView = views.at(-1)?.isIntersecting === true
    // A trigger that is only hidden, as on a row that the mouse has left, has not scrolled anywhere.
    if (wasInView && !isInView && trigger.getClientRects().length > 0) leave()
    wasInView ||= isInView
  })
  watch.observe(trigger)
  return () => watch.disconnect()
}
