import type { SlotState } from './slot-state'

export interface WarningOptions {
  /** 0 or less turns the warning off. */
  readonly warnWithoutHostAfterMs?: number
  /** The longer wait once a lazily mounted host has been told. */
  readonly warnWhileHostLoadsAfterMs?: number
  /** The words that name the host to mount. */
  readonly hostHint?: string
}

export function cancelWarning<Request, Answer>(state: SlotState<Request, Answer>): void {
  clearTimeout(state.warnTimer)
  state.warnTimer = undefined
}

/** Says once, with the remedy, that requests have waited too long for a host. */
export function armWarning<Request, Answer>(
  slot: string,
  state: SlotState<Request, Answer>,
  options: WarningOptions,
): void {
  const {
    warnWithoutHostAfterMs = 5000,
    warnWhileHostLoadsAfterMs = 30_000,
    hostHint = `the host for "${slot}"`,
  } = options

  function wait(ms: number): void {
    state.warnTimer = setTimeout(fire, ms)
    // A warning must not keep a process alive.
    ;(state.warnTimer as { unref?(): void }).unref?.()
  }

  function fire(): void {
    state.warnTimer = undefined
    if (state.host || state.queue.length === 0) return
    const sinceTold = state.hostToldAt === undefined ? undefined : Date.now() - state.hostToldAt
    const remaining =
      sinceTold === undefined ? 0 : Math.max(warnWhileHostLoadsAfterMs, warnWithoutHostAfterMs) - sinceTold
    if (remaining > 0) {
      wait(remaining)
      return
    }
    state.warned = true
    const waited = Math.max(warnWithoutHostAfterMs, sinceTold ?? 0)
    const lazyHost = sinceTold === undefined ? '' : ' (a lazy host was told to mount and never registered)'
    console.error(
      `[@quendal/kit/opener] ${state.queue.length} request(s) on "${slot}" have been waiting ${waited}ms with no host registered${lazyHost}, so the awaiting code is stuck and the user sees nothing. REMEDY: mount ${hostHint} once, near the root of this provider tree.`,
    )
  }

  if (warnWithoutHostAfterMs > 0 && !state.warned && state.warnTimer === undefined) wait(warnWithoutHostAfterMs)
}
