/** The last one repeats. */
export const CHUNK_RETRY_DELAYS_MS: readonly number[] = [2000, 4000, 8000, 15_000, 30_000, 60_000]
/** Counted from a source's first failure. */
export const CHUNK_RETRY_GIVE_UP_MS = 1_800_000
/** How long a source must have rested before a draw or a window that shows again retries it early. */
export const CHUNK_RETRY_MIN_IDLE_MS = 2000
/** The same, when the network comes back. */
export const ONLINE_RETRY_GAP_MS = 500
