/** How the addresses of frames begin, each with the origins of which these frames may show pictures. */
export type FencedFrames = readonly (readonly [addressStart: string, sites: readonly string[]])[]

/**
 * Sent on the window by a page that is about to frame what strangers wrote. Its detail are all its `FencedFrames`, as JSON. The
 * window layer then refuses pictures of any other site to frames without a site of their own. It prevents the event's default, and
 * sends the other one with the same detail once that holds.
 */
export const FENCE_EVENT = 'orvek-fence'
export const FENCED_EVENT = 'orvek-fenced'
