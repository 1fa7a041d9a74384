import type { Desktop, StartSettings } from '../wire'

/** What every part of the host is handed. */
export interface HostWorld {
  readonly desktop: Desktop
  /** Known from the first message on. */
  settings: StartSettings
}

/** Makes handlers of messages about one window or page, which do nothing when that one is gone. */
export const forLive =
  <Key extends string, Thing>(key: Key, things: ReadonlyMap<number, Thing>) =>
  <Content extends Record<Key, number>>(act: (thing: Thing, content: Content) => void) =>
  (content: Content): void => {
    const thing = things.get(content[key])
    if (thing) act(thing, content)
  }
