interface IdleOptions {
  /** The longest wait for an idle moment. */
  readonly timeout?: number
  /** The wait where the engine has no idle callbacks. */
  readonly fallbackMs?: number
}

/** Runs the task once, when the page has loaded and is idle. Answers the function that calls it off. */
export function runWhenIdle(task: () => void, { timeout, fallbackMs = 1 }: IdleOptions = {}): () => void {
  if (typeof window === 'undefined') return () => {}

  let cancel = () => window.removeEventListener('load', schedule)
  function schedule(): void {
    if (typeof requestIdleCallback === 'function') {
      const handle = requestIdleCallback(() => task(), timeout === undefined ? undefined : { timeout })
      cancel = () => cancelIdleCallback(handle)
    } else {
      const timer = setTimeout(task, fallbackMs)
      cancel = () => clearTimeout(timer)
    }
  }

  if (document.readyState === 'complete') schedule()
  else window.addEventListener('load', schedule, { once: true })
  return () => cancel()
}
