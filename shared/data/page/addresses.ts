import { settings } from '@quendal/settings'

export const PAGE_DATABASE_ADDRESS = settings.database
export const PAGE_PUBLISHABLE_KEY = settings.publishableKey

/** Where a page's requests go. */
export interface PagePlatform {
  readonly database: string
  readonly publishableKey: string
  /** The origin that also serves the agent service and the other backend services. */
  readonly chat: string
  /** The page's own, unless given. */
  readonly fetch?: typeof fetch
}
