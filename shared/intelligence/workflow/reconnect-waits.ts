export const WORKFLOW_RECONNECT_WAIT_MS = 2000
const WORKFLOW_RECONNECT_MAX_WAIT_MS = 30_000
export const WORKFLOW_RESTART_WINDOW_MS = 180_000

/** How long to wait before a broken stream is tried again: longer each time, and not for ever. */
export class ReconnectWaits {
  #firstFailureAt: number | null = null
  #waitMs = WORKFLOW_RECONNECT_WAIT_MS

  /** Undefined when the time for it is up. */
  next(): number | undefined {
    const now = performance.now()
    this.#firstFailureAt ??= now
    const wait = this.#waitMs
    if (now - this.#firstFailureAt + wait > WORKFLOW_RESTART_WINDOW_MS) return undefined
    this.#waitMs = Math.min(wait * 2, WORKFLOW_RECONNECT_MAX_WAIT_MS)
    return wait
  }

  reset(): void {
    this.#firstFailureAt = null
    this.#waitMs = WORKFLOW_RECONNECT_WAIT_MS
  }
}
