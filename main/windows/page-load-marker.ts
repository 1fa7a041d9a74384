import type { Profile } from '@quendal/window-layer/port'
import { isInside, type Place } from '../places'

/** Tells the web site that a page is loaded in an app's window, and not in a browser. */
const APP_WINDOW_MARKER = { 'X-Orvek-Company-App': 'window' }

/**
 * Marks the profile's page loads that stay inside the places of their page. A profile has one such rule, and the last
 * one set counts.
 */
export function markPageLoadsIn(profile: Profile, placesFor: (pageId: number) => readonly Place[]): void {
  profile.setPageLoadHeaders(({ address, pageId }) => (isInside(address, placesFor(pageId)) ? APP_WINDOW_MARKER : {}))
}
