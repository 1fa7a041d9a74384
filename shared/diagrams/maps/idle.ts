const BUDGET_MS = 50

/** Calls back in an idle moment of the page, or at once where the engine knows of none. */
export function requestIdle(callback: IdleRequestCallback, options?: IdleRequestOptions): number {
  if (typeof requestIdleCallback === 'function') return requestIdleCallback(callback, options)
  return Number(
    setTimeout(() => {
      const begun = Date.now()
      const budget = options?.timeout ?? BUDGET_MS
      callback({ didTimeout: false, timeRemaining: () => Math.max(0, budget - (Date.now() - begun)) })
    }, 1),
  )
}

export function cancelIdle(handle: number): void {
  if (typeof cancelIdleCallback === 'function') cancelIdleCallback(handle)
  else clearTimeout(handle)
}
