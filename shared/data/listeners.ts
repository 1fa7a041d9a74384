/** Adds the listener and answers what removes it. */
export function listen<Listener>(listeners: Set<Listener>, listener: Listener): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Tells every listener, also when one leaves meanwhile or throws. A throw is logged under `complaint`. */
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
