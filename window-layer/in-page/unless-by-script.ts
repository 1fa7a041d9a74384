/** Listeners that capture, and were added before the page's first script, are the only ones that it cannot get ahead of. */
const FIRST = { capture: true }

/**
 * Hears the events that no script has brought about: the engine also trusts the click that a label hands on, or that a
 * made-up key gives a button. A microtask runs between our two listeners only where no script waits for the event to end. In
 * its own listeners, a page could have it run at any moment, by writing a document with a script in it.
 */
export function hearUnlessByScript(types: readonly string[], hear: (event: Event) => void): void {
  let isByScript = true
  const ask = () => {
    isByScript = true
    queueMicrotask(() => {
      isByScript = false
    })
  }
  const answer = (event: Event) => isByScript || hear(event)
  for (const type of types) {
    addEventListener(type, ask, FIRST)
    addEventListener(type, answer, FIRST)
  }
}
