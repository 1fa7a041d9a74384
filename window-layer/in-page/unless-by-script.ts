/**
 * Acts on an event that the engine trusts, if no script has brought it about: the engine also trusts the click that a label
 * hands on, or that a made-up key gives a button. No microtask runs while a script does, and then such an event is over.
 */
export function unlessByScript(event: Event, act: () => void): void {
  queueMicrotask(() => event.eventPhase !== Event.NONE && act())
}
