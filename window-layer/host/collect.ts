import System from 'system'

/** One collection serves all that a change of windows leaves behind, and keeps out of that change's way. */
const COLLECT_AFTER_MS = 1500

let ordered = false

/**
 * Has the garbage collected that was just made. Left to itself, the engine lets it grow until a collection stops all
 * windows for half a second.
 */
export function collectSoon(): void {
  if (ordered) return
  ordered = true
  setTimeout(() => {
    ordered = false
    System.gc()
  }, COLLECT_AFTER_MS)
}
