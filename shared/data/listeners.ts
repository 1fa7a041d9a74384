/** Adds the listener and returns the function that removes it. */
export function listen<Listener>(listeners: Set<Listener>, listener: Listener): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Tells every listener, even if one of them throws or leaves meanwhile. What it throws is logged after `complaint`. */
export function tellEach<Listener>(
  listeners: Iterable<Listener>,
  complaint: string,
  tell: (listener: Listener) => void,
): void {
  for (const listener of [...listeners]) {
    try {
      tell(listener)
    } catch (failure) {
      console.error(complaint, failure)
    }
  }
}
