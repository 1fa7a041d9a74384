import type { Unlisten } from './events'
import type { Page } from './page'

/** The desktop end of the channels. Values cross as JSON carries them, but `undefined` stays `undefined`. */
export interface Channels {
  /** Answers a page's asks; a throw rejects the ask with the bare message. A second handler of a name throws. */
  handle(channel: string, handler: (page: Page, ...args: readonly unknown[]) => unknown): Unlisten
  /** Hears what pages tell without wanting an answer. */
  listen(channel: string, listener: (page: Page, ...args: readonly unknown[]) => void): Unlisten
}
