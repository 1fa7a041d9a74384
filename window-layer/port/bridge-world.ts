/** What one method of a bridge's object does: one message on one channel. */
export type BridgeMethod =
  /** Sends its arguments, and returns a promise of the handler's answer. */
  | { readonly ask: string }
  /**
   * Takes a listener for the channel's events. With `payload` the listener gets the event's payload and the method
   * returns a function that removes it; without, it gets nothing and stays.
   */
  | { readonly listen: string; readonly payload?: boolean }

/**
 * What a bridge script finds as the global `bridgeWorld`, in a world that the page cannot see. Methods are
 * described and not handed over, since no function can cross between worlds; the page can reach the
 * channels named here and no others.
 */
export interface BridgeWorld {
  /** The page's scheme as the port names it: "file:" for our own pages. */
  readonly scheme: string
  /** Puts the object on the page's global object, before the page's first script. */
  expose(name: string, methods: Readonly<Record<string, BridgeMethod>>): void
  /** A message without an answer. */
  tell(channel: string, ...args: readonly unknown[]): void
}
