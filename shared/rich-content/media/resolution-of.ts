import type { MediaClient, MediaRef, MediaResolution } from './media-client'

/** Where the media lie; null when the client can't tell. For callers that can do without it. */
export function resolutionOf(client: MediaClient, ref: MediaRef): MediaResolution | null {
  try {
    return client.resolve(ref) ?? null
  } catch {
    // The view of the media tells why.
    return null
  }
}
