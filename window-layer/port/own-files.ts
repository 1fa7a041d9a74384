import type { Unlisten } from './events'
import type { Page } from './page'

export interface OwnFileRequest {
  /** The whole path, inside an allowed folder. The file may be missing. */
  readonly file: string
  readonly page: Page | null
}

export type OwnFileAnswer = { readonly file: string } | { readonly status: number; readonly text: string }

/** The files that pages may load by `file:` addresses. No web page can frame, run or lead to any of them. */
export interface OwnFiles {
  /** Makes a folder readable. Its pages are served with the content policy, where one is given. */
  allow(folder: string, options?: { readonly contentPolicy?: string }): Unlisten
  /**
   * The one hook that is asked before each file is served, and may take its time. Without a result the file is served
   * as it is.
   */
  intercept(hook: ((request: OwnFileRequest) => Promise<OwnFileAnswer | undefined>) | null): void
}
