import type { MediaClient, MediaRef, MediaResolution } from './media-client'

/** Where the media lie, for what can do without that. */
export function resolutionOf(client: MediaClient, ref: MediaRef): MediaResolution | null {
  try {
    return client.resolve(ref) ?? null
  } catch {
    // The view of the media tells why.
    return null
  }
}
