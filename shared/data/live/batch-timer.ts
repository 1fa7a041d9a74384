export interface BatchTimer {
  /** Something has joined the batch. */
  poke(): void
  cancel(): void
}

/** Runs `flush` once nothing has come for `quietMs`, and no later than `maxWaitMs` after the first poke. */
export function batchTimer(flush: () => void, quietMs: number, maxWaitMs: number): BatchTimer {
  let quiet: ReturnType<typeof setTimeout> | undefined
  let latest: ReturnType<typeof setTimeout> | undefined
  function cancel() {
    clearTimeout(quiet)
    clearTimeout(latest)
    latest = undefined
  }
  function fire() {
    cancel()
    flush()
  }
  return {
    poke() {
      clearTimeout(quiet)
      quiet = setTimeout(fire, quietMs)
      latest ??= setTimeout(fire, maxWaitMs)
    },
    cancel,
  }
}
